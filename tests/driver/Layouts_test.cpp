// Several pages on a sheet, booklets and posters.

#include "platform/computer/TestProgram.h"
#include "tests/driver/DriverStory.h"
#include "tests/driver/drawings.h"

namespace kiv {
namespace {

using platform::PrintedPage;

/// So many pages: each has as many squares as its number says, and a bar that runs off its right edge.
bool drawSquares(const DriverDevMode& settings, int pages) {
  Drawing drawing(&settings.general);
  bool isDone = drawing.start();
  for (int page = 1; page <= pages; ++page)
    isDone &= drawing.page([&] {
      for (int square = 1; square <= page; ++square) drawing.fill(800 * square - 650, 1000, 150, 150);
      SelectObject(drawing, GetStockObject(NULL_PEN));
      constexpr POINT kBar[] = {{4600, 3050}, {9000, 3050}, {9000, 3200}, {4600, 3200}};
      Polygon(drawing, kBar, std::size(kBar));
    });
  return isDone && drawing.end();
}

TEST_PROGRAM(drawsTwoPagesOnASide) {
  DriverDevMode settings = getOwnSettings();
  settings.preferences.dmJFOption = 1;
  return drawSquares(settings, 3) ? 0 : 1;
}

TEST_PROGRAM(drawsABooklet) {
  DriverDevMode settings = getOwnSettings();
  settings.preferences.dmJFOption = 2;
  settings.preferences.dmPageOrder = 2;
  return drawSquares(settings, 5) ? 0 : 1;
}

TEST_PROGRAM(drawsAPoster) {
  DriverDevMode settings = getOwnSettings();
  settings.preferences.dmJFOption = 4;
  settings.preferences.dmPosterPagesToSave[0] = settings.preferences.dmPosterPagesToSave[3] = 1;
  settings.preferences.dmPosterCropMarks = 1;
  return drawSquares(settings, 1) ? 0 : 1;
}

class Layouts : public DriverStory {
protected:
  /// Prints, and answers the pictures of all sides.
  std::vector<PrintedPage> printSides(const std::string& program, int count) {
    plugIn("--bytes no");
    EXPECT_NE(print(program), "");
    std::vector<PrintedPage> sides;
    for (int side = 1; side <= count; ++side) sides.push_back(getPage(side));
    EXPECT_FALSE(exists(getPicture(count + 1)));
    return sides;
  }

  /// Of a side that lies across, as its pages are read.
  static bool isBlack(const PrintedPage& side, int x, int y) { return side.at(4798 - y, x) == 0; }
  /// How many squares the left and the right page have; -1 for none at all.
  static std::pair<int, int> countSquares(const PrintedPage& side) {
    auto count = [&](int left) {
      int squares = 0;
      for (int i = 0; i < 5; ++i) squares += isBlack(side, left + 184 + 491 * i + 20, 1050);
      return squares;
    };
    return {count(0), count(3130)};
  }
};

TEST_F(Layouts, TwoPagesLieSideBySide) {
  const std::vector<PrintedPage> sides = printSides("drawsTwoPagesOnASide", 2);
  EXPECT_EQ(countSquares(sides[0]), std::pair(3, 0)) << "the last side comes first";
  EXPECT_EQ(countSquares(sides[1]), std::pair(1, 2));
  const struct {
    int x, y;
    bool isBlack;
  } kDots[] = {
      {0, 374, true},      {0, 373, false},     {3, 400, true},     {4, 400, false},     {3129, 4423, true},
      {3129, 4424, false}, {3130, 374, true},   {184, 1012, true},  {183, 1012, false},  {184, 1011, false},
      {275, 1103, true},   {276, 1103, false},  {275, 1104, false}, {3314, 1012, true},  {3313, 1012, false},
      {3805, 1012, true},  {3804, 1012, false}, {3000, 2300, true}, {3100, 2300, false}, {3200, 2300, false},
  };
  for (const auto& [x, y, expected] : kDots) EXPECT_EQ(isBlack(sides[1], x, y), expected) << x << ' ' << y;
  EXPECT_FALSE(isBlack(sides[0], 3130, 374)) << "an empty place has no frame";
}

TEST_F(Layouts, ABookletIsFolded) {
  const std::vector<PrintedPage> sides = printSides("drawsABooklet", 5);
  const std::pair<int, int> kSquares[] = {{0, 1}, {0, 3}, {0, 0}, {2, 0}, {4, 5}};
  for (size_t side = 0; side < sides.size(); ++side)
    EXPECT_EQ(countSquares(sides[side]), kSquares[side]) << side;
  EXPECT_FALSE(isBlack(sides[4], 0, 374)) << "no frames";
}

TEST_F(Layouts, APosterIsMadeOfSheets) {
  const std::vector<PrintedPage> sides = printSides("drawsAPoster", 2);
  const struct {
    size_t side;
    POINT dot;
    bool isBlack;
  } kDots[] = {
      {0, {300, 2000}, true}, {0, {599, 2299}, true},  {0, {299, 2000}, false}, {0, {600, 2299}, false},
      {0, {149, 3}, true},    {0, {150, 3}, false},    {0, {4, 4}, false},      {1, {4401, 100}, true},
      {1, {4500, 139}, true}, {1, {4400, 100}, false}, {1, {4500, 140}, false},
  };
  for (const auto& [side, dot, expected] : kDots)
    EXPECT_EQ(sides[side].at(dot.x, dot.y) == 0, expected) << side << ' ' << dot.x << ' ' << dot.y;
}

}  // namespace
}  // namespace kiv
