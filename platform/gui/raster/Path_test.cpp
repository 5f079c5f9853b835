/*
 * Checks how paths are filled and stroked, by counting pixels, comparing regions and looking at
 * their bounds. Most shapes come from polygon in whole pixels, while the random and round ones are
 * given in sixteenths. Stroked lines are judged through their outline, filled by winding.
 */
#include "platform/gui/raster/Path.h"

#include <gmock/gmock.h>

#include <random>

namespace platform::raster {
namespace {

// Takes whole pixels, at least one point, and leaves the figure open: filling closes it anyway,
// but a stroke gets no last side unless the test calls close.
Path polygon(const std::vector<Point>& points) {
  Path path;
  path.moveTo({16 * points[0].x, 16 * points[0].y});
  for (size_t i = 1; i < points.size(); i++) path.lineTo({16 * points[i].x, 16 * points[i].y});
  return path;
}

size_t pixelsOf(const Region& region) {
  size_t sum = 0;
  for (const Rect& rect : region.rects()) sum += rect.width() * rect.height();
  return sum;
}

// The middles of (1, 1) to (29, 29) lie on the common diagonal. It is the left border of upper,
// which gets these 29 besides the 319 strictly inside: 348. Lower has 391 inside and (1, 15) on
// its own left border: 392.
TEST(Path, ShapesWithACommonBorderShareNoPixel) {
  const Region upper = polygon({{0, 0}, {30, 7}, {30, 30}}).inside(Path::Filling::kAlternate);
  const Region lower = polygon({{0, 0}, {2, 30}, {30, 30}}).inside(Path::Filling::kAlternate);
  EXPECT_EQ(pixelsOf(upper), 348U);
  EXPECT_EQ(pixelsOf(lower), 392U);
  EXPECT_TRUE((upper & lower).isEmpty());
}

// The outline runs twice round the pentagon in the middle, so only winding keeps it: 3025 - 2090 =
// 935 pixels.
TEST(Path, IsFilledInTwoWays) {
  const Path star = polygon({{50, 0}, {80, 95}, {2, 36}, {98, 36}, {20, 95}});
  EXPECT_EQ(pixelsOf(star.inside(Path::Filling::kWinding)), 3025U);
  EXPECT_EQ(pixelsOf(star.inside(Path::Filling::kAlternate)), 2090U);
}

TEST(Path, InAnAreaIsWhatItIsThereAsAWhole) {
  const Path star = polygon({{50, 0}, {80, 95}, {2, 36}, {98, 36}, {20, 95}});
  // Cuts the star on all four sides, so filling starts at row 33 amid borders that began higher
  // up.
  const Rect area = {17, 33, 61, 70};
  EXPECT_EQ(star.inside(Path::Filling::kAlternate, area),
            star.inside(Path::Filling::kAlternate) & Region(area));
}

/// Fans of triangles and of curved pieces around one point cover their outline exactly once.
TEST(Path, NeighboursLeaveNothingOut) {
  // A fixed seed gives the same shapes in each run, so a failure can be repeated.
  std::mt19937 random(1);
  const auto somewhere = [&random] { return Point{int(random() % 1600), int(random() % 1600)}; };
  for (int round = 0; round < 100; round++) {
    const Point corners[] = {{0, 0}, {1600, 0}, {1600, 1600}, {0, 1600}};
    const Point middle = somewhere();
    const Point bows[][2] = {{somewhere(), somewhere()}, {somewhere(), somewhere()}};
    Region all;
    size_t sum = 0;
    // Two curves from corner to corner through anywhere: a piece on each side and what lies between them.
    for (int i = 0; i < 4; i++) {
      Path piece;
      piece.moveTo(middle);
      piece.lineTo(corners[i]);
      piece.lineTo(corners[(i + 1) % 4]);
      const Region region = piece.inside(Path::Filling::kWinding);
      all |= region;
      sum += pixelsOf(region);
    }
    ASSERT_EQ(all, Region({0, 0, 100, 100}));
    // Both checks are needed: an overlap would not show in the union, and a gap could hide in the
    // sum behind an overlap elsewhere.
    ASSERT_EQ(sum, 10000U);

    Path left, right;
    left.moveTo(corners[0]);
    left.curveTo(bows[0][0], bows[0][1], corners[2]);
    left.lineTo(corners[3]);
    right.moveTo(corners[2]);
    // The same curve from its other end, hence the swapped middle points. A curve may cross
    // itself, and by winding a loop could lie inside both pieces; by alternate filling each pixel
    // falls to just one.
    right.curveTo(bows[0][1], bows[0][0], corners[0]);
    right.lineTo(corners[1]);
    ASSERT_EQ(left.inside(Path::Filling::kAlternate) ^ right.inside(Path::Filling::kAlternate),
              Region({0, 0, 100, 100}));
  }
}

TEST(Path, EllipseTouchesItsFourSides) {
  Path path;
  // Coordinate 0 is the middle of a pixel, so the borders lie at -8, -8, 632 and 312.
  path.addEllipse(Path::around({0, 0, 40, 20}));
  const Region region = path.inside(Path::Filling::kWinding);
  EXPECT_EQ(region.bounds(), (Rect{0, 0, 40, 20}));
  EXPECT_NEAR(pixelsOf(region), 3.14159 * 20 * 10, 6);
}

TEST(Path, WideLineWithMitredCornerAndFlatEnds) {
  const Path line = polygon({{0, 50}, {100, 50}, {100, 0}});
  const Path::Stroke stroke = {.width = 10 * 16,
                               .end = Path::End::kFlat,
                               .corner = Path::Corner::kMitred,
                               .mitreLimit = 10,
                               .dashes = {}};
  const Region region = line.stroked(stroke).inside(Path::Filling::kWinding);
  // The level part reaches the mitre's tip, 105 * 10, and the upright adds 10 * 45 above it: 1500.
  EXPECT_EQ(pixelsOf(region), 1500U);
  EXPECT_EQ(region.bounds(), (Rect{0, 0, 105, 55}));
}

TEST(Path, WideLineIsOpenInsideWhenItIsClosed) {
  Path square = polygon({{10, 10}, {40, 10}, {40, 40}, {10, 40}});
  square.close();
  const Path::Stroke stroke = {.width = 4 * 16, .corner = Path::Corner::kMitred, .dashes = {}};
  EXPECT_EQ(square.stroked(stroke).inside(Path::Filling::kWinding),
            Region({8, 8, 42, 42}) - Region({12, 12, 38, 38}));
}

TEST(Path, WideLineIsDashed) {
  const int dashes[] = {10 * 16, 5 * 16};
  const Path::Stroke stroke = {.width = 4 * 16, .end = Path::End::kFlat, .dashes = dashes};
  const Region region =
      polygon({{0, 10}, {20, 10}, {40, 10}}).stroked(stroke).inside(Path::Filling::kWinding);
  // The dash from 15 to 25 runs on over the point at 20: a new point does not start the pattern
  // again.
  EXPECT_EQ(region, Region({0, 8, 40, 12}) - Region({10, 8, 15, 12}) - Region({25, 8, 30, 12}));
}

/// As programs draw what they have measured. A part of such a line is as wide as all of it.
TEST(Path, AWideLineHasAnyNumberOfPoints) {
  std::vector<Point> points;
  // A zigzag that climbs from 0 to 9 in one column and falls from 10 to 1 in the next.
  for (int i = 0; i < 20000; i++) points.push_back({i / 10, i % 20 < 10 ? i % 10 : 10 - i % 10});
  for (const bool isClosed : {false, true}) {
    Path curve = polygon(points);
    if (isClosed) curve.close();
    const Region region = curve.stroked({.width = 3 * 16, .dashes = {}}).inside(Path::Filling::kWinding);
    for (int x = 1; x < 1990; x++) ASSERT_TRUE(region.contains({x, 5})) << x;
    EXPECT_EQ(region.bounds().right, 2001);
  }
}

/// Rounding leaves nothing of some of these dashes.
TEST(Path, CirclesOfAnySizeAreDashed) {
  const int dashes[] = {9, 7, 1, 7};
  for (const Path::End end : {Path::End::kFlat, Path::End::kSquare, Path::End::kRound})
    for (int size = 0; size < 200; size++) {
      Path circle;
      circle.addEllipse({0, 0, size, size});
      const Path::Stroke stroke = {.width = 3 * 16, .end = end, .dashes = dashes};
      const Rect line = circle.stroked(stroke).inside(Path::Filling::kWinding).bounds();
      // The corner of a square end lies about 34 sixteenths from the circle's line; 64 leaves room
      // for rounding, but not for a stray point.
      EXPECT_TRUE(line.left >= -3 && line.top >= -3 && 16 * line.right <= size + 64 &&
                  16 * line.bottom <= size + 64)
          << size;
    }
}

}  // namespace
}  // namespace platform::raster
