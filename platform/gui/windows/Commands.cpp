// What people can do with a whole window: WM_SYSCOMMAND.

#include "platform/gui/windows/Frame.h"
#include "platform/gui/windows/InputLoop.h"
#include "platform/gui/windows/OpenMenu.h"
#include "platform/gui/windows/Reach.h"

namespace platform {
namespace {

constexpr int kKeyStep = 10;

void moveTo(HWND window, LONG x, LONG y) {
  RECT now;
  if (!GetWindowRect(window, &now)) return;
  const auto corner = withinReach({x, y, x + now.right - now.left, y + now.bottom - now.top});
  SetWindowPos(window, nullptr, corner.x, corner.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

/// While the left button is down. A minimised window that was only clicked becomes as large as before.
void drag(HWND window) {
  RECT place;
  if (GetKeyState(VK_LBUTTON) >= 0 || !GetWindowRect(window, &place)) return;
  // Where the button went down; the pointer may be far away already.
  const POINT start = pointOf(static_cast<LPARAM>(GetMessagePos()));
  bool isMoved = false;
  bool isDone = takeInputFor(window, [&](const MSG& message) {
    const POINT way{message.pt.x - start.x, message.pt.y - start.y};
    isMoved = isMoved || way.x || way.y;
    if (isMoved) moveTo(window, place.left + way.x, place.top + way.y);
    return message.message == WM_LBUTTONUP;
  });
  if (isDone && !isMoved && IsIconic(window)) SendMessageA(window, WM_SYSCOMMAND, SC_RESTORE, 0);
}

/// By the arrow keys, until Enter or a click; Escape puts it back.
void moveByKeys(HWND window) {
  RECT start;
  if (!GetWindowRect(window, &start)) return;
  POINT place{start.left, start.top};
  takeInputFor(window, [&](const MSG& message) {
    if (message.message == WM_LBUTTONDOWN) return true;
    if (message.message != WM_KEYDOWN) return false;
    if (message.wParam == VK_ESCAPE) place = {start.left, start.top};
    if (message.wParam == VK_LEFT) place.x -= kKeyStep;
    if (message.wParam == VK_RIGHT) place.x += kKeyStep;
    if (message.wParam == VK_UP) place.y -= kKeyStep;
    if (message.wParam == VK_DOWN) place.y += kKeyStep;
    moveTo(window, place.x, place.y);
    return message.wParam == VK_RETURN || message.wParam == VK_ESCAPE;
  });
}

void openSystemMenu(HWND window) {
  auto menu = std::dynamic_pointer_cast<Menu>(findObject(GetSystemMenu(window, FALSE)));
  if (!menu) return;
  POINT corner{};
  ClientToScreen(window, &corner);
  if (UINT chosen = chooseFrom(*menu, corner)) PostMessageA(window, WM_SYSCOMMAND, chosen, 0);
}

/// The next click asks for help instead of doing anything.
void askWhatIsThis(HWND window) {
  HCURSOR old = SetCursor(LoadCursorA(nullptr, IDC_HELP));
  HWND asked = nullptr;
  takeInputFor(window, [&](const MSG& message) {
    if (message.message == WM_LBUTTONDOWN) asked = WindowFromPoint(message.pt);
    return asked || (message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE);
  });
  SetCursor(old);
  if (asked) askForHelp(asked);
}

}  // namespace

void askForHelp(HWND window) {
  HELPINFO help{sizeof(HELPINFO), HELPINFO_WINDOW, GetDlgCtrlID(window), window, 0, {}};
  GetCursorPos(&help.MousePos);
  SendMessageA(window, WM_HELP, 0, reinterpret_cast<LPARAM>(&help));
}

void obey(HWND window, UINT command) {
  constexpr UINT kSource = 0xF;  // what part of the frame it comes from
  switch (command & ~kSource) {
    case SC_CLOSE:
      if (allowsCommand(window, SC_CLOSE)) SendMessageA(window, WM_CLOSE, 0, 0);
      break;
    case SC_MINIMIZE:
      ShowWindow(window, SW_MINIMIZE);
      break;
    case SC_RESTORE:
      ShowWindow(window, SW_RESTORE);
      break;
    case SC_MOVE:
      (command & kSource ? drag : moveByKeys)(window);
      break;
    case SC_KEYMENU:
    case SC_MOUSEMENU:
      openSystemMenu(window);
      break;
    case SC_CONTEXTHELP:
      askWhatIsThis(window);
      break;
  }
}

}  // namespace platform
