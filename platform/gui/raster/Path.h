#pragma once
#include <span>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/gui/raster/Region.h"

namespace platform::raster {

/// Outlines of lines and curves. Coordinates are sixteenths of a pixel, and a whole number of pixels is the middle of
/// one: (16, 32) is the middle of the pixel (1, 2).
class PLATFORM_INNER Path {
public:
  enum class Kind : uint8_t { kMove, kLine, kCurve, kClose };
  struct Step {
    Kind kind;
    /// A curve is three steps: its two middle points and its end. To close has none.
    Point point;

    bool operator==(const Step&) const = default;
  };

  Path() = default;
  explicit Path(std::vector<Step> steps) : steps_(std::move(steps)) {}
  std::span<const Step> steps() const { return steps_; }
  bool isEmpty() const { return steps_.empty(); }

  /// Begins a figure. One that is not closed ends where it ends, but is filled as if it were.
  void moveTo(Point point);
  void lineTo(Point point);
  /// A cubic curve, drawn towards its two middle points.
  void curveTo(Point first, Point second, Point end);
  void close();

  void add(const Path& other, Point by = {});
  /// The borders of these pixels as a path has them: half a pixel around their middles.
  static constexpr Rect around(const Rect& pixels) {
    return {16 * pixels.left - 8, 16 * pixels.top - 8, 16 * pixels.right - 8, 16 * pixels.bottom - 8};
  }
  /// The ellipse that touches all four sides, and a rectangle whose corners are quarters of such an ellipse.
  void addEllipse(const Rect& rect);
  void addRoundedRect(const Rect& rect, Size corner);

  enum class Filling : uint8_t {
    kAlternate,  ///< Inside is what an odd number of borders separates from the outside.
    kWinding,    ///< Inside is what the outline runs round, however often.
  };
  /// The pixels whose middle lies inside. One on a left or upper border belongs to it, one on a right or lower border
  /// does not: shapes that share a border share no pixel and leave none out.
  Region inside(Filling filling) const;
  /// The same, but only in the area: what lies outside costs nothing.
  Region inside(Filling filling, const Rect& area) const;

  enum class End : uint8_t { kFlat, kSquare, kRound };
  enum class Corner : uint8_t { kMitred, kBevelled, kRound };
  struct Stroke {
    /// In sixteenths of a pixel.
    int width = 16;
    End end = End::kRound;
    Corner corner = Corner::kRound;
    /// A mitred corner that would become longer than this many line widths is bevelled.
    double mitreLimit = 10;
    /// Sixteenths of a pixel, drawn and left out in turn.
    std::span<const int> dashes = {};
  };
  /// The same with lines only, at most an eighth of a pixel beside the curves.
  Path flattened() const;
  /// The outline of the line that a pen draws along this one: fill it by winding.
  Path stroked(const Stroke& stroke) const;

private:
  std::vector<Step> steps_;
};

}  // namespace platform::raster
