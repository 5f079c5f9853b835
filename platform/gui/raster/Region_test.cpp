/*
 * Checks regions against small pictures whose rectangles are written out by hand, and against
 * random rectangles painted into a field with one bool for each pixel. The random tests make a
 * region and a field from the same rectangles, treat both by the same rule and compare them pixel
 * by pixel.
 */
#include "platform/gui/raster/Region.h"

#include <gmock/gmock.h>

#include <random>

#include "platform/gui/raster/Pixels.h"

namespace platform::raster {

// GoogleTest finds this through the namespace of Rect, so it has to stay outside the unnamed one
// below.
static void PrintTo(const Rect& rect, std::ostream* out) {
  *out << "(" << rect.left << "," << rect.top << "," << rect.right << "," << rect.bottom << ")";
}

namespace {

using testing::ElementsAre;

constexpr Colour kKey = 0x00FF00;

/// A picture drawn with letters: '.' is the key colour.
Picture picture(const std::vector<std::string>& rows) {
  // The first row sets the width: there must be one, and no other may be longer.
  Picture picture({static_cast<int>(rows[0].size()), static_cast<int>(rows.size())});
  for (size_t y = 0; y < rows.size(); y++) {
    auto* row = reinterpret_cast<Colour*>(picture.pixels().row(static_cast<int>(y)));
    for (char pixel : rows[y]) *row++ = pixel == '.' ? kKey : 0xABCDEF;
  }
  return picture;
}

TEST(Region, IsWhatAPictureShowsBesideItsKeyColour) {
  // The last row has only the key colour and makes no band, so the bounds end at row 2. The
  // temporary picture lives until this statement ends, long enough to be read.
  const Region region = Region::without(kKey, picture({".##.#", "##..#", "....."}).pixels());
  EXPECT_THAT(region.rects(),
              ElementsAre(Rect{1, 0, 3, 1}, Rect{4, 0, 5, 1}, Rect{0, 1, 2, 2}, Rect{4, 1, 5, 2}));
  EXPECT_EQ(region.bounds(), (Rect{0, 0, 5, 2}));
  EXPECT_THAT((region ^ Region({0, 0, 5, 1})).rects(),
              ElementsAre(Rect{0, 0, 1, 1}, Rect{3, 0, 4, 1}, Rect{0, 1, 2, 2}, Rect{4, 1, 5, 2}));
}

TEST(Region, KnowsNoToleranceForTheKeyColour) {
  Picture green = picture({"...", "...", "..."});
  // One step of blue away from the key is enough for the pixel to show.
  reinterpret_cast<Colour*>(green.pixels().row(1))[2] = kKey + 1;
  EXPECT_EQ(Region::without(kKey, green.pixels()), Region({2, 1, 3, 2}));
}

TEST(Region, IsEmptyInOneWay) {
  EXPECT_EQ(Region({5, 5, 5, 9}), Region());
  EXPECT_EQ(Region({1, 2, 3, 4}) - Region({0, 0, 9, 9}), Region());
  EXPECT_EQ(Region() + Point({3, 4}), Region());
  EXPECT_FALSE(Region().contains({0, 0}));
}

/// Any rectangles in a field of 40 × 40, against the same field in pixels.
class RandomRegions : public testing::Test {
protected:
  using Field = std::vector<bool>;
  static constexpr int kSide = 40;

  // Gives fewer than `most` rectangles, perhaps none. Their sides are 0 to 8 long, so some are
  // empty, and Region::of() has to pass over those.
  std::vector<Rect> someRects(int most) {
    std::vector<Rect> rects(random_() % most);
    for (Rect& rect : rects) {
      rect = {number(kSide), number(kSide), 0, 0};
      rect.right = rect.left + number(9), rect.bottom = rect.top + number(9);
    }
    return rects;
  }
  static Field fieldOf(const std::vector<Rect>& rects) {
    return field([&rects](Point point) {
      return std::any_of(rects.begin(), rects.end(),
                         [point](const Rect& rect) { return rect.contains(point); });
    });
  }
  static Field fieldOf(const Region& region) {
    return field([&region](Point point) { return region.contains(point); });
  }
  template <class Has>
  static Field field(Has has) {
    Field field;
    // The furthest border is 39 + 8 = 47, so a field of 49 also has a margin where nothing may
    // appear.
    for (int y = 0; y < kSide + 9; y++) {
      for (int x = 0; x < kSide + 9; x++) field.push_back(has(Point{x, y}));
    }
    return field;
  }
  static Field each(const Field& one, const Field& other, bool (*keep)(bool, bool)) {
    Field field;
    for (size_t i = 0; i < one.size(); i++) field.push_back(keep(one[i], other[i]));
    return field;
  }

private:
  int number(int below) { return static_cast<int>(random_() % below); }
  // The fixed seed gives the same rectangles in each run, so a failure can be repeated.
  std::mt19937 random_{1};
};

TEST_F(RandomRegions, CombineAsPixelsDo) {
  for (int round = 0; round < 300; round++) {
    const std::vector<Rect> rects = someRects(30), others = someRects(30);
    const Region one = Region::of(rects), other = Region::of(others);
    const Field field = fieldOf(rects), otherField = fieldOf(others);
    ASSERT_EQ(fieldOf(one), field);
    // Equal sets are equal regions, and their rectangles share no pixel.
    ASSERT_EQ(Region::of(one.rects()), one);
    ASSERT_EQ(fieldOf(one & other), each(field, otherField, [](bool a, bool b) { return a && b; }));
    ASSERT_EQ(fieldOf(one | other), each(field, otherField, [](bool a, bool b) { return a || b; }));
    ASSERT_EQ(fieldOf(one ^ other), each(field, otherField, [](bool a, bool b) { return a != b; }));
    ASSERT_EQ(fieldOf(one - other), each(field, otherField, [](bool a, bool b) { return a && !b; }));
    // Applying the same region twice must bring back the first one, in its lists as well as its
    // pixels, because this compares regions and not fields.
    ASSERT_EQ((one ^ other) ^ other, one);
  }
}

TEST_F(RandomRegions, AreCutToAnArea) {
  for (int round = 0; round < 300; round++) {
    const Region region = Region::of(someRects(60));
    const Rect area = {5, 7, 22, 31};
    std::vector<Rect> inside;
    region.within(area, [&inside](const Rect& rect) { inside.push_back(rect); });
    // Two ways to cut must agree: within() trims run by run, while the operator builds a new
    // region.
    ASSERT_EQ(fieldOf(inside), fieldOf(region & Region(area)));
    ASSERT_EQ(region.touches(area), !inside.empty());
  }
}

}  // namespace
}  // namespace platform::raster
