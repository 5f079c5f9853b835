#include "outside/qemf/PageOrder.h"

#include <algorithm>

namespace kiv {
namespace {

constexpr DWORD kCopies = 5, kIsTwoSided = 9, kIsCollated = 10, kIsLastFirst = 15, kHasInstruction = 16;
constexpr int kMostCopies = 99;

struct Sheet {
  size_t front, back;
};

std::vector<Sheet> copy(const std::vector<Sheet>& sheets, int copies, bool isCollated) {
  std::vector<Sheet> all;
  if (isCollated)
    for (int i = 0; i < copies; ++i) all.insert(all.end(), sheets.begin(), sheets.end());
  else
    for (const Sheet& sheet : sheets) all.insert(all.end(), static_cast<size_t>(copies), sheet);
  return all;
}

}  // namespace

std::vector<size_t> orderPages(const journal::Reader& journal) {
  const size_t all = journal.pages().size();
  const bool hasInstruction = journal.option(kHasInstruction);
  const size_t added = hasInstruction ? 2 : 1;
  const bool isTwoSided = journal.option(kIsTwoSided) > DMDUP_SIMPLEX && all > added + 1;
  const size_t pages = isTwoSided ? all - added : all, empty = all - 1;

  std::vector<Sheet> sheets;
  for (size_t page = 0; page < pages; page += isTwoSided ? 2 : 1)
    sheets.push_back({page, page + 1 < pages ? page + 1 : empty});
  if (journal.option(kIsLastFirst)) std::ranges::reverse(sheets);
  const int copies = std::clamp(static_cast<int>(journal.option(kCopies)), 1, kMostCopies);
  sheets = copy(sheets, copies, journal.option(kIsCollated));

  std::vector<size_t> order;
  for (const Sheet& sheet : sheets) order.push_back(sheet.front);
  if (!isTwoSided) return order;
  if (hasInstruction) order.push_back(pages);
  for (const Sheet& sheet : sheets) order.push_back(sheet.back);
  return order;
}

}  // namespace kiv
