// Which pictures show how much ink there is.

#include <gmock/gmock.h>

#include <array>
#include <fstream>

#include "framework/settings/RegistryKey.h"
#include "tests/kit/PlayedPictures.h"
#include "tests/kit/keepPicture.h"
#include "ui/util/controls/InkDisplay.h"
#include "ui/util/controls/PlayedWindow.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::Desk;
using platform::DeskWindow;
using testing::ElementsAre;

constexpr auto kPictures = CGUIInkTank::kPictures;
// Nine bits reach up to 511, enough for the highest picture number, 283.
constexpr int kBits = 9;
constexpr CSize kTank(42, 78);  // as the status centre's pictures have it

/// Each picture is its own number: black for a bit that is set, blue for one that is not.
std::map<WORD, PlayedPictures::Rows> numberedPictures() {
  std::map<WORD, PlayedPictures::Rows> pictures;
  for (auto [first, last] : {std::pair(133, 142), {150, 159}, {165, 174}, {190, 203}, {220, 233}, {270, 283}})
    for (int id = first; id <= last; ++id) {
      // The lowest bit comes first, on the left: 190 becomes bkkkkkbkb. shown() reads the pixels
      // back in the same order.
      std::string bits;
      for (int bit = 0; bit < kBits; ++bit) bits += id >> bit & 1 ? 'k' : 'b';
      pictures[static_cast<WORD>(id)] = {bits};
    }
  return pictures;
}

// A window that four tanks fill side by side. By default each is nine pixels by one, the size of a
// numbered picture. Their style is 0, so draw() has to bring them to the window.
class Tanks : public PlayedWindow {
public:
  explicit Tanks(CSize tank = {kBits, 1}) : PlayedWindow("Tanks", {4 * tank.cx, tank.cy}) {
    for (int i = 0; i < 4; ++i)
      add(tanks[static_cast<size_t>(i)], "Static", i + 1, CRect(CPoint(i * tank.cx, 0), tank), 0);
  }

  void show(const INKINFO& record) {
    auto& [first, second, third, fourth] = tanks;
    ink.SetInkInfo(&record, nullptr);
    ink.InitializeInkTanks(&first, kPictures, &second, kPictures, &third, kPictures, &fourth, kPictures);
  }

  std::array<CGUIInkTank, 4> tanks;
  CGUIInkDisplay ink;

private:
  void draw(CDC* dc) override { ink.DrawTanks(dc); }
};

class Ink : public testing::Test {
protected:
  Ink() {
    record_.InkStyle = 2;
    // The pointer walks from InkPercent1 to InkPercent7, which needs these seven to lie one after
    // another as LONG in INKINFO. The tests below count on the values: 70 for the first tank, 15
    // as the lower of the last two.
    LONG* percent = &record_.InkPercent1;
    for (LONG level : {70, 40, 30, 35, 90, 20, 15}) *percent++ = level;
  }

  /// Another product than at first.
  void set(const std::string& option, DWORD value) {
    library_ = {};  // one that is loaded stays as it is
    library_ = options_.set(option, value).load();
  }

  /// The numbers of the pictures in the window; 0 where there is none.
  template <class Window>
  static std::vector<int> shown(Opened<Window>& opened, int count = 4) {
    const Pixels pixels = opened.pixels();
    std::vector<int> result(static_cast<size_t>(count));
    // Pixel x belongs to tank x / 9 and to bit x % 9; pixel 10 is bit 1 of the second tank. Pixels
    // that are not black add nothing, hence 0 where no picture is.
    for (int x = 0; x < count * kBits; ++x)
      if (pixels.at(x, 0) == RGB(0, 0, 0)) result[static_cast<size_t>(x / kBits)] |= 1 << x % kBits;
    return result;
  }
  // Opens a new window each time, so nothing of an earlier call can be seen. The result still has
  // four numbers; the last two belong to tanks that are not handed over and stay 0.
  std::vector<int> showTwo(DWORD id1, DWORD id2) {
    record_.iLogCartID1 = id1;
    record_.iLogCartID2 = id2;
    Opened<Tanks> opened(desk_);
    opened.call([&](Tanks& window) {
      window.ink.SetInkInfo(&record_, nullptr);
      window.ink.InitializeInkTanks(&window.tanks[0], kPictures, &window.tanks[1], kPictures);
    });
    return shown(opened);
  }

  PlayedOptions options_;
  OutsideLibrary library_ = options_.load();
  PlayedPictures pictures_{numberedPictures()};
  INKINFO record_{};
  Desk desk_;
};

TEST_F(Ink, FillsTheTanksThatThePrinterHas) {
  Opened<Tanks> opened(desk_);
  auto show = [&](DWORD style) {
    record_.InkStyle = style;
    record_.iLogCartID1 = 0x51;
    record_.iLogCartID2 = 0x72;
    opened.call([&](Tanks& window) { window.show(record_); });
    return shown(opened);
  };
  // The level is a part of the steps in a series, rounded up: 70 percent of the 12 steps from 191
  // is 8.4, so 9, and 191 + 9 is 200. 40 percent of the 8 steps from 134 is 3.2, so 4, which gives
  // 138.
  EXPECT_THAT(show(1), ElementsAre(200, 138, 154, 169));
  // The window stays open over the three styles, so tanks that the next style lacks must vanish
  // from it.
  EXPECT_THAT(show(2), ElementsAre(225, 273, 0, 0));
  EXPECT_THAT(show(3), ElementsAre(225, 0, 0, 0));
}

TEST_F(Ink, ShowsCartridgesAsTheyLieInThePrinter) {
  EXPECT_THAT(showTwo(0x51, 0x72), ElementsAre(225, 273, 0, 0));
  set("IDO_PRINTHEADFORMAT", 1);
  // With this option the second cartridge is shown first, so the same two numbers change places.
  EXPECT_THAT(showTwo(0x51, 0x72), ElementsAre(273, 225, 0, 0));
  EXPECT_THAT(showTwo(0x51, 0x20), ElementsAre(0, 225, 0, 0)) << "none is there";
  EXPECT_THAT(showTwo(0x51, 0x10), ElementsAre(190, 225, 0, 0)) << "one that does not fit is";
  set("IDO_PRINTSTYLE", 1);
  EXPECT_THAT(showTwo(0x51, 0x20), ElementsAre(190, 225, 0, 0));
}

TEST_F(Ink, FollowsThePrinterAtOnce) {
  record_.iLogCartID1 = 0x30;
  Opened<Tanks> opened(desk_);
  opened.call([&](Tanks& window) {
    window.ink.SetInkInfo(nullptr, nullptr);
    window.ink.InitializeInkTanks(&window.tanks[0], kPictures);
  });
  EXPECT_THAT(shown(opened), ElementsAre(190, 0, 0, 0)) << "nothing is known yet";
  // The levels sit at the edges of the steps: 8 percent of 12 is 0.96 and still step 1, 9 percent
  // is 1.08 and already step 2. Outside 0 to 100, as with 101 and -1, comes 190, the picture
  // before the series.
  struct {
    LONG percent;
    int picture;
  } const kLevels[] = {{0, 191},  {1, 192},  {8, 192},   {9, 193},   {91, 202},
                       {92, 203}, {99, 203}, {100, 203}, {101, 190}, {-1, 190}};
  for (auto [percent, picture] : kLevels) {
    record_.InkPercent1 = percent;
    opened.call([&](Tanks& window) { window.ink.UpdateInkLevels(&record_); });
    EXPECT_EQ(shown(opened)[0], picture) << percent;
  }
  record_.iLogCartID1 = 0x50;
  record_.InkPercent4 = 120;  // wins over the lower ones before it
  opened.call([&](Tanks& window) { window.ink.UpdateInkLevels(&record_); });
  EXPECT_EQ(shown(opened)[0], 220);
}

TEST_F(Ink, WritesItsPicturesIntoTheLog) {
  RegistryKey("SOFTWARE\\QUENLOR", true).setValue("GUILOG", DWORD{1});
  set("IDO_PRINTHEADFORMAT", 1);
  showTwo(0x51, 0x72);
  std::ifstream file(Computer::own().file("C:\\vrkagui.log"));
  const std::string log{std::istreambuf_iterator<char>(file), {}};
  EXPECT_LT(log.find("m_iCurrentBmpID: 273"), log.find("m_iCurrentBmpID: 225"));
  // find() gives npos, the largest value, for a text that is absent, so the comparison above would
  // hold without 225 in the log. This line rules that out.
  EXPECT_NE(log.find("m_iCurrentBmpID: 225"), std::string::npos);
}

TEST_F(Ink, TheOlderDisplayKeepsTheOrderOfTheRecord) {
  struct Older : PlayedWindow {
    Older() : PlayedWindow("Older", {2 * kBits, 1}) {
      for (int i = 0; i < 2; ++i)
        add(tanks[static_cast<size_t>(i)], "Button", i + 1, CRect(CPoint(i * kBits, 0), CSize(kBits, 1)));
    }
    std::array<InkTank, 2> tanks;
    InkDisplay ink;
  };
  record_.iLogCartID1 = 0x50;
  record_.iLogCartID2 = 0x70;
  Opened<Older> opened(desk_);
  auto show = [&] {
    opened.call([&](Older& window) {
      window.ink.SetInkInfo(&record_);
      window.ink.InitializeInkTanks(&window.tanks[0], kPictures, &window.tanks[1], kPictures);
    });
    return shown(opened, 2);
  };
  EXPECT_THAT(show(), ElementsAre(225, 273));
  // Only the physical code changes. The logical one still makes the second tank a photo tank, but
  // the cartridge counts as missing, the percentage becomes -1 and the tank shows 270, one before
  // its series.
  record_.iPhysCartID2 = 0x20;
  EXPECT_THAT(show(), ElementsAre(225, 270));
}

// At their real size, as people see them.
TEST(StatusCentre, HasAPictureForEachLevel) {
  const auto options = PlayedOptions().load();
  Computer::own().install("tsab.dll", "vrkatsab.dll");
  const OutsideLibrary library("vrkatsab.dll");
  // LoadBitmap() looks in the module set here. GetModuleHandleA() finds only what is already
  // loaded, so the library has to come first.
  AfxSetResourceHandle(GetModuleHandleA("vrkatsab.dll"));
  for (const auto& [id, rows] : numberedPictures()) {
    CBitmap bitmap;
    BITMAP description{};
    ASSERT_TRUE(bitmap.LoadBitmap(id)) << id;
    bitmap.GetBitmap(&description);
    EXPECT_EQ(CSize(description.bmWidth, description.bmHeight), kTank) << id;
  }

  struct Shelf : Tanks {
    Shelf() : Tanks(kTank) {}
  };
  Desk desk;
  Opened<Shelf> shelf(desk);
  INKINFO record{};
  record.InkStyle = 1;
  record.InkPercent1 = 70;
  record.InkPercent2 = 100;
  record.InkPercent3 = 5;
  record.InkPercent4 = 200;
  shelf.call([&](Shelf& shown) { shown.show(record); });
  const Pixels pixels = shelf.pixels();
  EXPECT_EQ(pixels.at(0, 0), RGB(255, 255, 255)) << "around a tank its window shows";
  EXPECT_EQ(pixels.at(kTank.cx + 25, 20), RGB(0, 0x99, 0xFF)) << "cyan is full";
  EXPECT_NE(pixels.at(2 * kTank.cx + 25, 20), RGB(0xCC, 0, 0x99)) << "magenta is not";
  keepPicture(desk.window("Tanks"), "ink-tanks");
  shelf.call([&](Shelf& shown) {
    record.InkStyle = 2;
    record.iLogCartID1 = 0x50;
    record.iLogCartID2 = 0x30;
    record.InkPercent4 = 60;
    shown.show(record);
    // Has to follow show(), which would otherwise set the first tank by the record again.
    shown.ink.UpdateInkTank(CGUIInkTank::kPhoto, 40, 0);
  });
  keepPicture(desk.window("Tanks"), "ink-cartridges");
}

TEST(Cartridges, AreToldByTheirCodes) {
  const auto options = PlayedOptions().load();
  using Tank = CGUIInkTank;
  CGUIInkDisplay ink;
  // The same code is put into both places, so one record tells where it is wrong: codes for black
  // and photo in the first, for colour in the second. 0x182 ends like 0x82 but is unknown, so a
  // code must not be cut to its last byte.
  struct {
    int id;
    Tank::InkColor colour;
    int isWrongFirst, isWrongSecond;
  } const kIds[] = {{0x10, Tank::kUnknown, 0, 0},         {0x20, Tank::kMissing, 0, 0},
                    {0x32, Tank::kBlack, 1, 0},           {0x3F, Tank::kGenericBlack, 1, 0},
                    {0x50, Tank::kColour, 0, 1},          {0x5F, Tank::kGenericColour, 0, 1},
                    {0x71, Tank::kPhoto, 1, 0},           {0x7F, Tank::kGenericPhoto, 1, 0},
                    {0x82, Tank::kAlternateColour, 0, 1}, {0x8F, Tank::kGenericAlternateColour, 0, 1},
                    {0x33, Tank::kUnknown, 0, 0},         {0x60, Tank::kUnknown, 0, 0},
                    {0x182, Tank::kUnknown, 0, 0}};
  for (auto [id, colour, isWrongFirst, isWrongSecond] : kIds) {
    INKINFO record{};
    record.iSavedCartID1 = record.iSavedCartID2 = static_cast<DWORD>(id);
    ink.SetInkInfo(&record, nullptr);
    EXPECT_EQ(ink.WhatIsIt(CGUIInkDisplay::kSaved, CGUIInkDisplay::kCartridge1), colour) << std::hex << id;
    EXPECT_EQ(ink.IsItWrongPosition(CGUIInkDisplay::kSaved, CGUIInkDisplay::kCartridge1), isWrongFirst) << id;
    EXPECT_EQ(ink.IsItWrongPosition(CGUIInkDisplay::kSaved, CGUIInkDisplay::kCartridge2), isWrongSecond)
        << id;
    EXPECT_EQ(ink.IsItValid(id), colour != Tank::kUnknown && colour != Tank::kMissing) << id;
  }
}

}  // namespace
}  // namespace kiv
