#include "protocols/esc/ScanParameters.h"

#include <cstdlib>

#include "protocols/xml/DataElem.h"
#include "protocols/xml/ParserSimple.h"

namespace kiv {
namespace {

struct Parameter {
  const char* setting;
  const char* path;
};
constexpr Parameter kParameters[] = {
    {"Scan.Param.Orientation", "scanParameters/orientation"},
    {"Scan.Param.Content", "scanParameters/contentType"},
    {"Scan.Param.Darkness", "scanParameters/darkness"},
    {"Scan.Param.Contrast", "scanParameters/contrast"},
    {"Scan.Param.MediaSize", "scanParameters/originalMediaSize"},
    {"Scan.Param.BitDepth", "scanParameters/bitdepth"},
    {"Scan.Param.Resolution", "scanParameters/resolution"},
    {"Scan.Param.Source", "scanParameters/source"},
    {"Scan.Doc.Window.TopLeft.X", "scanParameters/scanWindow/topLeft/x"},
    {"Scan.Doc.Window.TopLeft.Y", "scanParameters/scanWindow/topLeft/y"},
    {"Scan.Doc.Window.BottomRight.X", "scanParameters/scanWindow/bottomRight/x"},
    {"Scan.Doc.Window.BottomRight.Y", "scanParameters/scanWindow/bottomRight/y"},
    {"Scan.Doc.Compression", "documentParameters/compression"},
    {"Scan.Doc.FileFormat", "documentParameters/fileFormat"},
};

// Makes the maps on the way as they are needed: a scanner gets no empty ones.
void put(MapElem& root, std::string path, int value) {
  MapElem* map = &root;
  for (size_t end; (end = path.find('/')) != path.npos; path.erase(0, end + 1)) {
    std::string name = path.substr(0, end);
    if (!map->hasChild(name)) map->addChild(name, std::make_unique<MapElem>());
    map = static_cast<MapElem*>(&map->getChildRaw(name));
  }
  map->addChild(path, std::make_unique<IntegerElem>(value));
}

}  // namespace

std::unique_ptr<MapElem> makeScanParameters(const std::string& settings) {
  ParserSimple values(settings);
  auto root = std::make_unique<MapElem>();
  put(*root, "scanParameters/orientation", 0);
  std::string value;
  for (const Parameter& parameter : kParameters) {
    if (values.lookup(parameter.setting, value)) put(*root, parameter.path, std::atoi(value.c_str()));
  }
  root->addChild("usbParameters", std::make_unique<MapElem>());
  return root;
}

}  // namespace kiv
