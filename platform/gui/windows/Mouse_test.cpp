/*
 * Plays mouse and keys to real windows and checks which handler hears of them, where windows end
 * up and what menus return. Each test opens a window, hooks handlers that write to its locals,
 * feeds input and then compares. Loops that run inside a call, such as a drag or an open menu,
 * take their input from the queue, so those tests queue it before the loop starts.
 */
#include "platform/gui/windows/WindowFixture.h"

using namespace platform;

// The label covers `under` exactly but answers HTTRANSPARENT, so 10, 10 reaches `under`. 70, 10
// lies on the disabled control and falls to the window.
TEST_F(Windows, AreClickedThroughHolesLabelsAndDisabledControls) {
  HWND window = open(300, 200);
  HWND label = add(0, 0, 50, 50), under = add(0, 0, 50, 50), off = add(60, 0, 50, 50),
       shaped = add(120, 0, 50, 50);
  on(label, WM_NCHITTEST, [](HWND, WPARAM, LPARAM) { return HTTRANSPARENT; });
  // As many programs do it: by style, and then they repaint.
  SetWindowLongA(off, GWL_STYLE, GetWindowLongA(off, GWL_STYLE) | static_cast<LONG>(WS_DISABLED));
  // Just the upper half remains: 130, 10 hits the control, while 130, 30 is inside its rectangle
  // but below the region and goes to the window.
  SetWindowRgn(shaped, CreateRectRgn(0, 0, 50, 25), TRUE);
  HWND hit = nullptr;
  for (HWND each : {window, label, under, off, shaped})
    note(each, WM_LBUTTONDOWN, [&hit, each](WPARAM, LPARAM) { hit = each; });
  // `hit` is not cleared between rounds; neighbouring rounds expect different windows, so a press
  // that reached nobody would still fail.
  for (auto& [x, y, expected] :
       {std::tuple(10, 10, under), {70, 10, window}, {130, 10, shaped}, {130, 30, window}}) {
    press(window, x, y);
    EXPECT_EQ(hit, expected) << x << ' ' << y;
    release(window, x, y);
  }
  EnableWindow(window, FALSE);
  // The last round left the window itself in `hit`.
  hit = nullptr;
  press(window, 10, 10);
  EXPECT_EQ(hit, nullptr);
}

TEST_F(Windows, KeepTheMouseThatTheyHaveCaptured) {
  HWND window = open(300, 200);
  HWND button = add(10, 10, 50, 20);
  int lost = 0, left = 0;
  LPARAM last = 0;
  note(button, WM_CAPTURECHANGED, [&](WPARAM, LPARAM) { ++lost; });
  note(button, WM_MOUSEMOVE, [&](WPARAM, LPARAM where) { last = where; });
  note(button, WM_MOUSELEAVE, [&](WPARAM, LPARAM) { ++left; });
  // The pointer must be over the button first, or the request below would be answered at once.
  moveTo(button, 1, 1);
  TRACKMOUSEEVENT request{sizeof request, TME_LEAVE, button, 0};
  TrackMouseEvent(&request);
  SetCapture(button);
  SetCapture(button);  // asks for what it has
  EXPECT_EQ(lost, 0);
  moveTo(window, 5, 100);
  // The button lies at 10, 10, so the window's 5, 100 is -5, 90 to it. The cast keeps the negative
  // x within the low word.
  EXPECT_EQ(last, MAKELONG(static_cast<WORD>(-5), 90));
  EXPECT_EQ(left, 1) << "under capture too";
  // The first leaving has used up the request, so another move outside adds nothing.
  moveTo(window, 5, 110);
  EXPECT_EQ(left, 1) << "once a request";
  TrackMouseEvent(&request);
  rest();
  EXPECT_EQ(left, 2) << "at once when it is outside already";
  SetCapture(window);
  EXPECT_EQ(lost, 1);
  ReleaseCapture();
}

TEST_F(Windows, AreDraggedByTheirCaptionsAndClosedByTheirBoxes) {
  constexpr DWORD kStyle = WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_MINIMIZEBOX | WS_VISIBLE;
  HWND window = open(200, 100, kStyle);
  rest();
  RECT client;
  GetClientRect(window, &client);
  // 200 less 6 of frame is 194; 100 less 25 for frame and caption is 75.
  EXPECT_EQ(client.right, 194);
  EXPECT_EQ(client.bottom, 75);
  EXPECT_EQ(colourAt(window, 0, -19), kBlue);
  EXPECT_EQ(colourAt(window, 0, -1), kFace);

  // The loop of the drag takes what comes after the press.
  auto put = [](screen::Input::Kind kind, int x, int y) {
    screen::Input input{kind};
    input.point = {x, y};
    input.key = VK_LBUTTON;
    screen::takeInput(input);
  };
  // The window stands at 100, 100, so 150, 110 is in its caption. The pointer moves by 20 and 40,
  // which brings the corner to 120, 140.
  put(screen::Input::kPress, 150, 110);
  put(screen::Input::kMove, 170, 150);
  put(screen::Input::kRelease, 170, 150);
  rest();
  RECT place;
  GetWindowRect(window, &place);
  EXPECT_EQ(place.left, 120);
  EXPECT_EQ(place.top, 140);
  PostMessageA(window, WM_NCLBUTTONDOWN, HTCAPTION, 0);
  rest();  // the button is up again: nothing happens

  int closed = 0;
  // Answering 0 here keeps the window open, so the same one can be clicked again.
  on(window, WM_CLOSE, [&](HWND, WPARAM, LPARAM) { return ++closed, 0; });
  auto clickBox = [&] {
    // With the corner at 120, 140 and a width of 200 this is the point 310, 150.
    put(screen::Input::kPress, place.right - 10, place.top + 10);
    put(screen::Input::kRelease, place.right - 10, place.top + 10);
    rest();
  };
  // The box follows the state of the system menu's item: greyed there, it is dead here.
  EnableMenuItem(GetSystemMenu(window, FALSE), SC_CLOSE, MF_BYCOMMAND | MF_GRAYED);
  clickBox();
  EXPECT_EQ(closed, 0);
  EnableMenuItem(GetSystemMenu(window, FALSE), SC_CLOSE, MF_BYCOMMAND | MF_ENABLED);
  clickBox();
  EXPECT_EQ(closed, 1);

  ShowWindow(window, SW_MINIMIZE);
  GetWindowRect(window, &place);
  EXPECT_TRUE(IsIconic(window));
  EXPECT_EQ(place.right - place.left, 160);
  EXPECT_EQ(place.bottom, 768);
  // Minimized, the window ends at 768, the lower edge of the screen, so this point lies on it. One
  // click restores it, and to the place it had before.
  put(screen::Input::kPress, 50, 755);
  put(screen::Input::kRelease, 50, 755);
  rest();
  EXPECT_FALSE(IsIconic(window));
  GetWindowRect(window, &place);
  EXPECT_EQ(place.left, 120);
}

TEST_F(Windows, AreMovedAndClosedByKeysAlone) {
  HWND window = open(200, 100, WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_VISIBLE);
  HWND field = add(0, 0, 50, 20);
  // The focus is in a child, so the keys have to find their way to the window that has the system
  // menu.
  SetFocus(field);
  rest();
  auto choose = [&](std::initializer_list<uint32_t> keys) {
    hold(VK_MENU);
    for (uint32_t each : keys) key(each);
    rest();
  };
  // The keys open the system menu and choose moving; each arrow then shifts by 10. One to the
  // right and two down lead from 100, 100 to 110, 120.
  choose({VK_SPACE, 'M', VK_RIGHT, VK_DOWN, VK_DOWN, VK_RETURN});
  RECT place;
  GetWindowRect(window, &place);
  EXPECT_EQ(place.left, 110);
  EXPECT_EQ(place.top, 120);
  int closed = 0;
  on(window, WM_CLOSE, [&](HWND, WPARAM, LPARAM) { return ++closed, 0; });
  // Two ways to the same WM_CLOSE: the menu's item and the key of its own. The handler's 0 leaves
  // the window there for the second.
  choose({VK_SPACE, 'C'});
  choose({VK_F4});
  EXPECT_EQ(closed, 2);
}

// From the control to the window that knows an answer.
TEST_F(Windows, AreAskedForHelpAndMenus) {
  HWND window = open(200, 100, WS_POPUP | WS_VISIBLE);
  HWND field = add(10, 10, 50, 20);
  SetFocus(field);
  std::string asked;
  on(window, WM_HELP, [&](HWND, WPARAM, LPARAM help) {
    // The window answers, but the item must still be the field where the question began; a "? " in
    // the text would show that it got lost on the way.
    asked += reinterpret_cast<HELPINFO*>(help)->hItemHandle == field ? "help " : "? ";
    return TRUE;
  });
  on(window, WM_CONTEXTMENU, [&](HWND, WPARAM control, LPARAM where) {
    asked += control == reinterpret_cast<WPARAM>(field) ? "menu " : "? ";
    asked += std::to_string(where) + " ";
    return 0;
  });
  key(VK_F1);
  rest();
  // Posted messages are taken before input, so the command is at work when the press comes. That
  // press then asks for help on the field.
  PostMessageA(window, WM_SYSCOMMAND, SC_CONTEXTHELP, 0);
  press(field, 5, 5);
  release(field, 5, 5);
  hold(VK_SHIFT);
  key(VK_F10);
  rest();
  // -1 instead of a place says that the menu was asked for by keys.
  EXPECT_EQ(asked, "help help menu -1 ");

  // The earlier handler reads through its lParam, which is 0 below, so it has to be replaced
  // first.
  on(window, WM_HELP, [&](HWND, WPARAM, LPARAM) { return asked = "for its dialog", TRUE; });
  // A popup has an owner and no parent: the question has to climb to the owner as well.
  const HWND dialog =
      CreateWindowExA(0, "Static", "", WS_POPUP | WS_VISIBLE, 0, 0, 9, 9, window, nullptr, nullptr, nullptr);
  SendMessageA(dialog, WM_HELP, 0, 0);
  EXPECT_EQ(asked, "for its dialog");
  DestroyWindow(dialog);
}

TEST_F(Windows, OpenMenusThatTakeMouseAndKeys) {
  HWND window = open(200, 100);
  rest();
  HMENU menu = CreatePopupMenu();
  AppendMenuA(menu, MF_STRING, 10, "&First");
  AppendMenuA(menu, MF_SEPARATOR, 0, nullptr);
  AppendMenuA(menu, MF_STRING | MF_GRAYED, 11, "&Second");
  AppendMenuA(menu, MF_STRING, 12, "&Third");
  auto choose = [&] { return TrackPopupMenu(menu, TPM_RETURNCMD, 300, 300, 0, window, nullptr); };
  // Queued beforehand, since choose() returns when the menu is closed. The keys go to First, past
  // the separator to Second, which refuses, and on to Third: 12.
  key(VK_DOWN);
  key(VK_DOWN);
  key(VK_RETURN);  // greyed: the menu stays
  key(VK_DOWN);
  key(VK_RETURN);
  EXPECT_EQ(choose(), 12);
  key('F');
  EXPECT_EQ(choose(), 10);
  // Taken for letters, these would choose First or Third; the menu has to ignore them until Escape
  // ends it with 0.
  key('f');  // the code of 6 on the number pad
  key('t');  // and of F5
  key(VK_ESCAPE);
  EXPECT_EQ(choose(), 0);
  EXPECT_EQ(GetActiveWindow(), window);
  DestroyMenu(menu);
}
