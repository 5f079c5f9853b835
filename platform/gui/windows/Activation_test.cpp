#include <sstream>
#include <thread>

#include "platform/computer/TestProgram.h"
#include "platform/gui/windows/WindowFixture.h"

using namespace platform;

namespace {

class Activation : public Windows {
protected:
  /// Writes down what the window hears of activation and focus.
  void watch(HWND window, std::string name) {
    auto line = [=, this](const char* what) {
      return
          [=, this](WPARAM wParam, LPARAM) { log_ << name << ' ' << what << ' ' << (wParam & 0xFF) << '\n'; };
    };
    note(window, WM_NCACTIVATE, line("frame"));
    note(window, WM_ACTIVATE, line("active"));
    auto focus = [=, this](const char* what) {
      return [=, this](WPARAM, LPARAM) { log_ << name << ' ' << what << '\n'; };
    };
    note(window, WM_SETFOCUS, focus("focus"));
    note(window, WM_KILLFOCUS, focus("no focus"));
  }
  std::string said() {
    rest();
    std::string all = log_.str();
    log_.str("");
    return all;
  }

  std::ostringstream log_;
};

}  // namespace

TEST_F(Activation, TellsTheOldWindowThenTheNewOneThenTheFocus) {
  HWND one = open(100, 100);
  HWND field = add(0, 0, 50, 20);
  HWND two = open(50, 50);
  SetForegroundWindow(one);
  SetFocus(field);
  rest();
  watch(one, "one");
  watch(field, "field");
  watch(two, "two");
  SetForegroundWindow(two);
  EXPECT_EQ(said(), "one frame 0\none active 0\ntwo frame 1\ntwo active 1\nfield no focus\ntwo focus\n");
  click(one, 90, 90);
  EXPECT_EQ(said(), "two frame 0\ntwo active 0\none frame 1\none active 2\ntwo no focus\nfield focus\n");
}

TEST_F(Activation, TellsAllWindowsThatAnotherProgramIsInFront) {
  HWND one = open(100, 100), two = open(50, 50);
  rest();
  watch(two, "two");
  for (auto [window, name] : {std::pair(one, "one"), {two, "two"}})
    note(window, WM_ACTIVATEAPP,
         [=, this](WPARAM isInFront, LPARAM) { log_ << name << " program " << isInFront << '\n'; });
  screen::takeInput({.kind = screen::Input::kBehind});
  EXPECT_EQ(said(), "two frame 0\ntwo active 0\ntwo no focus\ntwo program 0\none program 0\n");
  screen::takeInput({.kind = screen::Input::kFront});
  EXPECT_EQ(said(), "two program 1\none program 1\ntwo frame 1\ntwo active 1\ntwo focus\n");
  SetForegroundWindow(one);
  EXPECT_EQ(said(), "two frame 0\ntwo active 0\ntwo no focus\n") << "of the same program";
}

// Else the next one that is called would not learn that it has the keys.
TEST_F(Activation, TellsMinimisedWindowsThatAnotherProgramIsInFront) {
  HWND window = open(100, 100);
  ShowWindow(window, SW_MINIMIZE);
  rest();
  note(window, WM_ACTIVATEAPP, [this](WPARAM isInFront, LPARAM) { log_ << isInFront; });
  screen::takeInput({.kind = screen::Input::kBehind});
  EXPECT_EQ(said(), "0");
  screen::takeInput({.kind = screen::Input::kFront});
  ShowWindow(window, SW_RESTORE);
  EXPECT_EQ(said(), "1");
}

// Some windows swallow WM_ACTIVATE: they are not to be deaf after every switch.
TEST_F(Activation, GivesTheFocusBackWhateverTheWindowSays) {
  HWND one = open(100, 100);
  HWND field = add(0, 0, 50, 20);
  on(one, WM_ACTIVATE, [](HWND, WPARAM, LPARAM) { return 0; });
  SetFocus(field);
  HWND two = open(50, 50);
  EXPECT_EQ(GetFocus(), two);
  DestroyWindow(two);
  EXPECT_EQ(GetActiveWindow(), one);
  EXPECT_EQ(GetFocus(), field);
}

// One that is called while a dialog of the same program has the keys: Enter must not press a button there.
TEST_F(Activation, GivesTheFocusToAMinimisedWindowWhenItIsRestored) {
  HWND window = open(100, 100), field = add(0, 0, 50, 20);
  SetFocus(field);
  ShowWindow(window, SW_MINIMIZE);
  HWND dialog = open(50, 50);
  EXPECT_EQ(GetFocus(), dialog);
  std::vector<bool> toldMinimised;
  note(window, WM_ACTIVATE, [&](WPARAM how, LPARAM) { toldMinimised.push_back(HIWORD(how)); });
  SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
  EXPECT_EQ(GetActiveWindow(), window);
  EXPECT_EQ(GetFocus(), nullptr);
  ShowWindow(window, SW_RESTORE);
  EXPECT_EQ(GetFocus(), field);
  EXPECT_EQ(toldMinimised, (std::vector{true, false}));
}

// A menu slides shut while it is being left.
TEST_F(Activation, LetsTheOldWindowHideItself) {
  HWND owner = open(400, 400);
  HWND field = add(10, 10, 50, 20);
  SetFocus(field);
  HWND third = open(400, 400);
  SetWindowPos(third, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
  SetForegroundWindow(owner);
  HWND menu = open(50, 50, WS_POPUP | WS_VISIBLE, owner);
  note(menu, WM_ACTIVATE, [=](WPARAM how, LPARAM) {
    if (how == WA_INACTIVE) ShowWindow(menu, SW_HIDE);
  });
  click(owner, 200, 200);
  EXPECT_FALSE(IsWindowVisible(menu));
  EXPECT_EQ(GetActiveWindow(), owner);
  EXPECT_EQ(GetFocus(), field);
}

// Somebody looks something up in another program, and has no mouse.
TEST_F(Activation, ComesBackToTheOwnerOfMenusThatHaveClosed) {
  HWND owner = open(400, 400);
  for (bool isQuick : {false, true}) {
    HWND menu = open(50, 50, WS_POPUP | WS_VISIBLE, owner), inner = open(50, 50, WS_POPUP | WS_VISIBLE, menu);
    note(inner, WM_ACTIVATE, [=](WPARAM how, LPARAM) {
      if (how == WA_INACTIVE)
        for (HWND open : {inner, menu}) ShowWindow(open, SW_HIDE);
    });
    screen::takeInput({.kind = screen::Input::kBehind});
    if (!isQuick) rest();
    screen::takeInput({.kind = screen::Input::kFront});
    rest();
    EXPECT_EQ(GetActiveWindow(), owner) << isQuick;
    EXPECT_EQ(GetFocus(), owner) << isQuick;
  }
}

TEST_F(Activation, GoesToTheOwnerWhenAWindowGoes) {
  HWND owner = open(400, 400);
  HWND dialog = open(50, 50, WS_POPUP | WS_VISIBLE, owner);
  HWND button = add(0, 0, 10, 10);
  open(30, 30);
  SetForegroundWindow(dialog);
  bool wasWhole = false;
  note(dialog, WM_ACTIVATE, [&](WPARAM how, LPARAM) { wasWhole = how == WA_INACTIVE && IsWindow(button); });
  DestroyWindow(dialog);
  EXPECT_TRUE(wasWhole);
  EXPECT_EQ(GetActiveWindow(), owner);
}

// A program lays its main window before all others, and has asked something there.
TEST_F(Activation, GoesToTheDialogOfADisabledWindow) {
  HWND owner = open(400, 400);
  HWND dialog = open(50, 50, WS_POPUP | WS_CAPTION | WS_VISIBLE, owner);
  open(10, 10, WS_POPUP | WS_VISIBLE, owner);  // a tip
  EnableWindow(owner, FALSE);
  for (HWND place : {HWND_TOPMOST, HWND_NOTOPMOST}) {
    SetWindowPos(owner, place, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    EXPECT_EQ(GetActiveWindow(), dialog);
    EXPECT_EQ(GetFocus(), dialog);
    open(30, 30);
  }
}

TEST_F(Activation, ComesBackFromWindowsOfOtherThreads) {
  HWND window = open(100, 100);
  HWND field = add(0, 0, 50, 20);
  SetFocus(field);
  rest();
  std::thread([] {
    HWND dialog = CreateWindowExA(0, "Test", "", WS_POPUP | WS_VISIBLE, 0, 0, 50, 50, nullptr, nullptr,
                                  nullptr, nullptr);
    EXPECT_EQ(GetFocus(), dialog);
    DestroyWindow(dialog);
  }).join();
  EXPECT_EQ(GetActiveWindow(), nullptr);
  rest();
  EXPECT_EQ(GetActiveWindow(), window);
  EXPECT_EQ(GetFocus(), field);
}

TEST_F(Activation, TakesTheFocusOutOfWhatIsDisabled) {
  HWND window = open(100, 100);
  HWND page = add(0, 0, 50, 50);
  HWND field = add(0, 0, 10, 10, page);
  SetFocus(field);
  EnableWindow(page, FALSE);
  EXPECT_EQ(GetFocus(), nullptr);
  EXPECT_EQ(SetFocus(field), nullptr);
  EXPECT_EQ(GetFocus(), nullptr);
  WPARAM pressed = 0;
  note(window, WM_KEYDOWN, [&](WPARAM code, LPARAM) { pressed = code; });
  key('B');
  rest();
  EXPECT_EQ(pressed, WPARAM{'B'}) << "keys go to the active window then";
}

TEST_F(Activation, CanMoveTheFocusWhileItLeaves) {
  open(100, 100);
  HWND one = add(0, 0, 10, 10), two = add(20, 0, 10, 10), three = add(40, 0, 10, 10);
  SetFocus(one);
  note(one, WM_KILLFOCUS, [&](WPARAM, LPARAM) { SetFocus(three); });
  int told = 0;
  note(two, WM_SETFOCUS, [&](WPARAM, LPARAM) { ++told; });
  SetFocus(two);
  EXPECT_EQ(GetFocus(), three);
  EXPECT_EQ(told, 0);
}

namespace {

/// The windows that can be seen, the topmost first.
std::vector<HWND> order() {
  std::vector<HWND> all;
  for (auto& shown : screen::shownWindows()) all.push_back(shown.window);
  return all;
}

}  // namespace

TEST_F(Activation, LeavesOwnedWindowsAboveTheirOwner) {
  HWND owner = open(100, 100);
  HWND owned = open(50, 50, WS_POPUP | WS_VISIBLE, owner), other = open(70, 70);
  EXPECT_EQ(order(), (std::vector{other, owned, owner}));
  SetForegroundWindow(owner);
  EXPECT_EQ(order(), (std::vector{owned, owner, other}));
  // Up once, and no longer.
  constexpr UINT kOnlyUp = SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE;
  SetWindowPos(other, HWND_TOPMOST, 0, 0, 0, 0, kOnlyUp);
  SetForegroundWindow(owner);
  EXPECT_EQ(order(), (std::vector{other, owned, owner}));
  SetWindowPos(other, HWND_NOTOPMOST, 0, 0, 0, 0, kOnlyUp);
  EXPECT_EQ(order(), (std::vector{other, owned, owner}));
  SetForegroundWindow(owner);
  EXPECT_EQ(order(), (std::vector{owned, owner, other}));
}

// One for a window that lies behind the active one.
TEST_F(Activation, LetsATipComeUpWithoutItsOwner) {
  HWND owner = open(100, 100), tip = open(20, 10, WS_POPUP, owner), other = open(70, 70);
  constexpr UINT kTip = SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE | SWP_SHOWWINDOW;
  for (HWND place : {HWND_TOP, HWND_TOPMOST}) {
    SetWindowPos(tip, place, 0, 0, 0, 0, kTip | SWP_NOOWNERZORDER);
    EXPECT_EQ(order(), (std::vector{tip, other, owner}));
  }
  SetWindowPos(tip, HWND_TOP, 0, 0, 0, 0, kTip);
  EXPECT_EQ(order(), (std::vector{tip, owner, other}));
}

// It has captured the mouse since it is lit, to learn when to go out.
TEST_F(Activation, ComesWithAPressOnALitButton) {
  HWND window = open(100, 100), button = add(0, 0, 50, 20), other = open(20, 20);
  SetWindowPos(other, nullptr, 300, 300, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
  SetCapture(button);
  press(other, 5, 5);
  EXPECT_EQ(GetActiveWindow(), other) << "the button has heard it, and nobody else";
  press(button, 5, 5);
  EXPECT_EQ(GetActiveWindow(), window);
  ReleaseCapture();
}

namespace {

/// The test program for screens of 256 colours, a setting that a process reads once.
struct Palettes : Windows {
  void TestBody() override {
    struct {
      WORD version = 0x300, count = 256;
      PALETTEENTRY entries[256]{};
    } description;
    HWND other = open(100, 100), window = open(50, 50);
    int told = 0, asked = 0;
    note(other, WM_PALETTECHANGED,
         [&](WPARAM who, LPARAM) { told += who == reinterpret_cast<WPARAM>(window); });
    note(window, WM_PALETTECHANGED, [&](WPARAM, LPARAM) { told += 100; });
    note(other, WM_QUERYNEWPALETTE, [&](WPARAM, LPARAM) { ++asked; });
    HDC dc = GetDC(window);
    SelectPalette(dc, CreatePalette(reinterpret_cast<const LOGPALETTE*>(&description)), FALSE);
    UINT first = RealizePalette(dc), second = RealizePalette(dc);
    ReleaseDC(window, dc);
    SetForegroundWindow(other);
    rest();
    printf("%u %u told %d asked %d\n", first, second, told, asked);
  }
};

}  // namespace

TEST_PROGRAM(coloured) {
  Palettes().TestBody();
  return 0;
}

TEST(Activation256, BringsPaletteMessages) {
  for (auto [settings, expected] :
       {std::pair("colours=256", "256 0 told 1 asked 1\n"), {"", "0 0 told 0 asked 0\n"}}) {
    Program program = Computer::own().start("coloured", settings);
    program.wait();
    EXPECT_EQ(program.output(), expected);
  }
}
