/*
 * Checks drawing by its pixels: each test draws on small pictures and compares colours or places
 * with values worked out by hand or read from an untouched copy. Paper joins a picture with a clip
 * region as large as itself; its canvas() goes into the drawing calls, and at(), row() and
 * pixelsOf() read the result back. The tests of stretching and of lines go through stretched() and
 * drawn(), which make new pictures for each call, so nothing carries over between them.
 */
#include "platform/gui/raster/Draw.h"

#include <gmock/gmock.h>

#include <numeric>

namespace platform::raster {

// Lets failed tests show points as numbers. It stands outside of the unnamed namespace because
// GoogleTest finds it by the namespace of Point.
static void PrintTo(const Point& point, std::ostream* out) {
  *out << "(" << point.x << "," << point.y << ")";
}

namespace {

using testing::ElementsAre;

constexpr Colour kP = 0x00FF00, kS = 0xABCDEF, kD = 0x123456;

class Paper {
public:
  explicit Paper(Size size, Format format = Format::k32, std::vector<Colour> colours = {})
      : picture_(size, format, std::move(colours)), clip_(picture_.pixels().area()) {}

  Canvas canvas() const { return {pixels(), clip_}; }
  const Pixels& pixels() const { return picture_.pixels(); }
  Colour at(int x, int y) const { return picture_.at({x, y}); }
  std::vector<Colour> row(int y) const {
    std::vector<Colour> row;
    for (int x = 0; x < pixels().size.width; x++) row.push_back(at(x, y));
    return row;
  }
  /// Numbers from the left, beginning anew in each row with its own number times 16.
  void count() const {
    // Numbers differ only while a row has at most 16 pixels: (15, 0) gets 15 and (0, 1) gets 16.
    for (int y = 0; y < pixels().size.height; y++) {
      for (int x = 0; x < pixels().size.width; x++) {
        fill(canvas(), {x, y, x + 1, y + 1}, static_cast<Colour>(16 * y + x));
      }
    }
  }
  // Goes row by row from the top, so points come in this order and not in that of drawing.
  std::vector<Point> pixelsOf(Colour colour) const {
    std::vector<Point> points;
    for (int y = 0; y < pixels().size.height; y++) {
      for (int x = 0; x < pixels().size.width; x++) {
        if (at(x, y) == colour) points.push_back({x, y});
      }
    }
    return points;
  }

private:
  // Must stay before clip_, whose first value is read from it.
  Picture picture_;
  Region clip_;
};

TEST(Operation, MakesTheDocumentedColours) {
  // 0xB8, for example, is S & D where P is 0 and ~S | D where P is 1. Red is AB & 12 = 02, green
  // ~CD | 34 = 36 and blue EF & 56 = 46.
  constexpr std::pair<int, Colour> kExpected[] = {{0x66, 0xB9F9B9}, {0x88, 0x020446}, {0xEE, 0xBBFDFF},
                                                  {0xB8, 0x023646}, {0x5A, 0x12CB56}, {0xE2, 0x10FD10}};
  for (const Format format : {Format::k32, Format::k24, Format::k24RedFirst}) {
    for (const auto& [operation, colour] : kExpected) {
      // Eleven pixels of 24 bits take 33 bytes. Row 1 is the one compared, so a wrong step from
      // row to row shows too.
      const Paper paper({11, 2}, format), source({11, 2}, format);
      fill(paper.canvas(), {0, 0, 11, 2}, kD);
      fill(source.canvas(), {0, 0, 11, 2}, kS);
      copy(paper.canvas(), {0, 0, 11, 2}, source.pixels(), {}, Operation(operation), kP);
      EXPECT_THAT(paper.row(1), testing::Each(colour)) << std::hex << operation;
    }
  }
}

TEST(Operation, IsItsTableOfTruthForAllCodes) {
  // Pixels with all eight combinations in their lowest bits: P from a pattern, S from the source.
  const Paper paper({8, 1}), source({8, 1});
  Brush::Pattern pattern = {};
  for (int i = 0; i < 8; i++) pattern[i] = i >> 2;
  for (int code = 0; code < 256; code++) {
    // Each copy overwrites the target, so D has to be set again for every code.
    for (int i = 0; i < 8; i++) {
      fill(paper.canvas(), {i, 0, i + 1, 1}, i & 1);
      fill(source.canvas(), {i, 0, i + 1, 1}, i >> 1 & 1);
    }
    copy(paper.canvas(), {0, 0, 8, 1}, source.pixels(), {}, Operation(code), Brush(pattern));
    int table = 0;
    // Pixel i holds P, S and D as bits 2, 1 and 0 of i, so its result is bit i of the code: for
    // 0x88 only pixels 3 and 7 end up set. The mask drops the upper bits, which codes that invert
    // set as well.
    for (int i = 0; i < 8; i++) table |= static_cast<int>(paper.at(i, 0) & 1) << i;
    ASSERT_EQ(table, code);
  }
}

TEST(Fill, RepeatsThePatternFromItsOrigin) {
  Brush::Pattern pattern;
  std::iota(pattern.begin(), pattern.end(), 1);
  const Paper paper({30, 20});
  fill(paper.canvas(), {3, 2, 29, 19}, Brush(pattern, {5, 1}));
  // Eight rows below the origin the pattern begins again with its first entry.
  EXPECT_EQ(paper.at(5, 9), 1U);
  EXPECT_EQ(paper.at(28, 18), 8 * 1 + 7 + 1U);
  // Left of the origin it goes on backwards: column 3 - 5 = -2 is column 6 of the pattern, and row
  // 2 - 1 is its row 1.
  EXPECT_EQ(paper.at(3, 2), 8 + 6 + 1U);
  EXPECT_EQ(paper.at(2, 2), 0U);
  EXPECT_EQ(paper.at(29, 18), 0U);
}

TEST(Fill, StaysInsideOfTheClipRegion) {
  const Paper paper({6, 3});
  // Parts of the region lie outside of the picture on the left, on the right and below; nothing
  // may be written there.
  const Region clip = Region::of(std::vector<Rect>{{-5, 0, 2, 1}, {4, 0, 9, 1}, {1, 1, 3, 9}});
  fill({paper.pixels(), clip}, {-100, -100, 100, 100}, 7);
  EXPECT_THAT(paper.row(0), ElementsAre(7, 7, 0, 0, 7, 7));
  EXPECT_THAT(paper.row(1), ElementsAre(0, 7, 7, 0, 0, 0));
}

TEST(Copy, MayOverlapInEveryDirection) {
  for (const Format format : {Format::k32, Format::k8}) {
    for (const Point by :
         {Point{1, 0}, Point{-1, 0}, Point{2, 1}, Point{-1, 2}, Point{1, -1}, Point{0, -2}}) {
      // Once in one piece, once through a region that cuts the picture into stripes.
      for (const bool striped : {false, true}) {
        std::vector<Colour> colours(256);
        // Entry i is the colour i, so the numbers of count(), at most 16 * 8 + 8 = 136 here, come
        // through 8 bits unchanged.
        std::iota(colours.begin(), colours.end(), 0);
        const Paper paper({9, 9}, format, colours), before({9, 9});
        paper.count(), before.count();
        const Rect area = Rect{3, 3, 7, 7} + by;
        // Without column 4 most of the areas fall into two pieces, and writing one must not spoil
        // what the other has yet to read. The area moved by (2, 1) begins at column 5 and stays
        // whole.
        const Region stripes = Region(area) - Region({4, 0, 5, 9});
        copy({paper.pixels(), striped ? stripes : Region(area)}, area, paper.pixels(), {3, 3});
        for (int y = area.top; y < area.bottom; y++) {
          for (int x = area.left; x < area.right; x++) {
            const bool stays = striped && x == 4;
            ASSERT_EQ(paper.at(x, y), stays ? before.at(x, y) : before.at(x - by.x, y - by.y));
          }
        }
      }
    }
  }
}

TEST(Copy, TakesTheNearestEntryOfATable) {
  const Paper source({5, 1});
  const Colour colours[] = {0xFFFFFF, 0x202020, 0xF01010, 0x0000C0, 0x909090};
  for (int i = 0; i < 5; i++) fill(source.canvas(), {i, 0, i + 1, 1}, colours[i]);
  for (const Format format : {Format::k4, Format::k8}) {
    const Paper paper({5, 1}, format, {0, 0xFF0000, 0x0000FF, 0x808080, 0xFFFFFF});
    copy(paper.canvas(), {0, 0, 5, 1}, source.pixels());
    EXPECT_THAT(paper.row(0), ElementsAre(0xFFFFFF, 0, 0xFF0000, 0x0000FF, 0x808080));
  }
  const Paper plain({5, 1}, Format::k1, {0, 0xFFFFFF});
  copy(plain.canvas(), {0, 0, 5, 1}, source.pixels());
  // With two entries the greater distance decides: 0x90 is 144 from black but 111 from white, so
  // the last pixel turns white.
  EXPECT_THAT(plain.row(0), ElementsAre(0xFFFFFF, 0, 0, 0, 0xFFFFFF));
}

TEST(Copy, ReadsPicturesFromTheBottomUpAndInSixteenBits) {
  uint16_t memory[2][2] = {{0x7C00, 0}, {0x001F, 0x7FFF}};
  // The top row is the last in memory, and the negative pitch leads back to the one before it.
  // Each colour has five bits, of which 31 must become 255.
  const Pixels pixels = {
      .top = reinterpret_cast<std::byte*>(memory[1]), .pitch = -4, .size = {2, 2}, .format = Format::k16};
  const Paper paper({2, 2});
  copy(paper.canvas(), {0, 0, 2, 2}, pixels);
  EXPECT_THAT(paper.row(0), ElementsAre(0x0000FF, 0xFFFFFF));
  EXPECT_THAT(paper.row(1), ElementsAre(0xFF0000, 0));
}

std::vector<Colour> stretched(int from, int to, Shrinking shrinking = Shrinking::kDrop,
                              bool mirrored = false) {
  const Paper source({from, 1}), paper({to, 1});
  source.count();
  stretch(paper.canvas(), {0, 0, to, 1}, source.pixels(),
          mirrored ? Rect{from, 0, 0, 1} : Rect{0, 0, from, 1}, shrinking);
  return paper.row(0);
}

TEST(Stretch, TakesThePixelUnderTheMiddle) {
  // The middles of three pixels lie at 0.83, 2.5 and 4.17 of the five in the source, which gives
  // 0, 2 and 4.
  EXPECT_THAT(stretched(5, 3), ElementsAre(0, 2, 4));
  EXPECT_THAT(stretched(3, 5), ElementsAre(0, 0, 1, 2, 2));
  EXPECT_THAT(stretched(3, 5, Shrinking::kDrop, true), ElementsAre(2, 2, 1, 0, 0));
}

TEST(Stretch, MixesOnlyWhenAsked) {
  // 0 to 3 have a mean of 1.5 and 4 to 7 one of 5.5; both are rounded up. Enlarging, as in the
  // next line, mixes nothing.
  EXPECT_THAT(stretched(8, 2, Shrinking::kMix), ElementsAre(2, 6));
  EXPECT_THAT(stretched(2, 6, Shrinking::kMix, true), ElementsAre(1, 1, 1, 0, 0, 0));
  EXPECT_THAT(stretched(8, 2, Shrinking::kKeepBlack), ElementsAre(2, 6));
}

TEST(Stretch, CanKeepBlackOrWhiteDotsOfPlainPictures) {
  for (const auto& [shrinking, dot, rest] : {std::tuple{Shrinking::kKeepBlack, 0x000000U, 0xFFFFFFU},
                                             {Shrinking::kKeepWhite, 0xFFFFFFU, 0x000000U}}) {
    const Paper source({9, 9}, Format::k1, {0, 0xFFFFFF}), paper({3, 3});
    fill(source.canvas(), {0, 0, 9, 9}, rest);
    // The dot falls into the square of 3 × 3 pixels that becomes (1, 2), but not into its middle
    // (4, 7), so taking the middle alone would lose it.
    fill(source.canvas(), {3, 8, 4, 9}, dot);
    stretch(paper.canvas(), {0, 0, 3, 3}, source.pixels(), {0, 0, 9, 9}, shrinking);
    EXPECT_THAT(paper.pixelsOf(dot), ElementsAre(Point{1, 2}));
  }
}

TEST(Stretch, DrawsOnlyWhatTheSourceHasAndTheClipLetsThrough) {
  const Paper source({4, 4}), paper({20, 20});
  fill(source.canvas(), {0, 0, 4, 4}, 9);
  // Each pixel becomes 2 × 2; two columns and rows lie outside of the source.
  stretch({paper.pixels(), Region({5, 0, 20, 20})}, {0, 0, 12, 12}, source.pixels(), {-2, -2, 4, 4});
  // The source begins at column and row 4 of the target and ends before 12. The clip takes column
  // 4 away, which leaves 7 columns and 8 rows.
  EXPECT_EQ(paper.pixelsOf(9).size(), 7 * 8U);
  EXPECT_EQ(paper.at(5, 4), 9U);
}

std::vector<Point> drawn(Point from, Point end, std::span<const int> dashes = {}) {
  const Paper paper({12, 12});
  Pen pen = {.brush = 1, .dashes = dashes};
  line(paper.canvas(), from, end, pen);
  return paper.pixelsOf(1);
}

TEST(Line, LeavesOutItsLastPoint) {
  EXPECT_THAT(drawn({0, 0}, {5, 2}),
              ElementsAre(Point{0, 0}, Point{1, 0}, Point{2, 1}, Point{3, 1}, Point{4, 2}));
  EXPECT_THAT(drawn({3, 4}, {3, 1}), ElementsAre(Point{3, 2}, Point{3, 3}, Point{3, 4}));
  EXPECT_THAT(drawn({3, 4}, {3, 4}), ElementsAre());
}

TEST(Line, IsTheSameFromBothEnds) {
  for (int x = 0; x < 12; x++) {
    for (int y = 0; y < 12; y++) {
      const Point from = {5, 6}, end = {x, y};
      std::vector<Point> there = drawn(from, end), back = drawn(end, from);
      // Each direction leaves out its own last point, so the first point of each is removed before
      // comparing. What remains must agree even where a line passes midway between two pixels.
      std::erase(there, from);
      std::erase(back, end);
      ASSERT_EQ(there, back) << x << " " << y;
    }
  }
}

TEST(Line, MayComeFromFarAway) {
  // As if drawn whole: the part that shows depends on the slope, not on where the picture begins.
  constexpr int kFar = 100'000'000;
  // The ends are 200,000,000 apart in each direction, so a product of two such distances does not
  // fit into 32 bits. The second line is x = y + 3 and shows in rows 0 to 8.
  EXPECT_THAT(drawn({-kFar, -kFar}, {kFar, kFar}).size(), 12);
  EXPECT_THAT(drawn({kFar + 3, kFar}, {3 - kFar, -kFar}).size(), 9);
}

TEST(Line, CarriesItsDashesOnToTheNext) {
  const Paper paper({12, 2});
  const int dashes[] = {3, 2};
  Pen pen = {.brush = 1, .dashes = dashes};
  line(paper.canvas(), {0, 0}, {7, 0}, pen);
  // Must get the same pen, which carries the place in the dashes. The first line ends after two
  // pixels of the second dash, so this one begins with its third.
  line(paper.canvas(), {7, 0}, {12, 0}, pen);
  EXPECT_THAT(paper.row(0), ElementsAre(1, 1, 1, 0, 0, 1, 1, 1, 0, 0, 1, 1));
}

TEST(Stamp, FillsWhereTheMaskIsSet) {
  const Paper paper({12, 3});
  fill(paper.canvas(), {0, 0, 12, 3}, kD);
  const uint8_t bits[] = {0b10110000, 0b01000000, 0b11111111, 0b11000000};
  stamp(paper.canvas(), {1, 1}, {.bits = bits, .pitch = 2, .size = {10, 2}}, kP, Operation::kXorBrush);
  // Ten bits of each two bytes count: the first row has bits 0, 2, 3 and 9 set, the second all
  // ten. The last check is for bit 9, which lies in the second byte.
  EXPECT_THAT(paper.pixelsOf(kD ^ kP).size(), 4 + 10);
  EXPECT_EQ(paper.at(1, 1), kD ^ kP);
  EXPECT_EQ(paper.at(2, 1), kD);
  EXPECT_EQ(paper.at(10, 1), kD ^ kP);
}

}  // namespace
}  // namespace platform::raster
