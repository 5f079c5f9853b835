#pragma once
// For this room's tests: a small white picture with a device context on it, and what has been drawn as rows of letters.

#include <map>
#include <string>

#include "platform/gui/gdi/DeviceContext.h"

namespace platform::gdi {

class Canvas {
public:
  explicit Canvas(raster::Size size, raster::Point origin = {})
      : surface_(std::make_shared<PictureSurface>(raster::Picture(size))),
        context_(openContext(surface_, origin, raster::Region(surface_->picture().area()))) {
    const raster::Rect all = surface_->picture().area();
    surface_->fill(raster::Region(all), all, {0xFFFFFF}, raster::Operation::kBrush);
    surface_->takeDrawn();
  }
  ~Canvas() { closeContext(context_); }

  operator HDC() const { return context_; }
  const std::shared_ptr<PictureSurface>& surface() const { return surface_; }
  raster::Colour at(int x, int y) const { return surface_->picture().at({x, y}) & 0xFFFFFF; }

  /// White is '.', black '#', full red, green and blue are 'r', 'g' and 'b', everything else is '?'. Each row ends with
  /// a line end.
  std::string drawn() const {
    static const std::map<raster::Colour, char> kLetters{
        {0xFFFFFF, '.'}, {0, '#'}, {0xFF0000, 'r'}, {0x00FF00, 'g'}, {0x0000FF, 'b'}};
    std::string rows;
    const auto [width, height] = surface_->picture().size;
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) {
        auto letter = kLetters.find(at(x, y));
        rows += letter == kLetters.end() ? '?' : letter->second;
      }
      rows += '\n';
    }
    return rows;
  }
  /// Around all that is not white.
  raster::Rect ink() const {
    const auto& picture = surface_->picture();
    return raster::Region::without(0xFFFFFF, picture).bounds();
  }

private:
  std::shared_ptr<PictureSurface> surface_;
  HDC context_;
};

constexpr COLORREF kRed = RGB(255, 0, 0), kGreen = RGB(0, 255, 0), kBlue = RGB(0, 0, 255);

}  // namespace platform::gdi
