#include "driver/journal/Document.h"

#include <gmock/gmock.h>

#include "driver/journal/Reader.h"
#include "platform/computer/Bytes.h"
#include "tests/kit/OfficePrinter.h"
#include "tests/kit/PhotoSurface.h"

namespace kiv::journal {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

constexpr DWORD kPaint = 0xF0, kCopyBits = 0xCC;

class Journal : public testing::Test {
protected:
  static PageSetup makeSetup() {
    return PageSetup::from(makeOfficePrinter(installOfficeFacts()).general).value();
  }

  /// A page with a black rectangle.
  void drawPage(int y) {
    document_.beginPage(setup_);
    paint({100, y, 400, y + 50});
    document_.endPage(setup_);
  }
  void paint(const RECT& rect) {
    constexpr DWORD kOpaque = 2;
    Drawing& page = document_.drawing();
    page.setBackgroundMode(kOpaque);
    page.selectBrush({Brush::kSolid, RGB(0, 0, 0)});
    page.fill(rect, kPaint);
  }
  void stroke(POINT from, POINT to) {
    Drawing& page = document_.drawing();
    page.selectPen(1, RGB(255, 0, 0));
    page.clipTo({0, 0, 60, 1000});
    page.beginPath();
    page.moveTo(from);
    page.lineTo({&to, 1});
    page.endPath();
    page.drawPath(kStrokePath);
  }

  /// Where the pages begin, with their settings when they bring some.
  std::vector<std::pair<size_t, size_t>> pages() const {
    std::vector<std::pair<size_t, size_t>> pages;
    const Reader reader(journal_);
    for (const Reader::Page& page : reader.pages()) pages.push_back({page.settings, page.begin});
    return pages;
  }

  std::string journal_;
  PageSetup setup_ = makeSetup();
  Document document_{[this](const char* bytes, DWORD size) {
                       journal_.append(bytes, size);
                       return ERROR_SUCCESS;
                     },
                     false};
};

// Stored documents outlive the driver that wrote them: this is what all print processors know.
TEST_F(Journal, HasTheLayoutThatItAlwaysHad) {
  document_.beginPage(setup_);
  paint({100, 200, 400, 250});
  paint({100, 300, 400, 350});
  document_.endPage(setup_);
  document_.beginPage(setup_);
  document_.drawing().setBackgroundMode(2);
  stroke({10, 20}, {110, 20});
  stroke({10, 40}, {110, 40});
  document_.drawing().removeClip();
  const PhotoSurface photo(std::string(15, '\xFF') + platform::bytesOf("FF 00 00 FF 00 00 FF 00 00"), 2);
  document_.drawing().draw({photo, nullptr, photo.area()}, {500, 600, 508, 602}, kCopyBits, true);
  document_.endPage(setup_);
  EXPECT_EQ(document_.end(setup_), 0u);

  EXPECT_EQ(journal_.size(), 3252u);
  EXPECT_THAT(pages(), ElementsAre(Pair(216, 1924), Pair(216, 2372)));
  EXPECT_THAT(journal_, HasSubstr(platform::bytesOf("80 05 C3 00 00 FF 80 05 C3 00 00 FF 73 00 00 00")));
  EXPECT_THAT(journal_,
              testing::EndsWith(platform::bytesOf(
                  "0E 00 00 00 30 00 00 00 02 00 10 00 D8 00 00 00 20 00 00 00 00 00 00 00 02 00 00 00 "
                  "44 09 00 00 2B 00 00 00 02 00 00 00 01 00 00 00 30 00 00 00")));
}

TEST_F(Journal, TurnsThePaperOfTwoSidedDocuments) {
  setup_.devMode.general.dmDuplex = DMDUP_VERTICAL;
  for (int y : {100, 200, 300}) drawPage(y);
  document_.end(setup_);
  EXPECT_EQ(journal_.size(), 3796u);
  EXPECT_THAT(pages(), ElementsAre(Pair(216, 1924), Pair(216, 2316), Pair(216, 2708), Pair(216, 3100),
                                   Pair(216, 3400)));
}

TEST_F(Journal, GoesOnWithOtherSettings) {
  drawPage(200);
  PageSetup landscape = setup_;
  landscape.devMode.general.dmOrientation = DMORIENT_LANDSCAPE;
  landscape.devMode.general.dmDuplex = DMDUP_VERTICAL;
  landscape.devMode.availableMemory = 1;
  document_.change(setup_, landscape);
  EXPECT_EQ(landscape.devMode.general.dmDuplex, DMDUP_SIMPLEX) << "half a document would be turned";
  document_.beginPage(landscape);
  paint({100, 200, 400, 250});
  document_.end(landscape);
  EXPECT_EQ(journal_.size(), 4464u);
  EXPECT_THAT(pages(), ElementsAre(Pair(216, 1924), Pair(2316, 4024)));
}

TEST_F(Journal, MayHaveNoPage) {
  EXPECT_EQ(document_.end(setup_), 0u);
  EXPECT_TRUE(Reader(journal_).pages().empty());
}

TEST_F(Journal, WritesObjectsOnceAndForgetsTheOldest) {
  document_.beginPage(setup_);
  Drawing& page = document_.drawing();
  for (COLORREF colour = 0; colour < 65; ++colour) page.selectBrush({Brush::kSolid, colour});
  for (COLORREF colour : {64, 1, 0}) page.selectBrush({Brush::kSolid, colour});
  document_.end(setup_);
  std::vector<DWORD> deleted;
  size_t made = 0;
  const Reader reader(journal_);
  const Reader::Drawing drawing = reader.drawing(reader.pages()[0]);
  for (const auto& [type, fields] : drawing.records) {
    made += type == kCreateBrush;
    if (type == kDeleteObject) deleted.push_back(static_cast<DWORD>(fields[0]));
  }
  EXPECT_EQ(made, 66u);
  EXPECT_THAT(deleted, ElementsAre(1, 3)) << "the second was used again";
}

// Anybody may queue something that claims to be one.
TEST_F(Journal, IsRefusedWhenItIsDamaged) {
  setup_.devMode.general.dmCopies = 3;
  for (int y : {100, 200}) drawPage(y);
  document_.end(setup_);
  const Reader whole(journal_);
  EXPECT_EQ(whole.option(kCopies), 3u);
  EXPECT_EQ(whole.settings(whole.pages()[1]).jobFlags, kGraphics) << "what is on this page alone";
  EXPECT_THROW(Reader(journal_.substr(0, 2000)), Reader::Damaged);
  const size_t table = journal_.size() - 48;
  const std::pair<size_t, DWORD> kDamages[] = {{0, 0},
                                               {8, 0},
                                               {8, 0xFFFFFFFF},
                                               {table + 8, 0x100003},
                                               {table + 12, 0xFFFFFFF0},
                                               {table + 28, 100},
                                               {journal_.size() - 4, 0xFFFFFFFF}};
  for (const auto& [at, number] : kDamages) {
    std::string damaged = journal_;
    std::memcpy(&damaged[at], &number, sizeof number);
    EXPECT_THROW(Reader{damaged}, Reader::Damaged) << at;
  }
  // A record that never ends is only found when its page is played.
  std::string endless = journal_;
  std::memset(&endless[whole.pages()[0].begin + 140 + 4], 0, 4);
  const Reader reader(endless);
  EXPECT_THROW(reader.drawing(reader.pages()[0]), Reader::Damaged);
}

TEST_F(Journal, EndsWithTheFirstFailure) {
  int writes = 0;
  Document document([&](const char*, DWORD) { return ++writes == 2 ? ERROR_DISK_FULL : ERROR_SUCCESS; },
                    false);
  EXPECT_EQ(document.beginPage(setup_), 0u);
  for (int i = 0; i < 5000; ++i) document.drawing().fill({0, 0, i, i}, kPaint);
  EXPECT_EQ(document.endPage(setup_), ERROR_DISK_FULL);
  EXPECT_EQ(document.end(setup_), ERROR_DISK_FULL);
  EXPECT_EQ(writes, 2) << "a part of it has a hole";
}

}  // namespace
}  // namespace kiv::journal
