// Menus that are dialogs: their items under mouse and keyboard, and the button that opens them.

#include <gmock/gmock.h>

#include <array>

#include "ui/util/controls/CMenuButton.h"
#include "ui/util/controls/CNavigator.h"
#include "ui/util/controls/PlayedWindow.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

using platform::Desk;
using platform::DeskWindow;
using testing::ElementsAre;
using Steps = std::vector<std::pair<int, int>>;

constexpr COLORREF kYellow = RGB(255, 255, 225);

/// Three items, the second one disabled. Notes what the navigator makes of each message.
class Menu : public PlayedWindow {
public:
  // The items have the control ids 10 to 12 and the numbers 0 to 2. Steps carry the number, while
  // a click reports the control id.
  Menu() : PlayedWindow("Menu", {60, 60}) {
    navigator.Init("");
    for (int i = 0; i < 3; ++i) {
      add(items[static_cast<size_t>(i)], "Static", 10 + i, CRect(0, 20 * i, 60, 20 * i + 20),
          WS_VISIBLE | SS_NOTIFY | (i == 1 ? WS_DISABLED : 0), "x");
      navigator.ConnectMenuItem(&items[static_cast<size_t>(i)], m_hWnd, i);
    }
  }

  std::array<Cstatbk, 3> items;
  CNavigator navigator;
  Steps steps;

private:
  // Sees only messages from the queue. That is why an item's posted kEntered arrives here, while
  // the command of a click, which a static control sends directly, passes by and ends up in
  // commands().
  BOOL PreTranslateMessage(MSG* message) override {
    const bool isKey = message->message == WM_KEYDOWN || message->message == WM_KEYUP;
    if (!isKey && message->message != WM_COMMAND) return FALSE;
    const auto [item, action] = navigator.Navigate(message);
    // The release of a key says nothing new, unless it is that of Enter or Space.
    if (message->message != WM_KEYUP || action != CNavigator::kNothing) steps.emplace_back(action, item);
    return TRUE;
  }
};

class Menus : public testing::Test {
protected:
  const OutsideLibrary options_ = PlayedOptions().load();
  Desk desk_;
};

TEST_F(Menus, FollowTheKeyboard) {
  Opened<Menu> menu(desk_);
  DeskWindow window = desk_.window("Menu");
  for (const char* key : {"Down", "Down", "Down", "Up", "Right", "Left", "p", "Delete", "Enter"})
    window.key(key);
  Steps steps;
  menu.call([&](Menu& shown) { steps = shown.steps; });
  using Pair = std::pair<int, int>;
  // Each pair is an action and an item. Down goes from item 0 to 2, past the disabled one, then
  // wraps to 0, and Up wraps back to 2. Nine keys give ten steps, as Enter counts when pressed and
  // when released.
  EXPECT_THAT(steps, ElementsAre(Pair(0, 0), Pair(0, 2), Pair(0, 0), Pair(0, 2), Pair(1, 2), Pair(2, 2),
                                 Pair(4, 2), Pair(6, 2), Pair(3, 2), Pair(3, 2)));
  const Pixels pixels = menu.pixels();
  EXPECT_EQ(pixels.at(59, 45), GetSysColor(COLOR_HIGHLIGHT));
  EXPECT_EQ(pixels.at(59, 5), kYellow);
}

TEST_F(Menus, FollowTheMouse) {
  Opened<Menu> menu(desk_);
  DeskWindow window = desk_.window("Menu");
  // These are control ids. Item 2 holds the capture, so it has to notice that the mouse is outside
  // and let go before item 0 can take the highlight.
  window.hover(12).hover(10);
  Steps steps;
  menu.call([&](Menu& shown) { steps = shown.steps; });
  using Pair = std::pair<int, int>;
  EXPECT_THAT(steps, ElementsAre(Pair(5, 2), Pair(5, 0)));
  const Pixels pixels = menu.pixels();
  EXPECT_EQ(pixels.at(59, 5), GetSysColor(COLOR_HIGHLIGHT));
  EXPECT_EQ(pixels.at(59, 25), kYellow);
  EXPECT_EQ(pixels.at(59, 45), kYellow);
  window.clickAt(5, 5);
  EXPECT_THAT(menu.commands(), ElementsAre(10));
}

class Bar : public PlayedWindow {
public:
  Bar() : PlayedWindow("Bar", {60, 40}) {
    add(button, "Button", 1, {0, 0, 60, 20});
    add(other, "Button", 2, {0, 20, 60, 40});
    button.Initialize(1, 2, kTransparent, 0);
    button.SetArrowPos(1);
    button.SetUpBorder(FALSE);
    // A COLORREF keeps red in the lowest byte and blue in the third, so this is red 255, green 255
    // and blue 225: kYellow.
    button.SetDownColor(0xE1FFFF);
  }
  CMenuButton button;
  CButton other;
};

TEST_F(Menus, OpenByAButtonWithAnArrow) {
  Opened<Bar> bar(desk_);
  const COLORREF face = GetSysColor(COLOR_BTNFACE), shadow = GetSysColor(COLOR_BTNSHADOW);
  const Pixels up = bar.pixels();
  for (int y = 0; y < 20; ++y)
    for (int x = 0; x < 60; ++x) {
      // The arrow points down and narrows by a pixel on each side: 7 wide at y = 10 (x from 25 to
      // 31), then 5, 3 and 1, the last at x = 28.
      const bool isArrow = y >= 10 && y <= 13 && x >= 25 + y - 10 && x <= 31 - (y - 10);
      ASSERT_EQ(up.at(x, y), isArrow ? RGB(0, 0, 0) : face) << x << ' ' << y;
    }

  bar.call([](Bar& shown) {
    shown.button.LowerButton();
    shown.button.Invalidate();
  });
  const Pixels down = bar.pixels();
  EXPECT_EQ(down.at(1, 1), kYellow);
  for (auto [x, y] : {std::pair(0, 0), {59, 0}, {0, 19}}) EXPECT_EQ(down.at(x, y), shadow) << x << ' ' << y;
  EXPECT_EQ(down.at(59, 19), GetSysColor(COLOR_BTNHIGHLIGHT));
  bar.call([](Bar& shown) { shown.button.RaiseButton(); });
  EXPECT_EQ(bar.pixels(), up);
}

TEST_F(Menus, TheButtonShowsTheMouseAndTheFocusByAnEdge) {
  Opened<Bar> bar(desk_);
  DeskWindow window = desk_.window("Bar");
  const Pixels atRest = bar.pixels();
  window.hoverAt(5, 5);
  EXPECT_EQ(bar.pixels().at(0, 0), GetSysColor(COLOR_BTNHIGHLIGHT));
  window.press(5, 5);
  EXPECT_EQ(bar.pixels().at(1, 1), kYellow);
  // The button was pressed but is let go over the other one, at y = 30, so it must return to rest
  // without a command.
  window.release(5, 30).hoverAt(5, 30);
  EXPECT_EQ(bar.pixels(), atRest);
  EXPECT_THAT(bar.commands(), ElementsAre());
  window.clickAt(5, 5);
  EXPECT_THAT(bar.commands(), ElementsAre(1));
  bar.call([](Bar& shown) {
    // After the click the focus may already be on the button; taking it away first makes sure that
    // SetFocus() brings a change.
    shown.other.SetFocus();
    shown.button.SetFocus();
  });
  EXPECT_EQ(bar.pixels().at(59, 19), GetSysColor(COLOR_BTNSHADOW));
}

}  // namespace
}  // namespace kiv
