#include "platform/programs/rescomp/Drawing.h"

#include <wingdi.h>

#include "platform/gui/raster/Font.h"
#include "platform/programs/rescomp/Bytes.h"

namespace rescomp {
namespace {

using namespace platform::raster;

/// One table for all pictures: a screen of 256 colours shows them side by side.
const std::vector<Colour>& colours() {
  static const std::vector<Colour> kColours = [] {
    std::vector<Colour> table{kShadow,  kFace,    kLight,   kDark,    0xD4D0C8, 0x0A246A, 0xA6CAF0,
                              0x3A6EA5, 0x5A8AD0, 0xCCE6FF, 0x2E7D32, 0xFFF8DC, 0xFFFFE1};
    for (int red = 0; red <= 0xFF; red += 0x33)
      for (int green = 0; green <= 0xFF; green += 0x33)
        for (int blue = 0; blue <= 0xFF; blue += 0x33)
          table.push_back(static_cast<Colour>(red << 16 | green << 8 | blue));
    for (Colour grey = 0x10; table.size() < 256; grey += 8) table.push_back(grey * 0x010101);
    return table;
  }();
  return kColours;
}

}  // namespace

Drawing::Drawing(const Order& order) : order(order), picture_(order.size) {
  fill(area(), kOutside);
}

void Drawing::fill(const Rect& rect, Colour colour) {
  platform::raster::fill({picture_.pixels(), Region(area())}, rect, colour);
}

void Drawing::fill(const Path& path, Colour colour) {
  platform::raster::fill({picture_.pixels(), path.inside(Path::Filling::kWinding)}, area(), colour);
}

void Drawing::ring(const Rect& rect, Colour topAndLeft, Colour bottomAndRight) {
  fill({rect.left, rect.top, rect.right - 1, rect.top + 1}, topAndLeft);
  fill({rect.left, rect.top, rect.left + 1, rect.bottom - 1}, topAndLeft);
  fill({rect.left, rect.bottom - 1, rect.right, rect.bottom}, bottomAndRight);
  fill({rect.right - 1, rect.top, rect.right, rect.bottom}, bottomAndRight);
}

Path Drawing::polygon(const std::vector<Point>& points) {
  Path path;
  for (Point point : points) {
    const Point place{point.x * 16, point.y * 16};
    path.isEmpty() ? path.moveTo(place) : path.lineTo(place);
  }
  path.close();
  return path;
}

void Drawing::write(const std::u16string& text, const Rect& rect, Colour colour, const Rect& within) {
  for (int size : {11, 9, 7}) {
    const auto font = Font::get({.size = size});
    const int width = font->width(text), height = font->metrics().height();
    if (width > rect.width() || height > rect.height() + 2) continue;
    const Point pen{rect.left + (rect.width() - width) / 2 + order.isDown,
                    rect.top + (rect.height() - height) / 2 + font->metrics().ascent + order.isDown};
    const Region clip(within);
    const Canvas canvas{picture_.pixels(), clip};
    if (order.isOff) platform::raster::write(canvas, pen + Point{1, 1}, *font, text, {.brush = kWhite});
    platform::raster::write(canvas, pen, *font, text, {.brush = order.isOff ? kShadow : colour});
    return;
  }
}

void Drawing::coarsen(const Rect& rect, int pixels) {
  for (int y = rect.top; y < rect.bottom; y += pixels)
    for (int x = rect.left; x < rect.right; x += pixels) {
      const Rect square = Rect{x, y, x + pixels, y + pixels} & rect;
      fill(square, picture_.at({(square.left + square.right) / 2, (square.top + square.bottom) / 2}));
    }
}

void Drawing::grey(const Rect& rect) {
  for (int y = rect.top; y < rect.bottom; ++y)
    for (int x = rect.left; x < rect.right; ++x) {
      const Colour colour = picture_.at({x, y});
      const Colour light = ((colour >> 16 & 0xFF) * 3 + (colour >> 8 & 0xFF) * 6 + (colour & 0xFF)) / 10;
      if (colour != kOutside) fill({x, y, x + 1, y + 1}, light * 0x010101);
    }
}

void Drawing::sprite(Point corner, const std::vector<std::string_view>& rows) {
  for (int y = 0; y < static_cast<int>(rows.size()); ++y)
    for (int x = 0; x < static_cast<int>(rows[y].size()); ++x)
      if (char pixel = rows[y][x]; pixel != ' ')
        fill(Rect{x, y, x + 1, y + 1} + corner, pixel == '#' ? kBlack : kWhite);
}

std::string Drawing::pack(int height) const {
  static const std::vector<Colour> kTwoColours{kBlack, kWhite};
  const std::vector<Colour>& table = isBlackAndWhite ? kTwoColours : colours();
  const Format format = isBlackAndWhite ? Format::k1 : Format::k8;
  const Size size = picture_.pixels().size;
  BITMAPINFOHEADER header{};
  header.biSize = sizeof header;
  header.biWidth = size.width;
  header.biHeight = height;
  header.biPlanes = 1;
  header.biBitCount = static_cast<WORD>(bitsOf(format));
  Bytes bytes;
  bytes.add(header);
  for (Colour colour : table) bytes.add(colour);  // blue first, as in a Colour

  const size_t pitch = rowBytes(size.width, format), start = bytes.size();
  bytes.resize(start + pitch * size.height);
  auto* last = reinterpret_cast<std::byte*>(&bytes[start]) + pitch * (size.height - 1);
  const Pixels rows{last, -static_cast<ptrdiff_t>(pitch), size, format, table};
  copy({rows, Region(rows.area())}, rows.area(), picture_.pixels());
  return bytes;
}

std::string Drawing::packed() const {
  return pack(picture_.pixels().size.height);
}

std::string Drawing::packedWithMask() const {
  const Size size = picture_.pixels().size;
  const size_t pitch = rowBytes(size.width, Format::k1);
  std::string mask(pitch * size.height, '\0');
  for (int y = 0; y < size.height; ++y)
    for (int x = 0; x < size.width; ++x)
      if (picture_.at({x, y}) == kOutside)
        mask[pitch * (size.height - 1 - y) + x / 8] |= static_cast<char>(0x80 >> x % 8);
  return pack(size.height * 2) + mask;
}

}  // namespace rescomp
