#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Path.h"

namespace rescomp {

using platform::raster::Colour;
using platform::raster::Path;
using platform::raster::Point;
using platform::raster::Rect;
using platform::raster::Size;

/// What no shape covers: programs show what lies behind it.
constexpr Colour kOutside = 0x00FF00;
// Programs show these three in the colours of the desktop.
constexpr Colour kShadow = 0x808080;
constexpr Colour kFace = 0xC0C0C0;
constexpr Colour kLight = 0xDFDFDF;
constexpr Colour kWhite = 0xFFFFFF;
constexpr Colour kDark = 0x404040;
constexpr Colour kBlack = 0x000000;

/// What a statement wants drawn.
struct Order {
  Size size;
  bool isHot = false;
  bool isDown = false;
  bool isOff = false;
  std::vector<int> numbers = {};  // behind the shape: tabs, 2
  std::u16string text = {};
  /// Where it stands in its series, from 0 to 1; alone 1.
  double part = 1;

  int number(size_t which, int otherwise) const {
    return which < numbers.size() ? numbers[which] : otherwise;
  }
};

/// A picture on which shapes draw. At first all is outside.
class Drawing {
public:
  explicit Drawing(const Order& order);

  const Order& order;
  /// The point of a cursor that is where it points.
  Point hotspot;
  /// Packed with one bit for each pixel: large pictures that are printed stay small.
  bool isBlackAndWhite = false;

  Rect area() const { return picture_.pixels().area(); }
  void fill(const Rect& rect, Colour colour);
  /// Inside the path.
  void fill(const Path& path, Colour colour);
  /// One pixel wide. The two corners between the pairs of lines belong to the second one.
  void ring(const Rect& rect, Colour topAndLeft, Colour bottomAndRight);
  /// Through all points, and back to the first.
  static Path polygon(const std::vector<Point>& points);
  /// The order's text in the middle, smaller where it would not fit, or left out. Greyed when it is off.
  void caption(const Rect& rect, Colour colour = kBlack) { caption(rect, colour, area()); }
  /// No more of it than lies there.
  void caption(const Rect& rect, Colour colour, const Rect& within) {
    write(order.text, rect, colour, within);
  }
  /// Likewise for another text.
  void write(const std::u16string& text, const Rect& rect, Colour colour, const Rect& within);
  /// Makes squares of that many pixels of one colour out of what was drawn.
  void coarsen(const Rect& rect, int pixels);
  /// Takes its colours away.
  void grey(const Rect& rect);
  /// Black for '#', white for 'o'.
  void sprite(Point corner, const std::vector<std::string_view>& rows);

  /// As a bitmap resource has it: header, 256 colours or 2, rows from the bottom up.
  std::string packed() const;
  /// Likewise, as icons and cursors have it: with a second picture of one bit, set where it is outside.
  std::string packedWithMask() const;

private:
  std::string pack(int height) const;

  platform::raster::Picture picture_;
};

using Shape = void (*)(Drawing& drawing);
/// Null when there is none of that name.
Shape findShape(std::string_view name);

}  // namespace rescomp
