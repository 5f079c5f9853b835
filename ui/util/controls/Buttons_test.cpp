// How buttons with pictures follow the mouse, and the tabs with their tips.

#include <gmock/gmock.h>

#include "tests/kit/PlayedPictures.h"
#include "ui/util/controls/CGUIButton.h"
#include "ui/util/controls/CTSAButton.h"
#include "ui/util/controls/PlayedWindow.h"
#include "ui/util/controls/QnlToolTipCtrl.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

using platform::Area;
using platform::Desk;
using platform::DeskWindow;
using testing::ElementsAre;

constexpr COLORREF kNormal = RGB(0, 0, 255), kHover = RGB(255, 0, 0), kPressed = RGB(0, 0, 0),
                   kDisabled = RGB(255, 255, 0);
constexpr char kTip[] = "";  // it has no title
enum Control { kPainted = 1, kOwn, kTab = 6043 };

/// Two buttons of 20 x 20 with a picture for each state. The first pixel of their rows is not theirs.
class Buttons : public PlayedWindow {
public:
  Buttons() : PlayedWindow("Buttons", {60, 20}) {
    add(painted, "Button", kPainted, {0, 0, 20, 20});
    add(own, "Button", kOwn, {20, 0, 40, 20});
    painted.Initialize(1, 2, 3, kTransparent, 0);
    painted.SetDisabledBitmap(4, kTransparent);
    own.Initialize(1, 2, 3, kTransparent, 0);
    own.SetDisabledBitmap(4, kTransparent);
  }
  CGUIButton painted;
  COwnButton own;

private:
  void draw(CDC* dc) override { painted.DrawButton(dc); }
};

/// A tab as wide as those of the status centre.
class Tab : public PlayedWindow {
public:
  Tab() : PlayedWindow("Tab", {90, 25}, {200, 50}) {
    add(button, "Button", kTab, {0, 0, 90, 25});
    button.Initialize(1, 2, 3, kTransparent, 0);
    button.SetToolTip(this, "Tip", RGB(0, 0, 0), RGB(255, 255, 225), RGB(255, 0, 0));
  }
  CTSAButton button;
};

class PictureButtons : public testing::Test {
protected:
  template <class Window>
  static COLORREF colour(Opened<Window>& opened, int x, int y = 10) {
    return opened.pixels().at(x, y);
  }
  /// The button that paints itself shows by its hover picture that it has the focus.
  static COLORREF withFocus(int x) { return x < 20 ? kNormal : kHover; }

  const OutsideLibrary options_ = PlayedOptions().load();
  PlayedPictures pictures_{{{1, {"gbbb"}}, {2, {"grrr"}}, {3, {"gkkk"}}, {4, {"gyyy"}}}};
  Desk desk_;
};

TEST_F(PictureButtons, FollowTheMouse) {
  Opened<Buttons> buttons(desk_);
  DeskWindow window = desk_.window("Buttons");
  for (int left : {0, 20}) {
    const int inside = left + 10;
    EXPECT_EQ(colour(buttons, inside), kNormal);
    window.hoverAt(inside, 10);
    EXPECT_EQ(colour(buttons, inside), kHover);
    window.hoverAt(left + 2, 10);  // does not belong to it
    EXPECT_EQ(colour(buttons, inside), kNormal);
    window.press(inside, 10);
    EXPECT_EQ(colour(buttons, inside), kPressed);
    window.hoverAt(50, 10);
    EXPECT_EQ(colour(buttons, inside), withFocus(left));
    window.release(50, 10);
    EXPECT_THAT(buttons.commands(), ElementsAre());
  }
  window.click(kPainted).doubleClick(kOwn);
  EXPECT_THAT(buttons.commands(), ElementsAre(kPainted, kOwn, kOwn));
}

TEST_F(PictureButtons, ComeUpWhenTheMouseIsTakenFromThem) {
  Opened<Buttons> buttons(desk_);
  DeskWindow window = desk_.window("Buttons");
  for (int inside : {10, 30}) {
    window.press(inside, 10);
    buttons.call([](Buttons& shown) { shown.SetCapture(); });  // as a message box does
    EXPECT_EQ(colour(buttons, inside), withFocus(inside));
    window.release(inside, 10);
    buttons.call([](Buttons&) { ::ReleaseCapture(); });
  }
  EXPECT_THAT(buttons.commands(), ElementsAre());
}

TEST_F(PictureButtons, ShowAtOnceThatTheyAreDisabledOrHidden) {
  Opened<Buttons> buttons(desk_);
  auto after = [&](std::function<void(CWnd&)> change) {
    buttons.call([&](Buttons& shown) {
      change(shown.painted);
      change(shown.own);
    });
    const Pixels pixels = buttons.pixels();
    return std::pair(pixels.at(10, 10), pixels.at(30, 10));
  };
  EXPECT_EQ(after([](CWnd& button) { button.EnableWindow(FALSE); }), std::pair(kDisabled, kDisabled));
  EXPECT_EQ(after([](CWnd& button) { button.EnableWindow(TRUE); }), std::pair(kNormal, kNormal));
  EXPECT_EQ(after([](CWnd& button) { button.ShowWindow(SW_HIDE); }),
            std::pair(RGB(255, 255, 255), RGB(255, 255, 255)));
  EXPECT_EQ(after([](CWnd& button) { button.ShowWindow(SW_SHOW); }), std::pair(kNormal, kNormal));
}

// As the sheets of a poster, which are chosen one by one.
TEST_F(PictureButtons, CanBeRaisedAndLoweredByTheirOwnerAlone) {
  Opened<Buttons> buttons(desk_);
  DeskWindow window = desk_.window("Buttons");
  buttons.call([](Buttons& shown) {
    shown.own.SetToggleMode(TRUE);
    shown.own.LowerButton();
  });
  window.click(kOwn).hoverAt(50, 10).click(kPainted);
  EXPECT_THAT(buttons.commands(), ElementsAre(kOwn, kPainted));
  EXPECT_EQ(colour(buttons, 30), kPressed);
  buttons.call([](Buttons& shown) { shown.own.RaiseButton(); });
  EXPECT_EQ(colour(buttons, 30), kNormal);
}

TEST_F(PictureButtons, HaveTipsOnlyWithATextForThem) {
  Opened<Buttons> buttons(desk_);
  buttons.call([](Buttons& shown) {
    QnlToolTipCtrl tips;
    tips.Create(&shown);
    EXPECT_FALSE(tips.AddTool(&shown.own, 4711u)) << "there is no such text";
    EXPECT_TRUE(tips.AddTool(&shown.own, "Prints"));
  });
}

// Who clicks may close the window in which the button lies.
TEST_F(PictureButtons, MayGoInTheirOwnClick) {
  struct Closing : PlayedWindow {
    Closing() : PlayedWindow("Closing", {20, 20}) {
      add(*button, "Button", 1, {0, 0, 20, 20});
      button->Initialize(1, 2, 3, kTransparent, 0);
    }
    BOOL OnCommand(WPARAM, LPARAM) override {
      button.reset();
      return TRUE;
    }
    std::unique_ptr<COwnButton> button = std::make_unique<COwnButton>();
  };
  Opened<Closing> closing(desk_);
  desk_.window("Closing").click(1);
  closing.call([](Closing& shown) { EXPECT_EQ(shown.button, nullptr); });
}

TEST_F(PictureButtons, ATabReportsThePressAndStaysDown) {
  Opened<Tab> tab(desk_);
  DeskWindow window = desk_.window("Tab");
  window.press(45, 12);
  EXPECT_THAT(tab.commands(), ElementsAre(kTab));
  window.release(45, 12).hoverAt(2, 12);
  EXPECT_THAT(tab.commands(), ElementsAre(kTab));
  EXPECT_EQ(colour(tab, 45), kPressed);
  tab.call([](Tab& shown) { shown.button.RaiseButton(TRUE); });
  EXPECT_EQ(colour(tab, 45), kNormal);
}

TEST_F(PictureButtons, ATabHasATipThatCanBeClicked) {
  Opened<Tab> tab(desk_);
  CSize text;
  tab.call([&](Tab&) {
    CClientDC dc(nullptr);
    dc.SelectStockObject(DEFAULT_GUI_FONT);
    text = dc.GetTextExtent("Tip");
  });
  DeskWindow tip = desk_.window(kTip), window = desk_.window("Tab");
  EXPECT_EQ(CPoint(tip.left(), tip.top()), CPoint(276, 52));
  EXPECT_EQ(tip.area(), (Area{0, 0, text.cx + 10, text.cy + 2}));
  tip.clickAt(3, 3);
  EXPECT_THAT(tab.commands(), ElementsAre(kTab, kTab));

  tab.call([](Tab& shown) { shown.button.RaiseButton(FALSE); });
  EXPECT_FALSE(desk_.has(kTip));
  window.hoverAt(45, 12);
  EXPECT_TRUE(desk_.has(kTip));
  window.hoverAt(2, 12);
  EXPECT_FALSE(desk_.has(kTip));
}

}  // namespace
}  // namespace kiv
