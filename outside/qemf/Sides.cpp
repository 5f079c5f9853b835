#include "outside/qemf/Sides.h"

#include <algorithm>
#include <functional>
#include <span>
#include <tuple>

namespace kiv {
namespace {

using journal::Reader;
using enum journal::Option;

constexpr int kMostCopies = 99;

struct Sheet {
  Side front, back;
};

int check(DWORD value, DWORD most) {
  if (value < 1 || value > most) throw Reader::Damaged("the journal has a layout that nobody can print");
  return static_cast<int>(value);
}

/// Behind those of a two-sided document the driver adds an empty one, and before that the page that tells how to turn
/// it.
size_t countOwnPages(const Reader& journal) {
  const size_t all = journal.pages().size(), added = journal.option(kHasInstruction) ? 2 : 1;
  return journal.option(kIsTwoSided) > DMDUP_SIMPLEX && all > added + 1 ? all - added : all;
}

/// As many as lie the other way are no reason to differ from the first one.
bool areMostLandscape(const Reader& journal) {
  const auto pages = std::span(journal.pages()).first(countOwnPages(journal));
  auto isLandscape = [&](const Reader::Page& page) {
    return journal.settings(page).general.dmOrientation == DMORIENT_LANDSCAPE;
  };
  const auto count = 2 * static_cast<size_t>(std::ranges::count_if(pages, isLandscape));
  return count > pages.size() || (count > 0 && count == pages.size() && isLandscape(pages.front()));
}

std::vector<Side> arrangeBooklet(size_t pages, size_t bundle) {
  std::vector<Side> sides;
  for (size_t begin = 0; begin < pages; begin += 4 * bundle) {
    const size_t sheets = std::min(bundle, (pages - begin + 3) / 4);
    auto page = [&](size_t number) {  // counts from 1 in each bundle
      const size_t found = begin + number - 1;
      return found < pages ? std::optional(found) : std::nullopt;
    };
    for (size_t sheet = 1; sheet <= sheets; ++sheet) {
      sides.push_back({{page(4 * sheets + 2 - 2 * sheet), page(2 * sheet - 1)}});
      sides.push_back({{page(2 * sheet), page(4 * sheets + 1 - 2 * sheet)}});
    }
  }
  return sides;
}

std::vector<Side> layOut(size_t pages, const Layout& layout, const GoesWith& goesWith) {
  if (layout.kind == Layout::kBooklet) return arrangeBooklet(pages, static_cast<size_t>(layout.bundle));
  std::vector<Side> sides;
  const int places = layout.rows * layout.columns;
  for (size_t page = 0; page < pages; ++page) {
    if (layout.kind == Layout::kOnePage) {
      sides.push_back({{page}, 0, true});
    } else if (layout.kind == Layout::kPoster) {
      for (int part = 0; part < places; ++part)
        if (!(layout.skipped >> part & 1)) sides.push_back({{page}, part});
    } else if (!sides.empty() && sides.back().pages.size() < static_cast<size_t>(places) &&
               goesWith(*sides.back().pages[0], page)) {
      sides.back().pages.push_back(page);
    } else {
      sides.push_back({{page}});
    }
  }
  return sides;
}

std::vector<Sheet> copy(const std::vector<Sheet>& sheets, int copies, bool isCollated) {
  std::vector<Sheet> all;
  if (isCollated)
    for (int i = 0; i < copies; ++i) all.insert(all.end(), sheets.begin(), sheets.end());
  else
    for (const Sheet& sheet : sheets) all.insert(all.end(), static_cast<size_t>(copies), sheet);
  return all;
}

}  // namespace

Layout::Layout(const Reader& journal) : hasFrames(journal.option(kHasFrames) == 1) {
  constexpr DWORD kMostPages = 16, kMostParts = 4, kMostSheets = 32;
  if (journal.hasOption(kPagesOnSide)) {
    kind = kSeveralPages;
    check(journal.option(kPagesOnSide), kMostPages);
    // Some grids are meant for the page's direction. The sheet lies the other way: it is full when the longer row of
    // upright pages goes across.
    std::tie(rows, columns) = std::minmax({check(journal.option(kPagesOnSide, 1), kMostPages),
                                           check(journal.option(kPagesOnSide, 2), kMostPages)});
    check(static_cast<DWORD>(rows * columns), kMostPages);
  } else if (journal.hasOption(kBookletSheets)) {
    kind = kBooklet;
    hasFrames = false;
    bundle = check(journal.option(kBookletSheets), kMostSheets);
    isLandscape = areMostLandscape(journal);
    columns = 2;
  } else if (journal.hasOption(kPosterParts)) {
    kind = kPoster;
    rows = check(journal.option(kPosterParts), kMostParts);
    columns = check(journal.option(kPosterParts, 1), kMostParts);
    hasCropMarks = journal.option(kPosterParts, 3);
    const DWORD all = (1u << (rows * columns)) - 1;
    skipped = journal.option(kSkippedParts, 1) & all;
    if (skipped == all) skipped = 0;
  }
}

std::vector<Side> arrangeSides(const Reader& journal, const Layout& layout, const GoesWith& goesWith) {
  const size_t all = journal.pages().size(), pages = countOwnPages(journal);
  const bool hasInstruction = journal.option(kHasInstruction), isTurned = pages < all;
  const Side instruction{{pages}, 0, true}, empty{{all - 1}, 0, true};

  std::vector<Side> sides = layOut(pages, layout, goesWith);
  const bool isTwoSided = isTurned && sides.size() > 1;
  auto isBlank = [](const Side& side) {
    return std::ranges::none_of(side.pages, [](const auto& page) { return page.has_value(); });
  };
  // A booklet's last sheet may need one of its sides alone.
  if (isTwoSided)
    std::ranges::replace_if(sides, isBlank, empty);
  else
    std::erase_if(sides, isBlank);
  std::vector<Sheet> sheets;
  for (size_t side = 0; side < sides.size(); side += isTwoSided ? 2 : 1)
    sheets.push_back({sides[side], isTwoSided && side + 1 < sides.size() ? sides[side + 1] : empty});
  // A poster's parts stay in their order, in which people put them together.
  if (journal.option(kIsLastFirst) && layout.kind == Layout::kPoster)
    std::ranges::stable_sort(sheets, std::greater(), [](const Sheet& sheet) { return sheet.front.pages[0]; });
  else if (journal.option(kIsLastFirst))
    std::ranges::reverse(sheets);
  const int copies = std::clamp(static_cast<int>(journal.option(kCopies)), 1, kMostCopies);
  constexpr size_t kMostSheets = 1 << 20;  // a small journal could ask for so many that memory ends
  if (sheets.size() * static_cast<size_t>(copies) > kMostSheets)
    throw Reader::Damaged("the journal has more pages than anybody prints");
  sheets = copy(sheets, copies, journal.option(kIsCollated));

  std::vector<Side> order;
  for (const Sheet& sheet : sheets) order.push_back(sheet.front);
  if (!isTwoSided) return order;
  if (hasInstruction) order.push_back(instruction);
  for (const Sheet& sheet : sheets) order.push_back(sheet.back);
  return order;
}

}  // namespace kiv
