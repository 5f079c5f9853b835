// People put the stack back into the printer as a picture tells them, and what comes out is a document.

#include "platform/computer/TestProgram.h"
#include "tests/driver/DriverStory.h"
#include "tests/driver/drawings.h"

namespace kiv {
namespace {

using platform::PrintedPage;

constexpr int kWidth = 4799, kLength = 6260;  // of what is printed on Letter

/// On both sides: each page has a bar at the edge where it is bound, and a square whose place in its row is the page's
/// number. Of a booklet's pages the fifth one lies the other way.
TEST_PROGRAM(drawsBoundPages) {
  const auto orientation = static_cast<SHORT>(std::stoi(words[1])),
             duplex = static_cast<SHORT>(std::stoi(words[2]));
  DriverDevMode settings = getOwnSettings();
  settings.general.dmOrientation = orientation;
  settings.general.dmDuplex = duplex;
  settings.preferences.dmPageOrder = std::stoi(words[3]);
  settings.preferences.dmJFOption = std::stoi(words[4]);
  settings.preferences.dmPrintInstructionSheet = LCDEVMODE::kWithInstructions;
  const bool isBooklet = settings.preferences.dmJFOption == LCDEVMODE::kBooklet;
  const int pages = std::stoi(words[5]) * (isBooklet ? 4 : 2);
  Drawing drawing(&settings.general);
  bool isDone = drawing.start();
  for (int number = 1; number <= pages; ++number) {
    const bool differs = isBooklet && number == 5;
    settings.general.dmOrientation = differs ? static_cast<SHORT>(3 - orientation) : orientation;
    if (isBooklet) isDone &= ResetDCW(drawing, &settings.general) != nullptr;
    isDone &= drawing.page([&] {
      const int width = GetDeviceCaps(drawing, HORZRES), height = GetDeviceCaps(drawing, VERTRES), bar = 250;
      const bool isFront = number % 2;
      drawing.fill(width * (10 * number - 4) / 100, height * 45 / 100, width * 8 / 100, height / 10);
      if (isBooklet) return;
      if (duplex == DMDUP_VERTICAL)
        drawing.fill(isFront ? 0 : width - bar, 0, bar, height);
      else
        drawing.fill(0, isFront ? 0 : height - bar, width, bar);
    });
  }
  return isDone && drawing.end() ? 0 : 1;
}

struct Stack {
  const char* name;
  int orientation, duplex, order, layout, sheets;

  friend void PrintTo(const Stack& stack, std::ostream* out) { *out << stack.name; }
};

class Stacks : public DriverStory, public testing::WithParamInterface<Stack> {
protected:
  /// What was printed on one side of a sheet, whose first edge is above.
  struct Side {
    char edge = '-';         // that has the bar: left, right, above, below
    std::vector<int> pages;  // their numbers, 0 for an empty place
  };

  static Side look(const PrintedPage& side, bool isLandscape, int places) {
    Side seen;
    constexpr struct {
      char name;
      int x, y;
    } kEdges[] = {{'l', 100, 2000}, {'r', kWidth - 100, 2000}, {'a', 1000, 100}, {'b', 1000, kLength - 100}};
    for (const auto& [name, x, y] : kEdges)
      if (side.at(x, y) == 0) seen.edge = name;
    // A landscape page's left edge comes out first.
    const bool liesAcross = places == 1 ? isLandscape : !isLandscape;
    const int width = (liesAcross ? kLength : kWidth) / (places == 2 && liesAcross ? 2 : 1),
              height = (liesAcross ? kWidth : kLength) / (places == 2 && !liesAcross ? 2 : 1);
    // A page that has less than a side keeps its proportions and its margins.
    const int page = places == 1 ? width : std::min(width, isLandscape ? height * 22 / 17 : height * 17 / 22);
    for (int place = 0; place < places; ++place) {
      int found = 0;
      for (int number = 1; number <= 8; ++number) {
        const int x = (liesAcross ? place * width : 0) + width / 2 + page * (number - 5) / 10,
                  y = (liesAcross ? 0 : place * height) + height / 2;
        if ((liesAcross ? side.at(kWidth - 1 - y, x) : side.at(x, y)) == 0) found = number;
      }
      seen.pages.push_back(found);
    }
    return seen;
  }

  /// What the page between the sides tells: whether the edge that came out first goes in first again. It shows the
  /// sheets in the tray, with a broken bar at that edge.
  static bool goesSameEdgeFirst(const PrintedPage& instruction) {
    auto hasBar = [&](int y) {
      int dots = 0;
      for (int x = 2200; x < 2600; ++x) dots += instruction.at(x, y) == 0;
      return dots > 100;
    };
    const bool isBelow = hasBar(4096), isAbove = hasBar(3728);
    EXPECT_NE(isBelow, isAbove);
    return isBelow;
  }
  /// Where an edge of a sheet's front is, seen from behind.
  static char turn(char edge, bool isSameEdge) {
    constexpr std::string_view kFronts = "lrab", kSameEdge = "rlab", kOtherEdge = "lrba";
    return (isSameEdge ? kSameEdge : kOtherEdge)[kFronts.find(edge)];
  }
};

/// Each page is a picture of 30 million dots: two sheets where their order is looked at, else one.
constexpr Stack kStacks[] = {
    {"UprightBoundAtTheSide", 1, DMDUP_VERTICAL, LCDEVMODE::kFirstPageFirst, 0, 2},
    {"UprightBoundAtTheHead", 1, DMDUP_HORIZONTAL, LCDEVMODE::kLastPageFirst, 0, 2},
    {"LandscapeBoundAtTheSide", 2, DMDUP_VERTICAL, LCDEVMODE::kLastPageFirst, 0, 1},
    {"LandscapeBoundAtTheHead", 2, DMDUP_HORIZONTAL, LCDEVMODE::kFirstPageFirst, 0, 1},
    {"Booklet", 1, DMDUP_VERTICAL, LCDEVMODE::kFirstPageFirst, LCDEVMODE::kBooklet, 2},
    {"LandscapeBooklet", 2, DMDUP_VERTICAL, LCDEVMODE::kLastPageFirst, LCDEVMODE::kBooklet, 2},
};
INSTANTIATE_TEST_SUITE_P(, Stacks, testing::ValuesIn(kStacks), [](auto& info) { return info.param.name; });

TEST_P(Stacks, BecomeDocumentsWhenTheyAreTurnedAsThePictureSays) {
  plugIn("--bytes no");
  const auto& [name, orientation, duplex, order, layout, sheets] = GetParam();
  std::string program = "drawsBoundPages";
  for (int number : {orientation, duplex, order, layout, sheets}) program += ' ' + std::to_string(number);
  print(program);
  const int instruction = sheets + 1;
  const bool isSameEdge = goesSameEdgeFirst(getPage(instruction));
  const int places = layout ? 2 : 1;
  for (int sheet = 1; sheet <= sheets; ++sheet) {
    // The stack is turned as a whole: the first sheet that came out is in front again.
    const Side front = look(getPage(sheet), orientation == 2, places),
               back = look(getPage(instruction + sheet), orientation == 2, places);
    if (layout) {
      EXPECT_FALSE(isSameEdge) << "one side would stand on its head";
      for (int place : {0, 1}) {
        const int page = front.pages[place];
        EXPECT_EQ(back.pages[1 - place], page % 2 ? page + 1 : page - 1);
      }
    } else {
      EXPECT_EQ(front.pages[0] % 2, 1);
      EXPECT_EQ(back.pages[0], front.pages[0] + 1);
      ASSERT_NE(front.edge, '-');
      EXPECT_EQ(back.edge, turn(front.edge, isSameEdge));
    }
  }
}

}  // namespace
}  // namespace kiv
