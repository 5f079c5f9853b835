// Several pages on a sheet, booklets and posters.

#include <winuser.h>

#include "platform/computer/TestProgram.h"
#include "tests/driver/DriverStory.h"
#include "tests/driver/drawings.h"
#include "ui/prefs/resources/resource.h"

namespace kiv {
namespace {

using platform::PrintedPage;

/// So many pages: each has as many squares as its number says, and a bar that runs off its right edge. Without settings
/// they are those that the user has chosen.
uint32_t drawSquares(const DriverDevMode* settings, int pages) {
  Drawing drawing(settings ? &settings->general : nullptr);
  bool isDone = drawing.start();
  for (int page = 1; page <= pages; ++page)
    isDone &= drawing.page([&] {
      for (int square = 1; square <= page; ++square) drawing.fill(800 * square - 650, 1000, 150, 150);
      SelectObject(drawing, GetStockObject(NULL_PEN));
      constexpr POINT kBar[] = {{4600, 3050}, {9000, 3050}, {9000, 3200}, {4600, 3200}};
      Polygon(drawing, kBar, std::size(kBar));
    });
  return isDone && drawing.end() ? 0 : 1;
}

TEST_PROGRAM(drawsTwoPagesOnASide) {
  DriverDevMode settings = getOwnSettings();
  settings.preferences.dmJFOption = LCDEVMODE::kSeveralPages;
  return drawSquares(&settings, 3);
}

TEST_PROGRAM(drawsManyPagesOnASide) {
  const int pages = std::stoi(words[1]);
  DriverDevMode settings = getOwnSettings();
  settings.preferences.dmJFOption = LCDEVMODE::kSeveralPages;
  settings.preferences.dmNupPages = pages;
  return drawSquares(&settings, pages);
}

TEST_PROGRAM(drawsABooklet) {
  DriverDevMode settings = getOwnSettings();
  settings.preferences.dmJFOption = LCDEVMODE::kBooklet;
  settings.preferences.dmPageOrder = LCDEVMODE::kFirstPageFirst;
  return drawSquares(&settings, 5);
}

TEST_PROGRAM(drawsAPoster) {
  DriverDevMode settings = getOwnSettings();
  settings.preferences.dmJFOption = LCDEVMODE::kPoster;
  settings.preferences.dmPosterPagesToSave[0] = settings.preferences.dmPosterPagesToSave[3] = 1;
  settings.preferences.dmPosterCropMarks = 1;
  return drawSquares(&settings, 1);
}

TEST_PROGRAM(drawsAsChosen) {
  return drawSquares(nullptr, std::stoi(words[1]));
}

/// A layout comes out alike, whoever wants it.
enum class WantedBy { kProgram, kUserInWindow };

class Layouts : public DriverStory, public testing::WithParamInterface<WantedBy> {
protected:
  using Clicks = std::function<void(platform::Desk& desk, platform::DeskWindow& preferences)>;

  /// Prints so many pages, by the program or as chosen by the clicks. Their pictures are large: tests look at one after
  /// the other.
  void printSides(const std::string& program, int pages, const Clicks& clicks, int sides) {
    plugIn("--bytes no");
    const bool isByProgram = GetParam() == WantedBy::kProgram;
    if (!isByProgram) chooseLayout(clicks);
    EXPECT_NE(print(isByProgram ? program : "drawsAsChosen " + std::to_string(pages)), "");
    EXPECT_TRUE(exists(getPicture(sides - 1)));
    EXPECT_FALSE(exists(getPicture(sides + 1)));
  }
  static void chooseLayout(const Clicks& clicks) {
    installProduct({"windows"});
    choose([&](platform::Desk& desk, platform::DeskWindow& preferences) {
      const platform::Area inside = preferences.inside();
      preferences.clickAt(inside.x + 60, inside.y + 280);
      clicks(desk, preferences);
      preferences.click(IDOK);
    });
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

TEST_P(Layouts, TwoPagesLieSideBySide) {
  printSides(
      "drawsTwoPagesOnASide", 3,
      [](auto&, platform::DeskWindow& preferences) { preferences.click(IDC_PAGES_PER_SHEET); }, 2);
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

TEST_P(Layouts, ABookletIsFolded) {
  printSides(
      "drawsABooklet", 5, [](auto&, platform::DeskWindow& preferences) { preferences.click(IDC_BOOKLET); },
      5);
  int number = 0;
  for (const auto& squares : {std::pair(0, 1), {0, 3}, {0, 0}, {2, 0}, {4, 5}}) {
    const PrintedPage side = getPage(++number);
    EXPECT_EQ(countSquares(side), squares) << number;
    EXPECT_FALSE(isBlack(side, 0, 374)) << "no frames";
  }
}

TEST_P(Layouts, APosterIsMadeOfSheets) {
  printSides(
      "drawsAPoster", 1,
      [](platform::Desk& desk, platform::DeskWindow& preferences) {
        preferences.click(IDC_POSTER).click(IDC_CROP_MARKS).click(IDC_CHOOSE_SHEETS);
        constexpr int kFirst = IDC_SHEETS_2_BY_2, kLast = kFirst + 3;
        desk.window("Sheets of the poster").click(kFirst).click(kLast).click(IDOK);
      },
      2);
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

// The preferences do not offer so many, but programs and saved settings may have them.
TEST_F(DriverStory, SixAndTwelvePagesFillTheirSheet) {
  plugIn("--bytes no");
  int document = 0;
  for (const auto& [rows, columns] : {std::pair(2, 3), std::pair(3, 4)}) {
    const std::string pages = std::to_string(rows * columns);
    print("drawsManyPagesOnASide " + pages);
    const PrintedPage side = getPage(1, ++document);
    auto isBlack = [&](int x, int y) { return side.at(4798 - y, x) == 0; };
    const int width = 6260 / columns, height = 4799 / rows, margin = (width - height * 17 / 22) / 2;
    for (int row = 0; row < rows; ++row)
      for (int column = 0; column < columns; ++column) {
        const int left = width * column + margin, middle = height * row + height / 2;
        EXPECT_TRUE(isBlack(left + 2, middle)) << pages << ": the frame of " << row << ' ' << column;
        EXPECT_FALSE(isBlack(left - 20, middle)) << pages << ": beside " << row << ' ' << column;
      }
    const auto kept = platform::Computer::built("pictures/printed-" + pages + "-pages.png");
    create_directories(kept.parent_path());
    copy_file(getPicture(1, document), kept, std::filesystem::copy_options::overwrite_existing);
  }
}

INSTANTIATE_TEST_SUITE_P(, Layouts, testing::Values(WantedBy::kProgram, WantedBy::kUserInWindow),
                         [](const auto& instance) {
                           return instance.param == WantedBy::kProgram ? "WantedByAProgram"
                                                                       : "ChosenInTheWindow";
                         });

}  // namespace
}  // namespace kiv
