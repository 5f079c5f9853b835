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
  /// Prints as many sides. Their pictures are large: tests look at one after the other.
  void printSides(const std::string& program, int count) {
    plugIn("--bytes no");
    EXPECT_NE(print(program), "");
    EXPECT_TRUE(exists(getPicture(count - 1)));
    EXPECT_FALSE(exists(getPicture(count + 1)));
  }

  /// Of a side that lies across, as its pages are read.
  static bool isBlack(const PrintedPage& side, int x, int y) { return side.at(4798 - y, x) == 0; }
  /// How many squares the left and the right page have.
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
  printSides("drawsTwoPagesOnASide", 2);
  {
    const PrintedPage last = getPage(1);
    EXPECT_EQ(countSquares(last), std::pair(3, 0)) << "it comes first";
    EXPECT_FALSE(isBlack(last, 3130, 374)) << "an empty place has no frame";
  }
  const PrintedPage side = getPage(2);
  EXPECT_EQ(countSquares(side), std::pair(1, 2));
  const struct {
    int x, y;
    bool isBlack;
  } kDots[] = {
      {0, 374, true},      {0, 373, false},     {3, 400, true},     {4, 400, false},     {3129, 4423, true},
      {3129, 4424, false}, {3130, 374, true},   {184, 1012, true},  {183, 1012, false},  {184, 1011, false},
      {275, 1103, true},   {276, 1103, false},  {275, 1104, false}, {3314, 1012, true},  {3313, 1012, false},
      {3805, 1012, true},  {3804, 1012, false}, {3000, 2300, true}, {3100, 2300, false}, {3200, 2300, false},
  };
  for (const auto& [x, y, expected] : kDots) EXPECT_EQ(isBlack(side, x, y), expected) << x << ' ' << y;
}

TEST_F(Layouts, ABookletIsFolded) {
  printSides("drawsABooklet", 5);
  int number = 0;
  for (const auto& squares : {std::pair(0, 1), {0, 3}, {0, 0}, {2, 0}, {4, 5}}) {
    const PrintedPage side = getPage(++number);
    EXPECT_EQ(countSquares(side), squares) << number;
    EXPECT_FALSE(isBlack(side, 0, 374)) << "no frames";
  }
}

TEST_F(Layouts, APosterIsMadeOfSheets) {
  printSides("drawsAPoster", 2);
  struct Dot {
    int x, y;
    bool isBlack;
  };
  const std::vector<Dot> kDots[] = {
      {{300, 2000, true},
       {599, 2299, true},
       {299, 2000, false},
       {600, 2299, false},
       {149, 3, true},
       {150, 3, false},
       {4, 4, false}},
      {{4401, 100, true}, {4500, 139, true}, {4400, 100, false}, {4500, 140, false}}};
  int number = 0;
  for (const std::vector<Dot>& dots : kDots) {
    const PrintedPage side = getPage(++number);
    for (const auto& [x, y, expected] : dots)
      EXPECT_EQ(side.at(x, y) == 0, expected) << number << ' ' << x << ' ' << y;
  }
}

}  // namespace
}  // namespace kiv
