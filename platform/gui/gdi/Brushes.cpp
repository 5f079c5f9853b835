/*
 * Makes brushes from colours, hatches, bitmaps and packed pictures. Whatever the source, a brush
 * ends up with a description and, unless it is solid or null, an 8 by 8 pattern; packed pictures
 * are also kept whole. The exported functions reach the right brushOf, and open turns its result
 * into a handle, or a null pointer into a null handle. Patterns of hatches and two-coloured
 * bitmaps hold only 0 and 1, as their colours depend on the context that draws with them.
 */
#include "platform/gui/gdi/Dib.h"
#include "platform/gui/gdi/Objects.h"

namespace platform::gdi {

// Each byte is a row, with the leftmost pixel in its highest bit. The order is that of the HS_
// numbers, and numbers beyond them take the nearest hatch.
std::array<uint8_t, 8> linesOf(int hatch) {
  constexpr std::array<uint8_t, 8> kLines[] = {
      {0, 0, 0, 0xFF, 0, 0, 0, 0},          {8, 8, 8, 8, 8, 8, 8, 8},
      {0x80, 0x40, 0x20, 0x10, 8, 4, 2, 1}, {1, 2, 4, 8, 0x10, 0x20, 0x40, 0x80},
      {8, 8, 8, 0xFF, 8, 8, 8, 8},          {0x81, 0x42, 0x24, 0x18, 0x18, 0x24, 0x42, 0x81}};
  return kLines[std::clamp(hatch, 0, 5)];
}

namespace {

/// Its upper left corner; a smaller one is repeated.
raster::Brush::Pattern patternOf(const raster::Pixels& pixels) {
  raster::Brush::Pattern pattern;
  for (int y = 0; y < 8; ++y)
    for (int x = 0; x < 8; ++x)
      pattern[y * 8 + x] = pixels.at({x % pixels.size.width, y % pixels.size.height});
  return pattern;
}

std::shared_ptr<const raster::Brush::Pattern> patternOf(const LOGBRUSH& description) {
  if (description.lbStyle != BS_HATCHED) return nullptr;
  auto pattern = std::make_shared<raster::Brush::Pattern>();
  const auto lines = linesOf(static_cast<int>(description.lbHatch));
  // For a vertical hatch each row is 8, and 8 >> (7 - 4) is 1, so the line stands in column 4.
  for (size_t i = 0; i < pattern->size(); ++i) (*pattern)[i] = lines[i / 8] >> (7 - i % 8) & 1;
  return pattern;
}

std::shared_ptr<Brush> brushOf(HBITMAP handle) {
  auto bitmap = find<Bitmap>(handle);
  if (!bitmap) return nullptr;
  raster::Pixels pixels = bitmap->pixels();
  const raster::Colour numbers[] = {0, 1};
  // With this table a pixel reads as its number and not as black or white. Only the local view of
  // the pixels changes, not the bitmap.
  if (bitmap->isTwoColour()) pixels.colours = numbers;
  return std::make_shared<Brush>(patternOf(pixels), bitmap->isTwoColour());
}

std::shared_ptr<Brush> brushOf(const void* packed, UINT usage) {
  const auto* info = static_cast<const BITMAPINFO*>(packed);
  const auto dib = Dib::read(info, usage);
  if (!dib) return nullptr;
  // In a packed picture the colour table follows the header and the rows follow the table, so its
  // length decides where they begin.
  auto* rows = static_cast<const std::byte*>(packed) + info->bmiHeader.biSize +
               dib->colours().size() * sizeof(RGBQUAD);
  const auto from = dib->over(const_cast<std::byte*>(rows));
  // The pixels are copied, so the brush doesn't need the caller's memory afterwards. Going by row
  // number puts both in the same order, even if the packed rows come bottom up.
  auto picture = std::make_shared<raster::Picture>(dib->size(), dib->format(), dib->colours());
  for (int y = 0; y < from.size.height; ++y)
    std::memcpy(picture->pixels().row(y), from.row(y), raster::rowBytes(from.size.width, from.format));
  return std::make_shared<Brush>(std::move(picture));
}

HBRUSH open(std::shared_ptr<Brush> brush) {
  return brush ? static_cast<HBRUSH>(publish(std::move(brush))) : nullptr;
}

}  // namespace

std::shared_ptr<Brush> brushOf(const LOGBRUSH& description) {
  switch (description.lbStyle) {
    case BS_PATTERN:
      return brushOf(reinterpret_cast<HBITMAP>(description.lbHatch));
    case BS_DIBPATTERNPT:
      // For this style the low word of the colour tells how the table is to be read.
      return brushOf(reinterpret_cast<const void*>(description.lbHatch), LOWORD(description.lbColor));
    case BS_HATCHED:
      if (description.lbHatch > HS_DIAGCROSS) break;
      [[fallthrough]];
    case BS_SOLID:
    case BS_NULL:
      return std::make_shared<Brush>(description);
  }
  return fail<std::shared_ptr<Brush>>(ERROR_INVALID_PARAMETER);
}

Brush::Brush(const LOGBRUSH& description) : description(description), pattern(patternOf(description)) {}

// The pattern is read from the parameter before that is moved into the member, so the class must
// declare pattern before picture.
Brush::Brush(std::shared_ptr<const raster::Picture> picture)
    : description{BS_DIBPATTERNPT, 0, 0},
      pattern(std::make_shared<raster::Brush::Pattern>(patternOf(picture->pixels()))),
      picture(std::move(picture)) {}

int Brush::describe(int size, void* to) const {
  return describeBy(description, size, to);
}

}  // namespace platform::gdi

using namespace platform;
using namespace platform::gdi;

HBRUSH WINAPI CreateSolidBrush(COLORREF colour) {
  return make<HBRUSH, Brush>(LOGBRUSH{BS_SOLID, colour, 0});
}
HBRUSH WINAPI CreateBrushIndirect(const LOGBRUSH* description) {
  return description ? open(brushOf(*description)) : fail<HBRUSH>(ERROR_INVALID_PARAMETER);
}
HBRUSH WINAPI CreatePatternBrush(HBITMAP pattern) {
  return open(brushOf(pattern));
}
HBRUSH WINAPI CreateDIBPatternBrushPt(LPCVOID packed, UINT usage) {
  return open(brushOf(packed, usage));
}
