// What pictures, buttons and labels leave on the pixels that they share with their parent.

#include <gmock/gmock.h>

#include <algorithm>

#include "platform/computer/Desk.h"
#include "tests/kit/PlayedPictures.h"
#include "ui/util/controls/CGUIButton.h"
#include "ui/util/controls/COwnButton.h"
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/controls/PlayedWindow.h"
#include "ui/util/controls/TransStaticEdit.h"
#include "ui/util/controls/transbkstatic.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

using platform::Desk;
using platform::DeskWindow;
using testing::ElementsAre;
using Rows = std::vector<std::string>;

constexpr WORD kBand = 901, kUp = 902, kDown = 903;
enum Control { kStrip = 1, kPainted, kOwn, kLabel };

/// A band, a button that the window paints, one that paints itself, and a label.
class Example : public PlayedWindow {
public:
  // The strip is given a style of 0 and so lacks WS_VISIBLE; its picture reaches the window
  // through draw(). The two buttons are four pixels square, as large as their pictures: one covers
  // columns 1 to 4, the other 6 to 9, both in rows 1 to 4.
  Example() : PlayedWindow("Example", {16, 6}) {
    add(label_, "Static", kLabel, {12, 2, 15, 5});
    add(own_, "Button", kOwn, {6, 1, 10, 5});
    add(painted_, "Button", kPainted, {1, 1, 5, 5});
    add(strip_, "Static", kStrip, {0, 0, 16, 6}, 0);
    strip_.Initialize(kBand, kTransparent, CTransStaticBmp::InParent);
    painted_.Initialize(kUp, kDown, kTransparent, 0);
    own_.Initialize(kUp, kDown, kTransparent, 0);
    label_.SetBkColor(RGB(255, 255, 0));
  }

private:
  void draw(CDC* dc) override {
    strip_.DrawBmp(dc);
    painted_.DrawButton(dc);
  }

  CTransStaticBmp strip_;
  CGUIButton painted_;
  COwnButton own_;
  transbkstatic label_;
};

class Drawing : public testing::Test {
protected:
  /// Letters as PlayedPictures has them.
  template <class Window>
  static Rows look(Opened<Window>& opened) {
    constexpr std::string_view kLetters = "grbky.";
    const Pixels pixels = opened.pixels();
    Rows rows;
    for (int y = 0; y < pixels.height(); ++y) {
      rows.emplace_back();
      for (int x = 0; x < pixels.width(); ++x) {
        auto isSeen = [&](char letter) { return PlayedPictures::colourOf(letter) == pixels.at(x, y); };
        const auto letter = std::ranges::find_if(kLetters, isSeen);
        rows.back() += letter == kLetters.end() ? '?' : *letter;
      }
    }
    return rows;
  }

  // Members are built from the top down and destroyed the other way round, so the options and the
  // pictures are there before the desk and outlast it.
  const OutsideLibrary options_ = PlayedOptions().load();
  PlayedPictures pictures_{{{kBand,
                             {"gggggggggggggggg", "gggggggggggggggg", "rrrrrrrrrrrrrrrr", "rrrrrrrrrrrrrrrr",
                              "gggggggggggggggg", "gggggggggggggggg"}},
                            {kUp, {"gbbg", "bbbb", "bbbb", "gbbg"}},
                            {kDown, {"gggg", "gkkg", "gkkg", "gggg"}}}};
  Desk desk_;
};

// The g pixels of the pictures let what lies beneath show. A pressed button covers less than one
// at rest: in row 2 bbbb becomes gkkg, so columns 1 and 4 must turn back to the strip's red, and
// in row 1 nothing of the button may remain.
TEST_F(Drawing, LeavesNothingOfThePictureBefore) {
  Opened<Example> example(desk_);
  DeskWindow window = desk_.window("Example");
  const Rows atRest{"................", "..bb...bb.......", "rbbbbrbbbbrryyyr",
                    "rbbbbrbbbbrryyyr", "..bb...bb...yyy.", "................"};
  EXPECT_EQ(look(example), atRest);
  window.press(2, 2);
  EXPECT_THAT(look(example), ElementsAre("................", ".......bb.......", "rrkkrrbbbbrryyyr",
                                         "rrkkrrbbbbrryyyr", ".......bb...yyy.", "................"));
  window.release(2, 2);
  EXPECT_EQ(look(example), atRest);
  window.press(7, 2);
  EXPECT_THAT(look(example), ElementsAre("................", "..bb............", "rbbbbrrkkrrryyyr",
                                         "rbbbbrrkkrrryyyr", "..bb........yyy.", "................"));
  window.release(7, 2);
  EXPECT_EQ(look(example), atRest);
  EXPECT_THAT(example.commands(), ElementsAre(kPainted, kOwn));
}

// The corner at (1, 1) or (6, 1) is a g pixel of the raised picture, so a press there does
// nothing. The second press, one pixel right and down, hits a b pixel, but the release back on the
// corner must cancel it.
TEST_F(Drawing, TakesClicksOnlyWhereTheButtonShows) {
  Opened<Example> example(desk_);
  DeskWindow window = desk_.window("Example");
  const Rows atRest = look(example);
  for (int left : {1, 6}) {
    window.press(left, 1);
    EXPECT_EQ(look(example), atRest);
    window.release(left, 1).press(left + 1, 2).release(left, 1);
    EXPECT_EQ(look(example), atRest);
  }
  EXPECT_THAT(example.commands(), ElementsAre());
}

// The click gives the window a reason to paint. Each call() is one more message, and 20 of them
// must leave the count alone. The check that it is above 0 keeps a counter that does not move from
// passing.
TEST_F(Drawing, AnIdleWindowPaintsNothing) {
  Opened<Example> example(desk_);
  DeskWindow window = desk_.window("Example");
  window.clickAt(7, 2);
  int before = 0, after = 0;
  example.call([&](Example& shown) { before = shown.paints; });
  // After each message that it has handled the window would paint, if anything were to be painted.
  for (int i = 0; i < 20; ++i) example.call([&](Example& shown) { after = shown.paints; });
  EXPECT_GT(before, 0);
  EXPECT_EQ(after, before);
}

class Labelled : public PlayedWindow {
public:
  Labelled() : PlayedWindow("Labelled", {60, 40}) {
    add(label, "Static", 1, {0, 0, 60, 20});
    add(field, "Edit", 2, {0, 20, 60, 40});
  }
  transbkstatic label;
  TransStaticEdit field;
};

// An old text cannot be taken away from the parent's ground, only painted over by the parent.
TEST_F(Drawing, ALabelShowsOneTextAtATime) {
  Opened<Labelled> opened(desk_);
  auto after = [&](std::function<void(Labelled&)> change) {
    opened.call(change);
    return opened.pixels();
  };
  auto write = [&](const char* text) {
    return after([&](Labelled& shown) { shown.label.SetWindowText(text); });
  };
  auto update = [&](const char* text) {
    return after([&](Labelled& shown) { shown.label.UpdateText(text); });
  };
  // The empty picture is taken before the first write, as declarators are evaluated from left to
  // right. Coming back to i after Wide must give the very same pixels, which fails if anything of
  // the longer text is left.
  const Pixels empty = opened.pixels(), fresh = write("i");
  EXPECT_NE(fresh, empty);
  EXPECT_NE(write("Wide"), fresh);
  EXPECT_EQ(write("i"), fresh);
  EXPECT_EQ(write(""), empty);
  EXPECT_NE(update("Wide"), fresh);
  EXPECT_EQ(update("i"), fresh);
  EXPECT_EQ(update(""), empty);
}

TEST_F(Drawing, ALabelCanBeWhatAWindowIsMovedBy) {
  Opened<Labelled> opened(desk_);
  opened.call([](Labelled& shown) {
    // A static control without SS_NOTIFY is transparent to the mouse and would not get the press.
    shown.label.ModifyStyle(0, SS_NOTIFY);
    shown.label.AllowParentMove();
  });
  DeskWindow window = desk_.window("Labelled");
  // The mouse goes 20 right and 5 down, and the window with it, from 100, 100 to 120, 105. Points
  // count from the window's corner, so after the move the mouse is at (10, 10) again, where it is
  // released.
  window.press(10, 10).hoverAt(30, 15).release(10, 10);
  EXPECT_EQ(window.left(), 120);
  EXPECT_EQ(window.top(), 105);
}

TEST_F(Drawing, AFieldShowsWhatIsTyped) {
  Opened<Labelled> opened(desk_);
  const Pixels empty = opened.pixels();
  opened.call([](Labelled& shown) { shown.field.SetFocus(); });
  DeskWindow window = desk_.window("Labelled");
  window.type("i");
  const Pixels fresh = opened.pixels();
  EXPECT_NE(fresh, empty);
  window.key("Backspace").type("Wide");
  EXPECT_NE(opened.pixels(), fresh);
  // One Backspace for each letter of Wide, so that i is typed into an empty field again.
  for (int i = 0; i < 4; ++i) window.key("Backspace");
  window.type("i");
  EXPECT_EQ(opened.pixels(), fresh);
}

}  // namespace
}  // namespace kiv
