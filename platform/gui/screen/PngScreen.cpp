/*
 * Paints the windows onto a canvas as large as the screen and saves the part around them as a PNG
 * file. show() receives only what has changed, so the canvas and the last outline carry over from
 * call to call.
 */
#include "platform/gui/screen/PngScreen.h"

#include <algorithm>

#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Png.h"
#include "platform/include/winuser.h"

namespace platform::screen {
namespace {

constexpr int kMargin = 16;

raster::Brush desktop() {
  const COLORREF colour = GetSysColor(COLOR_BACKGROUND);
  // A COLORREF has red in its lowest byte, the canvas has blue there.
  return raster::Colour{GetRValue(colour)} << 16 | raster::Colour{GetGValue(colour)} << 8 | GetBValue(colour);
}

/// A title may hold anything.
std::string fileName(std::string title) {
  std::ranges::replace_if(
      title, [](char c) { return c == '/' || static_cast<unsigned char>(c) < ' '; }, '_');
  constexpr size_t kLongest = 100;
  // A title of ".." becomes "window...png", so no name is empty or hidden.
  return (title.empty() || title.starts_with('.') ? "window" + title : title.substr(0, kLongest)) + ".png";
}

}  // namespace

PngScreen::PngScreen(raster::Size size, std::filesystem::path folder)
    : canvas_(size), folder_(std::move(folder)) {
  const raster::Region all(canvas_.pixels().area());
  raster::fill({canvas_.pixels(), all}, canvas_.pixels().area(), desktop());
}

void PngScreen::show(const Scene& scene) {
  // What windows covered and no longer do; needs the old outline, before it is replaced below.
  const raster::Region left = outline_ - scene.outline;
  const auto& pixels = canvas_.pixels();
  raster::fill({pixels, left}, pixels.area(), desktop());
  outline_ = scene.outline;
  for (auto& piece : scene.pieces) {
    const raster::Rect area = piece.pixels.area() + piece.corner;
    raster::copy({pixels, raster::Region(area)}, area, piece.pixels);
  }
  // Without windows nothing is written, and the last picture stays.
  if (outline_.isEmpty()) return;
  const raster::Rect& around = outline_.bounds();
  const auto part = raster::Rect{around.left - kMargin, around.top - kMargin, around.right + kMargin,
                                 around.bottom + kMargin} &
                    pixels.area();
  if (!part.isEmpty()) raster::savePng(cut(pixels, part), folder_ / fileName(scene.title));
}

}  // namespace platform::screen
