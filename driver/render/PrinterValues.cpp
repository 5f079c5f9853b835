#include "driver/render/PrinterValues.h"

#include <cstring>

#include "driver/settings/Country.h"
#include "driver/settings/DriverFiles.h"
#include "driver/settings/PrinterData.h"
#include "driver/settings/PrinterKey.h"

namespace kiv {
namespace {

/// Which value goes with an item of the engine: with a photo cartridge in the second holder, with the other colour cartridge
/// in the first, and with all others.
struct AlignmentNames {
  constexpr AlignmentNames(int item, const char* name) : AlignmentNames(item, name, name, name) {}
  constexpr AlignmentNames(int item, const char* photo, const char* otherColour, const char* usual)
      : item(item), photo(photo), otherColour(otherColour), usual(usual) {}

  int item;
  const char *photo, *otherColour, *usual;
};
constexpr AlignmentNames kAlignments[] = {
    {1, "AlignG", "AlignK", "AlignA"},
    {3, "AlignH", "AlignL", "AlignB"},
    {4, "AlignD"},
    {5, "AlignS", "AlignC", "AlignC"},
    {6, "AlignF", "AlignM", "AlignF"},
    {7, "AlignP", nullptr, "AlignE"},
    {12, "AlignI"},
    {13, "AlignN"},
    {14, "AlignO"},
    {15, "AlignQ"},
    {16, "AlignR"},
    {9, "BlackSkewAdjustment"},
    {11, "BlackSkewActivatorPattern"},
};

}  // namespace

Cartridge getCartridge(DWORD id) {
  constexpr DWORD kMembers[] = {0, 1, 2, 0xF};
  if (std::ranges::find(kMembers, id & 0xF) == std::end(kMembers)) return Cartridge::kNone;
  switch (id & ~0xFu) {
    case 0x30:
      return Cartridge::kBlack;
    case 0x50:
      return Cartridge::kColour;
    case 0x70:
      return Cartridge::kPhoto;
    case 0x80:
      return Cartridge::kOtherColour;
    default:
      return Cartridge::kNone;
  }
}

PrinterValues::PrinterValues(const DriverDevMode& settings, HANDLE printer) {
  const std::string path = findSettingsKey(textOf(settings.registryBase), printer);
  PrinterKey key(path);
  if (key) {
    cartridges[0] = getCartridge(key.getNumber("CartID1", 0x50));
    cartridges[1] = getCartridge(key.getNumber("CartID2", 0x30));
  }
  media = static_cast<int>(key.getNumber("AutoMediaType"));
  secondMedia = static_cast<int>(key.getNumber("AutoMediaType2"));
  selectedTray = static_cast<int>(key.getNumber("TraySelect"));
  serialNumber = key.getText("SerialNumber");
  baseId = key.getNumber("BasePrinter ID");
  std::ranges::transform(kAlignments, alignments.begin(), [&](const AlignmentNames& row) -> Alignment {
    const char* name = cartridges[1] == Cartridge::kPhoto         ? row.photo
                       : cartridges[0] == Cartridge::kOtherColour ? row.otherColour
                                                                  : row.usual;
    return {row.item, name ? static_cast<int>(key.getNumber(name)) : 0};
  });
  detectsEdges = PrinterKey(textOf(settings.registryBase) + '\\' + textOf(settings.modelName))
                     .getNumber("Edge Detect") != 0;
  completesInColour = PrinterKey(path + "\\GUI\\RLQ").getNumber("CompleteToPrint") == 1;
}

std::string findColourLibrary(const DriverDevMode& settings, HANDLE printer) {
  const auto chosen = readPrinterData(printer, "Color DLL");
  if (chosen && !chosen->text().empty()) return DriverFiles::own().folder + chosen->text();
  DWORD number = 0;
  if (chosen && chosen->type != REG_SZ && !chosen->bytes.empty() && chosen->bytes.size() <= sizeof number)
    std::memcpy(&number, chosen->bytes.data(), chosen->bytes.size());
  else
    number = settings.scannerJob ? 4 : static_cast<DWORD>(Country::ofUser().region);
  return DriverFiles::own().path("CLR") + std::to_string(number);
}

}  // namespace kiv
