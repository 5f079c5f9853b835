#pragma once
#include <algorithm>
#include <span>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/gui/raster/Shapes.h"

namespace platform::raster {

struct Pixels;

/// Any set of pixels: the visible part of a window, the outline of a menu, the inside of a letter.
///
/// It is kept as bands from top to bottom. A band has the same runs in all its rows, and its borders stand in one
/// rising list: in at the first, out at the second, in again at the third.
///
///     ..####..##    0 to 1:   2 6 8 10
///     ..####..##
///     .#########    2 to 2:   1 10
///
/// Neighbours with equal borders are one band, so equal sets are equal lists.
class PLATFORM_INNER Region {
public:
  Region() = default;
  explicit Region(const Rect& rect);
  /// All that lies in one of them. They may come in any order and overlap; empty ones do not count.
  static Region of(std::span<const Rect> rects);
  /// The pixels that do not have this colour: what shows of a picture whose background is keyed out.
  static Region without(Colour key, const Pixels& pixels);

  bool isEmpty() const { return bands_.empty(); }
  bool isRectangle() const { return bands_.size() == 1 && borders_.size() == 2; }
  /// The smallest rectangle around it: all zero when it is empty.
  const Rect& bounds() const { return bounds_; }
  bool contains(Point point) const;
  bool touches(const Rect& rect) const;

  Region& operator&=(const Region& other);
  Region& operator|=(const Region& other);
  Region& operator^=(const Region& other);
  Region& operator-=(const Region& other);
  Region& operator+=(Point by);
  bool operator==(const Region& other) const = default;

  /// Calls use(rect) for each run of each band that lies in the area, cut to it: from top to bottom, in a band from
  /// left to right.
  template <class Use>
  void within(const Rect& area, Use use) const;
  std::vector<Rect> rects() const;

private:
  friend class RegionBuilder;
  struct Slice;
  struct Band {
    int top;
    int bottom;
    /// Where its borders end in the list; they begin where those of the band above end.
    size_t end;

    bool operator==(const Band&) const = default;
  };

  template <class Keep>
  static Region combine(const Region& one, const Region& other, Keep keep);
  static Region unite(std::span<const Rect> rects);
  size_t firstBorder(size_t band) const { return band == 0 ? 0 : bands_[band - 1].end; }
  /// The first band that ends below this row.
  size_t bandAt(int y) const {
    return std::partition_point(bands_.begin(), bands_.end(),
                                [y](const Band& band) { return band.bottom <= y; }) -
           bands_.begin();
  }

  std::vector<Band> bands_;
  std::vector<int> borders_;
  Rect bounds_;
};

inline Region operator&(Region one, const Region& other) {
  return one &= other;
}
inline Region operator|(Region one, const Region& other) {
  return one |= other;
}
inline Region operator^(Region one, const Region& other) {
  return one ^= other;
}
inline Region operator-(Region one, const Region& other) {
  return one -= other;
}
inline Region operator+(Region one, Point by) {
  return one += by;
}

template <class Use>
void Region::within(const Rect& area, Use use) const {
  if ((area & bounds_).isEmpty()) return;
  for (size_t i = bandAt(area.top); i < bands_.size() && bands_[i].top < area.bottom; i++) {
    const int* border = borders_.data() + firstBorder(i);
    const int* end = borders_.data() + bands_[i].end;
    if (end - border > 16) border += (std::upper_bound(border, end, area.left) - border) / 2 * 2;
    for (; border != end && border[0] < area.right; border += 2) {
      Rect run = Rect{border[0], bands_[i].top, border[1], bands_[i].bottom} & area;
      if (!run.isEmpty()) use(run);
    }
  }
}

}  // namespace platform::raster
