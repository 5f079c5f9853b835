#include "outside/qemf/PageOrder.h"

#include <gmock/gmock.h>

#include "driver/journal/Document.h"
#include "tests/kit/OfficePrinter.h"

namespace kiv {
namespace {

struct Case {
  const char* what;
  int pages;
  SHORT copies, collate, duplex;
  LONG pageOrder, instruction;
  std::vector<size_t> expected;
};

std::string writeJournal(const Case& wanted) {
  PageSetup setup = PageSetup::from(makeOfficePrinter(installOfficeFacts()).general).value();
  setup.devMode.general.dmCopies = wanted.copies;
  setup.devMode.general.dmCollate = wanted.collate;
  setup.devMode.general.dmDuplex = wanted.duplex;
  setup.devMode.preferences.dmPageOrder = wanted.pageOrder;
  setup.devMode.preferences.dmPrintInstructionSheet = wanted.instruction;
  std::string journal;
  journal::Document document(
      [&](const char* bytes, DWORD size) {
        journal.append(bytes, size);
        return ERROR_SUCCESS;
      },
      false);
  for (int page = 0; page < wanted.pages; ++page) {
    document.beginPage(setup);
    document.endPage(setup);
  }
  document.end(setup);
  return journal;
}

TEST(PageOrder, IsThatOfTheSheetsThatPeopleWant) {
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
    EXPECT_EQ(orderPages(journal::Reader(journal)), wanted.expected) << wanted.what;
  }
}

}  // namespace
}  // namespace kiv
