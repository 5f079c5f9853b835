// The menus of the main window, at the example of the one with saved settings.

#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"

namespace kiv {
namespace {

using platform::DeskWindow;

class Menu : public PlayedPreferences {
protected:
  Menu() { record.dmMediaType = LCDEVMODE::kPlainPaper; }
};

TEST_F(Menu, OpensUnderItsButtonAndClosesBesideIt) {
  DeskWindow window = open();
  window.click(IDC_SAVED_SETTINGS);
  DeskWindow menu = desk->window();
  const platform::Area button = window.area(IDC_SAVED_SETTINGS);
  EXPECT_EQ(menu.left(), window.left() + button.x);
  EXPECT_EQ(menu.top(), window.top() + button.y + button.height);
  window.clickAt(300, 440);  // beside all controls
  EXPECT_TRUE(menu.isGone());
  window.click(IDC_SAVED_SETTINGS);
  EXPECT_FALSE(menu.isGone()) << "the same window";
  menu.key("c");
  EXPECT_TRUE(menu.isGone());
  window.click(IDCANCEL);
  result();
}

TEST_F(Menu, OpensAboveItsButtonLowOnTheScreen) {
  DeskWindow window = open();
  const int low = GetSystemMetrics(SM_CYSCREEN) - 100;
  SetWindowPos(FindWindowA(nullptr, window.title().c_str()), nullptr, 0, low, 0, 0,
               SWP_NOSIZE | SWP_NOZORDER);
  window.click(IDC_SAVED_SETTINGS);
  DeskWindow menu = desk->window();
  EXPECT_EQ(menu.top() + menu.area().height, window.top() + window.area(IDC_SAVED_SETTINGS).y);
  window.click(IDC_SAVED_SETTINGS);
  EXPECT_TRUE(menu.isGone());
  window.key("Escape");
  result();
}

TEST_F(Menu, ClosesWithASecondClickOnItsButtonWhichIsFlatAgain) {
  DeskWindow window = open();
  const platform::Area button = window.area(IDC_SAVED_SETTINGS);
  auto edge = [&] { return window.hoverAt(300, 440).colour(button.x, button.y + button.height / 2); };
  const std::string flat = edge();
  window.click(IDC_SAVED_SETTINGS);
  DeskWindow menu = desk->window();
  keepPicture(window, "preferences-menu-open");
  window.click(IDC_SAVED_SETTINGS);
  keepPicture(window, "preferences-menu-closed");
  EXPECT_TRUE(menu.isGone());
  EXPECT_EQ(edge(), flat);
  window.doubleClick(IDC_SAVED_SETTINGS);  // the mouse stands still between the two
  EXPECT_TRUE(menu.isGone());
  EXPECT_EQ(edge(), flat);
  window.click(IDCANCEL);
  result();
}

TEST_F(Menu, IsUsedWithTheKeysAlone) {
  DeskWindow window = open();
  window.type(IDC_COPIES, "7").key("Alt+S");
  // From the first item up over the last one: the slots are empty, so the next one above them is the defaults.
  desk->window().key("Up").key("Up").key("Enter");
  EXPECT_EQ(window.text(IDC_COPIES), "1");
  window.key("Escape");
  result();
}

}  // namespace
}  // namespace kiv
