#include "outside/qemf/Sides.h"

#include <gmock/gmock.h>

#include <set>

#include "driver/journal/Document.h"
#include "outside/qemf/SidePlayer.h"
#include "tests/kit/OfficePrinter.h"

namespace kiv {
namespace {

struct Case {
  const char* what;
  int pages;
  SHORT copies, collate, duplex;
  LONG pageOrder, instruction;
  std::vector<size_t> expected;
  std::function<void(LCDEVMODE&)> choose = nullptr;
  std::set<int> landscape = {};  // pages, from 0 on
};

std::function<void(LCDEVMODE&)> severalPages(LONG count) {
  return [=](LCDEVMODE& chosen) { chosen.dmJFOption = LCDEVMODE::kSeveralPages, chosen.dmNupPages = count; };
}

std::string writeJournal(const Case& wanted) {
  PageSetup setup = PageSetup::from(makeOfficePrinter(installOfficeFacts()).general).value();
  setup.devMode.general.dmCopies = wanted.copies;
  setup.devMode.general.dmCollate = wanted.collate;
  setup.devMode.general.dmDuplex = wanted.duplex;
  setup.devMode.preferences.dmPageOrder = wanted.pageOrder;
  setup.devMode.preferences.dmPrintInstructionSheet = wanted.instruction;
  if (wanted.choose) wanted.choose(setup.devMode.preferences);
  std::string journal;
  journal::Document document(
      [&](const char* bytes, DWORD size) {
        journal.append(bytes, size);
        return ERROR_SUCCESS;
      },
      false);
  for (int page = 0; page < wanted.pages; ++page) {
    PageSetup next = setup;
    next.devMode.general.dmOrientation =
        wanted.landscape.contains(page) ? DMORIENT_LANDSCAPE : DMORIENT_PORTRAIT;
    document.change(setup, next);
    setup = next;
    document.beginPage(setup);
    document.endPage(setup);
  }
  document.end(setup);
  return journal;
}

std::vector<Side> arrange(const std::string& journal, const GoesWith& goesWith = nullptr) {
  const journal::Reader reader(journal);
  return arrangeSides(reader, Layout(reader), goesWith);
}

TEST(Sides, HaveTheOrderThatPeopleWant) {
  const Case kCases[] = {
      {"as they are", 3, 1, 1, 1, 2, 1, {0, 1, 2}},
      {"last first", 3, 1, 1, 1, 1, 1, {2, 1, 0}},
      {"no copy is one", 2, 0, 1, 1, 2, 1, {0, 1}},
      {"two documents", 2, 2, 1, 1, 2, 1, {0, 1, 0, 1}},
      {"each page twice", 2, 2, 0, 1, 1, 1, {1, 1, 0, 0}},
      {"turned, with an empty back", 3, 1, 1, 2, 1, 2, {2, 0, 3, 4, 1}},
      {"without a word about it", 3, 1, 1, 2, 2, 1, {0, 2, 1, 3}},
      {"each sheet has its back", 4, 1, 1, 3, 2, 2, {0, 2, 4, 1, 3}},
      {"all copies are turned at once", 2, 2, 1, 2, 2, 2, {0, 0, 2, 1, 1}},
      {"one page has no back", 1, 1, 1, 2, 1, 2, {0}},
  };
  for (const Case& wanted : kCases) {
    const std::string journal = writeJournal(wanted);
    std::vector<size_t> order;
    for (const Side& side : arrange(journal)) order.push_back(side.pages.at(0).value());
    EXPECT_EQ(order, wanted.expected) << wanted.what;
  }
}

/// "12 3-": a side with the pages 1 and 2, and one with page 3 and an empty place. A poster's parts are "1a 1b".
std::string describe(const std::vector<Side>& sides) {
  std::string text;
  for (const Side& side : sides) {
    text += text.empty() ? "" : " ";
    for (const std::optional<size_t>& page : side.pages) text += page ? static_cast<char>('1' + *page) : '-';
    if (side.part > 0) text += static_cast<char>('a' + side.part);
  }
  return text;
}

TEST(Sides, HaveAsManyPagesAsWereChosen) {
  auto booklet = [](LONG sheets) {
    return [=](LCDEVMODE& chosen) {
      chosen.dmJFOption = LCDEVMODE::kBooklet, chosen.dmBookletSheetsPerBundle = sheets;
    };
  };
  auto poster = [](std::vector<LONG> parts) {
    return [=](LCDEVMODE& chosen) {
      chosen.dmJFOption = LCDEVMODE::kPoster;
      std::ranges::copy(parts, chosen.dmPosterPagesToSave);
    };
  };
  const std::pair<Case, const char*> kCases[] = {
      {{"two on a side", 3, 1, 1, 1, 2, 1, {}, severalPages(2)}, "12 3"},
      {{"the last ones first", 5, 1, 1, 1, 1, 1, {}, severalPages(4)}, "5 1234"},
      {{"on both sides, with an empty back", 5, 1, 1, 2, 2, 2, {}, severalPages(2)}, "12 5 6 34 7"},
      {{"all on one side", 2, 1, 1, 2, 2, 2, {}, severalPages(4)}, "12"},
      {{"folded", 5, 1, 1, 3, 2, 2, {}, booklet(8)}, "-1 -3 6 2- 45"},
      {{"folded sheet by sheet", 8, 1, 1, 3, 2, 1, {}, booklet(1)}, "41 85 23 67"},
      {{"folded, with a sheet too many", 5, 1, 1, 3, 2, 2, {}, booklet(1)}, "41 -5 6 23 7"},
      {{"folded without need", 1, 1, 1, 3, 2, 2, {}, booklet(8)}, "-1"},
      {{"in four parts", 1, 1, 1, 1, 2, 1, {}, poster({1, 1, 1, 1})}, "1 1b 1c 1d"},
      {{"in two of them", 1, 1, 1, 1, 2, 1, {}, poster({1, 0, 0, 1})}, "1 1d"},
      {{"the last one first", 2, 1, 1, 1, 1, 1, {}, poster({1, 0, 0, 1})}, "2 2d 1 1d"},
      {{"none would be nothing", 1, 1, 1, 1, 2, 1, {}, poster({0, 0, 0, 0})}, "1 1b 1c 1d"},
  };
  for (const auto& [wanted, expected] : kCases)
    EXPECT_EQ(describe(arrange(writeJournal(wanted), [](size_t, size_t) { return true; })), expected)
        << wanted.what;
  auto isAlone = [](size_t, size_t page) { return page != 1; };
  EXPECT_EQ(describe(arrange(writeJournal(kCases[0].first), isAlone)), "1 23") << "other paper";
}

TEST(Sides, AreFullOfPages) {
  constexpr struct {
    LONG pages;
    int rows, columns;  // of upright ones, on a sheet that lies across
  } kGrids[] = {{2, 1, 2}, {3, 1, 3}, {4, 2, 2}, {6, 2, 3}, {8, 2, 4}, {9, 3, 3}, {12, 3, 4}, {16, 4, 4}};
  for (const auto& [pages, rows, columns] : kGrids)
    for (bool isLandscape : {false, true}) {
      const Case wanted{
          "", 1, 1, 1, 1, 2, 1, {}, severalPages(pages), isLandscape ? std::set{0} : std::set<int>{}};
      const std::string journal = writeJournal(wanted);
      const Layout layout{journal::Reader(journal)};
      const auto upright = layout.gridOf(false), lying = layout.gridOf(true);
      EXPECT_EQ(std::pair(upright.rows, upright.columns), std::pair(rows, columns)) << pages;
      EXPECT_EQ(std::pair(lying.rows, lying.columns), std::pair(columns, rows)) << pages;
    }
}

TEST(Sides, OfABookletLieAsMostOfItsPages) {
  const struct {
    const char* what;
    int pages;
    std::set<int> landscape;
    bool isLandscape;
  } kCases[] = {{"one landscape page among upright ones", 4, {0}, false},
                {"most are landscape, but not the two that the driver adds", 3, {1, 2}, true},
                {"half of them", 2, {1}, false},
                {"half of them, the first one, too", 2, {0}, true}};
  for (const auto& [what, pages, landscape, isLandscape] : kCases) {
    const auto booklet = [](LCDEVMODE& chosen) { chosen.dmJFOption = LCDEVMODE::kBooklet; };
    const std::string journal = writeJournal({what, pages, 1, 1, 3, 2, 2, {}, booklet, landscape});
    EXPECT_EQ(Layout(journal::Reader(journal)).isLandscape, isLandscape) << what;
  }
}

// Anybody can write one.
TEST(Sides, AreRefusedWhenNobodyCanPrintThem) {
  for (LONG count : {0, 17, 1000000}) {
    const Case wanted{"", 1, 1, 1, 1, 2, 1, {}, severalPages(count)};
    EXPECT_THROW(arrange(writeJournal(wanted)), journal::Reader::Damaged) << count;
  }
}

// Pages of photos take long to read, and only one is in memory.
TEST(SidePlayer, ReadsOnlyPagesThatTheBandShows) {
  const std::string journal = writeJournal({"four pages", 4, 1, 1, 1, 2, 1, {}, severalPages(4)});
  std::vector<uint64_t> read;
  const journal::Reader reader(journal.size(), [&](uint64_t offset, size_t size) {
    read.push_back(offset + size);
    return journal.substr(offset, size);
  });
  const HDC context = CreateCompatibleDC(nullptr);
  SidePlayer player(context, reader);
  read.clear();
  player.play({.pages = {0, 1, 2, 3}}, {0, 0, GetDeviceCaps(context, HORZRES), 10});
  std::vector<size_t> pages;
  for (size_t page = 0; page < 4; ++page)
    if (std::ranges::count(read, reader.pages()[page].end)) pages.push_back(page);
  EXPECT_THAT(pages, testing::ElementsAre(0, 1));
  DeleteDC(context);
}

}  // namespace
}  // namespace kiv
