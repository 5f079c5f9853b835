/*
 * Computes with sets of pixels by sweeping them from top to bottom. Apart from a single rectangle,
 * regions are made by handing borders to a RegionBuilder band by band; it drops empty bands and
 * joins equal neighbours, which gives equal sets the same lists. The operators share one sweep and
 * differ only in the rule by which a pixel is kept. Queries find their first band by binary search
 * and walk down from there.
 */
#include "platform/gui/raster/Region.h"

#include <climits>
#include <numeric>

#include "platform/gui/raster/RegionBuilder.h"
#include "platform/gui/raster/Rows.h"

namespace platform::raster {

/// A region's borders in some rows, and the row where they change.
struct Region::Slice {
  // Past the last band, or in the gap above this one, the borders stay an empty range. In a gap
  // `until` is the band's top, so that the sweep stops where the band begins. The caller must
  // already have left behind the bands that end at or above `y`.
  Slice(const Region& region, size_t band, int y) {
    if (band == region.bands_.size()) return;
    if (y < region.bands_[band].top) {
      until = region.bands_[band].top;
      return;
    }
    begin = region.borders_.data() + region.firstBorder(band);
    end = region.borders_.data() + region.bands_[band].end;
    until = region.bands_[band].bottom;
  }

  const int* begin = nullptr;
  const int* end = nullptr;
  int until = INT_MAX;
};

/// Appends the borders of what `keep(in one, in other)` leaves. It leaves nothing where neither is.
template <class Keep>
static void combineRows(const int* one, const int* oneEnd, const int* other, const int* otherEnd, Keep keep,
                        std::vector<int>& borders) {
  const size_t first = borders.size();
  // Room for the case that all borders survive. Each step below uses up at least one border and
  // writes at most one, so this suffices; the surplus is cut off at the end.
  borders.resize(first + (oneEnd - one) + (otherEnd - other));
  int* out = borders.data() + first;
  bool inOne = false, inOther = false, in = false;
  while (one != oneEnd && other != otherEnd) {
    const int x = std::min(*one, *other);
    // Both lists advance at a border they share, so that runs which touch leave no seam. Uniting 1
    // 3 with 3 5, one ends at 3 as the other begins: nothing is written there, and the result is 1
    // 5.
    if (*one == x) one++, inOne = !inOne;
    if (*other == x) other++, inOther = !inOther;
    if (keep(inOne, inOther) != in) *out++ = x, in = !in;
  }
  // The list that ended is outside for good, as its borders come in pairs. What is left of the
  // other is therefore copied whole or not at all.
  if (keep(true, false)) out = std::copy(one, oneEnd, out);
  if (keep(false, true)) out = std::copy(other, otherEnd, out);
  borders.resize(out - borders.data());
}

// Cuts the height into stretches in which neither region changes, and combines one row for each.
// Bands from 0 to 4 and from 2 to 6 give the stretches 0 to 2, 2 to 4 and 4 to 6. An index moves
// on only when the sweep reaches its band's bottom.
template <class Keep>
Region Region::combine(const Region& one, const Region& other, Keep keep) {
  RegionBuilder builder;
  builder.borders().reserve(one.borders_.size() + other.borders_.size());
  size_t i = 0, j = 0;
  // An empty region has its top at 0, which may be above the other's first band. That stretch has
  // no borders, and endBand() drops it.
  int y = std::min(one.bounds_.top, other.bounds_.top);
  while (i < one.bands_.size() || j < other.bands_.size()) {
    const Slice ofOne(one, i, y), ofOther(other, j, y);
    const int until = std::min(ofOne.until, ofOther.until);
    combineRows(ofOne.begin, ofOne.end, ofOther.begin, ofOther.end, keep, builder.borders());
    builder.endBand(y, until);
    y = until;
    if (i < one.bands_.size() && one.bands_[i].bottom == y) i++;
    if (j < other.bands_.size() && other.bands_[j].bottom == y) j++;
  }
  return builder.done();
}

Region::Region(const Rect& rect) {
  if (rect.isEmpty()) return;
  bands_ = {{rect.top, rect.bottom, 2}};
  borders_ = {rect.left, rect.right};
  bounds_ = rect;
}

// The result is complete before it is assigned, so a region can be combined with itself.
Region& Region::operator&=(const Region& other) {
  return *this = combine(*this, other, [](bool one, bool two) { return one && two; });
}

Region& Region::operator|=(const Region& other) {
  return *this = combine(*this, other, [](bool one, bool two) { return one || two; });
}

Region& Region::operator^=(const Region& other) {
  return *this = combine(*this, other, [](bool one, bool two) { return one != two; });
}

Region& Region::operator-=(const Region& other) {
  return *this = combine(*this, other, [](bool one, bool two) { return one && !two; });
}

Region& Region::operator+=(Point by) {
  // Equality compares the bounds too: if they moved, an empty region would no longer equal
  // Region().
  if (isEmpty()) return *this;
  for (Band& band : bands_) band.top += by.y, band.bottom += by.y;
  for (int& border : borders_) border += by.x;
  bounds_ = bounds_ + by;
  return *this;
}

static bool isAbove(const Rect& one, const Rect& other) {
  return one.top != other.top ? one.top < other.top : one.left < other.left;
}

/// Unites rectangles in the order of isAbove. Those of a region stand in rows and become its bands at once; others are
/// united by halves, so that what disappears in a larger one disappears early.
Region Region::unite(std::span<const Rect> rects) {
  RegionBuilder builder;
  builder.borders().reserve(2 * rects.size());
  size_t i = 0;
  while (i < rects.size()) {
    const Rect& first = rects[i];
    for (; i < rects.size() && rects[i].top == first.top && rects[i].bottom == first.bottom; i++) {
      builder.addRun(rects[i].left, rects[i].right);
    }
    builder.endBand(first.top, first.bottom);
    // The next rectangle begins inside the band just made, and bands must not overlap. What was
    // built is dropped. At least two rectangles are here, so each half has one or more, still in
    // order, and the recursion ends.
    if (i < rects.size() && rects[i].top < first.bottom) {
      return unite(rects.first(rects.size() / 2)) |= unite(rects.subspan(rects.size() / 2));
    }
  }
  return builder.done();
}

/// Sorts by one side, and leaves the order as it is where that is equal. Rectangles are many, but the rows and columns
/// on which they can begin are hardly more: then there is nothing to compare, only to count.
static void sortBy(int Rect::*side, std::vector<Rect>& rects) {
  const auto isLess = [side](const Rect& one, const Rect& other) { return one.*side < other.*side; };
  const auto [least, greatest] = std::minmax_element(rects.begin(), rects.end(), isLess);
  const int first = (*least).*side;
  const int64_t places = int64_t{(*greatest).*side} - first + 1;
  if (places > static_cast<int64_t>(4 * rects.size())) {
    std::stable_sort(rects.begin(), rects.end(), isLess);
    return;
  }
  // After the sums, next[k] tells how many rectangles have a smaller side, which is where the
  // first with this one goes. Lefts of 5, 3, 5 give 0 1 1 3: the 3 goes to place 0, the fives to 1
  // and 2 in their old order.
  std::vector<size_t> next(places + 1);
  for (const Rect& rect : rects) next[rect.*side - first + 1]++;
  std::partial_sum(next.begin(), next.end(), next.begin());
  std::vector<Rect> sorted(rects.size());
  for (const Rect& rect : rects) sorted[next[rect.*side - first]++] = rect;
  rects = std::move(sorted);
}

Region Region::of(std::span<const Rect> rects) {
  const auto isEmpty = [](const Rect& rect) { return rect.isEmpty(); };
  if (std::is_sorted(rects.begin(), rects.end(), isAbove) &&
      std::none_of(rects.begin(), rects.end(), isEmpty)) {
    return unite(rects);
  }
  std::vector<Rect> sorted(rects.begin(), rects.end());
  std::erase_if(sorted, isEmpty);
  if (sorted.empty()) return {};
  // The lesser side comes first: the second sort keeps the order of equal tops, so they stay
  // sorted by left, as isAbove wants it.
  sortBy(&Rect::left, sorted);
  sortBy(&Rect::top, sorted);
  return unite(sorted);
}

Region Region::without(Colour key, const Pixels& pixels) {
  RegionBuilder builder;
  Rows rows(pixels);
  const int width = pixels.size.width;
  for (int y = 0; y < pixels.size.height; y++) {
    const Colour* row = rows.read({0, y}, width);
    bool in = false;
    for (int x = 0; x < width; x++) {
      const bool shows = ((row[x] ^ key) & 0xFFFFFF) != 0;
      if (shows != in) builder.borders().push_back(x);
      in = shows;
    }
    // A run that reaches the right edge is closed here, since borders must come in pairs.
    if (in) builder.borders().push_back(width);
    builder.endBand(y, y + 1);
  }
  return builder.done();
}

bool Region::contains(Point point) const {
  return touches({point.x, point.y, point.x + 1, point.y + 1});
}

bool Region::touches(const Rect& rect) const {
  if ((rect & bounds_).isEmpty()) return false;
  for (size_t i = bandAt(rect.top); i < bands_.size() && bands_[i].top < rect.bottom; i++) {
    const auto begin = borders_.begin() + firstBorder(i), end = borders_.begin() + bands_[i].end;
    // An odd number of borders up to the left side means that it lies in a run. Otherwise the next
    // run has to begin before the right side. With 2 6 8 10 and a left of 6, two borders are
    // passed, so the rectangle must reach beyond 8.
    const auto next = std::upper_bound(begin, end, rect.left);
    if ((next - begin) % 2 == 1 || (next != end && *next < rect.right)) return true;
  }
  return false;
}

std::vector<Rect> Region::rects() const {
  std::vector<Rect> rects;
  within(bounds_, [&rects](const Rect& rect) { rects.push_back(rect); });
  return rects;
}

}  // namespace platform::raster
