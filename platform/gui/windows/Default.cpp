// What becomes of messages that a window leaves to the system.

#include <optional>
#include <utility>

#include "platform/gui/look/Look.h"
#include "platform/gui/windows/Frame.h"
#include "platform/gui/windows/InputLoop.h"
#include "platform/gui/windows/Painting.h"
#include "platform/gui/windows/Pictures.h"
#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

// Null for a top-level window as well as for one that is gone, which is where climb() stops. An
// owner is not a parent here.
HWND parentOf(HWND handle) {
  auto window = findWindow(handle);
  WindowsHold hold;
  return window && window->parent ? window->parent->handle : nullptr;
}

/// What the window itself does not want, its parent may.
LRESULT climb(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  // Goes up one step only. If the parent's procedure hands the message to DefWindowProcA too, it
  // climbs on from there, until a window without a parent answers 0.
  HWND parent = parentOf(window);
  return parent ? SendMessageA(parent, message, wParam, lParam) : 0;
}

LRESULT setText(HWND handle, LPCSTR text) {
  auto window = findWindow(handle);
  if (!window) return FALSE;
  WindowsHold hold;
  window->title = text ? text : "";
  invalidateFrame(*window);
  stageHasChanged();
  return TRUE;
}

// Answers a copy made under the hold, so the text stays whole while another thread sets a new one.
std::string textOf(HWND handle) {
  auto window = findWindow(handle);
  WindowsHold hold;
  return window ? window->title : "";
}

/// Answers the one before.
HICON setIcon(HWND handle, WPARAM which, HICON icon) {
  auto window = findWindow(handle);
  // `which` is an index into the icons, so only 0 and ICON_BIG, which is 1, and nothing above may
  // pass. WPARAM has no sign: the one comparison keeps out -1 too.
  if (!window || which > ICON_BIG) return nullptr;
  WindowsHold hold;
  invalidateFrame(*window);
  return std::exchange(window->icons[which], icon);
}

HICON iconOf(HWND handle, WPARAM which) {
  auto window = findWindow(handle);
  WindowsHold hold;
  return window && which <= ICON_BIG ? window->icons[which] : nullptr;
}

// Empty means that the message is not one of these, and DefWindowProcA asks the next group. An
// answer of 0 is an answer and ends the search.
std::optional<LRESULT> answerForTitle(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_SETTEXT:
      return setText(window, reinterpret_cast<LPCSTR>(lParam));
    case WM_GETTEXT:
      return copyText(textOf(window), reinterpret_cast<LPSTR>(lParam), static_cast<int>(wParam));
    case WM_GETTEXTLENGTH:
      return static_cast<LRESULT>(textOf(window).size());
    case WM_SETICON:
      return reinterpret_cast<LRESULT>(setIcon(window, wParam, reinterpret_cast<HICON>(lParam)));
    case WM_GETICON:
      return reinterpret_cast<LRESULT>(iconOf(window, wParam));
  }
  return std::nullopt;
}

LRESULT setRedraw(HWND handle, bool isOn) {
  auto window = findWindow(handle);
  if (!window) return 0;
  WindowsHold hold;
  // Works through the WS_VISIBLE bit alone; nothing is painted from here when drawing is switched
  // on again.
  window->style = isOn ? window->style | WS_VISIBLE : window->style & ~WS_VISIBLE;
  return 0;
}

LRESULT erase(HWND handle, HDC context) {
  auto window = findWindow(handle);
  HBRUSH brush = window ? window->kind->given.hbrBackground : nullptr;
  // FALSE says that the background is still to be erased, which is so for a class without a brush.
  if (!brush) return FALSE;
  RECT all;
  GetClipBox(context, &all);
  FillRect(context, &all, brush);
  return TRUE;
}

// Draws nothing, but BeginPaint takes away the region that needs painting. Without the pair
// WM_PAINT would come again and again.
LRESULT paint(HWND window) {
  PAINTSTRUCT all;
  BeginPaint(window, &all);
  EndPaint(window, &all);
  return 0;
}

std::optional<LRESULT> answerForPicture(HWND window, UINT message, WPARAM wParam) {
  switch (message) {
    case WM_SETREDRAW:
      return setRedraw(window, wParam);
    case WM_PAINT:
      return paint(window);
    case WM_ERASEBKGND:
      return erase(window, reinterpret_cast<HDC>(wParam));
    case WM_NCPAINT:
      paintFrame(window);
      return 0;
    case WM_NCACTIVATE:
      // Here wParam says whether to look active, while WM_NCPAINT above lets paintFrame find that
      // out. TRUE lets the change go ahead.
      paintFrame(window, wParam);
      return TRUE;
    case WM_CTLCOLORMSGBOX:
    case WM_CTLCOLOREDIT:
    case WM_CTLCOLORLISTBOX:
    case WM_CTLCOLORBTN:
    case WM_CTLCOLORDLG:
    case WM_CTLCOLORSCROLLBAR:
    case WM_CTLCOLORSTATIC:
      return reinterpret_cast<LRESULT>(look::paper(reinterpret_cast<HDC>(wParam), message));
  }
  return std::nullopt;
}

// The parent is asked first: it may show another pointer over all its controls.
LRESULT setCursor(HWND handle, WPARAM wParam, LPARAM lParam) {
  if (HWND parent = parentOf(handle); parent && SendMessageA(parent, WM_SETCURSOR, wParam, lParam))
    return TRUE;
  auto window = findWindow(handle);
  // wParam names the window under the pointer. When a child asks its parent, the parent gets here
  // with the child's handle in wParam and answers FALSE, so the child goes on to set its own
  // pointer.
  if (!window || handle != reinterpret_cast<HWND>(wParam)) return FALSE;
  const bool isInside = LOWORD(static_cast<uintptr_t>(lParam)) == HTCLIENT;
  HCURSOR cursor = isInside ? window->kind->given.hCursor : LoadCursorA(nullptr, IDC_ARROW);
  // A class without a cursor leaves the pointer as it is, for the window to set itself.
  if (!cursor) return FALSE;
  SetCursor(cursor);
  return TRUE;
}

LRESULT pressKey(HWND handle, WPARAM key, LPARAM lParam) {
  const bool isAlt = static_cast<uintptr_t>(lParam) & 0x20000000;
  if (key == VK_F1) askForHelp(handle);
  // GetKeyState is negative while the key is down. The -1 in place of a point tells that the menu
  // was asked for by key and not by mouse.
  if (key == VK_APPS || (key == VK_F10 && GetKeyState(VK_SHIFT) < 0))
    SendMessageA(handle, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(handle), -1);
  if (!isAlt || (key != VK_F4 && key != VK_SPACE)) return 0;
  HWND top = nullptr;
  if (auto window = findWindow(handle)) {
    WindowsHold hold;
    top = topLevelOf(*window).handle;
  }
  // Goes to the top-level window, so Alt+F4 in an edit field closes the whole dialog. It is
  // posted, so the window is not destroyed while it still handles the key.
  PostMessageA(top, WM_SYSCOMMAND, key == VK_F4 ? SC_CLOSE : SC_KEYMENU, 0);
  return 0;
}

std::optional<LRESULT> answerForInput(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_NCHITTEST:
      return partAt(window, pointOf(lParam));
    case WM_SETCURSOR:
      return setCursor(window, wParam, lParam);
    case WM_MOUSEACTIVATE:
      // The parent is checked first because climb() answers 0 without one, and 0 is none of the
      // MA_ values.
      return parentOf(window) ? climb(window, message, wParam, lParam) : MA_ACTIVATE;
    case WM_NCLBUTTONDOWN:
    case WM_NCLBUTTONDBLCLK:
      pressPart(window, static_cast<int>(wParam));
      return 0;
    case WM_NCRBUTTONUP:
      if (wParam == HTCAPTION) PostMessageA(window, WM_SYSCOMMAND, SC_MOUSEMENU, 0);
      return 0;
    case WM_SYSCOMMAND:
      obey(window, static_cast<UINT>(wParam));
      return 0;
    case WM_RBUTTONUP: {
      // The click counts from the client area, WM_CONTEXTMENU from the screen.
      POINT point = pointOf(lParam);
      ClientToScreen(window, &point);
      return SendMessageA(window, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(window),
                          MAKELONG(static_cast<WORD>(point.x), static_cast<WORD>(point.y)));
    }
    case WM_HELP:
      // A dialog that has no help leaves it to its owner.
      if (HWND owner = GetWindow(window, GW_OWNER)) return SendMessageA(owner, message, wParam, lParam);
      return climb(window, message, wParam, lParam);
    case WM_CONTEXTMENU:
    case WM_MOUSEWHEEL:
      return climb(window, message, wParam, lParam);
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
      return pressKey(window, wParam, lParam);
  }
  return std::nullopt;
}

void tellPlace(HWND handle, const WINDOWPOS& place) {
  auto window = findWindow(handle);
  if (!window) return;
  raster::Rect client;
  raster::Point corner;
  bool isMinimised;
  {
    // Both are read once, before either message, and sent without the hold. With the window at
    // 100, 50 and its client area 4, 23 inside, WM_MOVE carries 104, 73.
    WindowsHold hold;
    client = clientArea(*window);
    corner = window->area.corner() + client.corner();
    isMinimised = window->has(WS_MINIMIZE);
  }
  if (!(place.flags & SWP_NOMOVE))
    SendMessageA(handle, WM_MOVE, 0, MAKELONG(static_cast<WORD>(corner.x), static_cast<WORD>(corner.y)));
  if (!(place.flags & SWP_NOSIZE))
    SendMessageA(handle, WM_SIZE, isMinimised ? SIZE_MINIMIZED : SIZE_RESTORED,
                 MAKELONG(static_cast<WORD>(client.width()), static_cast<WORD>(client.height())));
}

}  // namespace
}  // namespace platform

using namespace platform;

// Each group answers or passes on; what none of them knows gets 0.
LRESULT WINAPI DefWindowProcA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (auto result = answerForTitle(window, message, wParam, lParam)) return *result;
  if (auto result = answerForPicture(window, message, wParam)) return *result;
  if (auto result = answerForInput(window, message, wParam, lParam)) return *result;
  switch (message) {
    case WM_NCCREATE:
      // With 0 here CreateWindowExA would end each window that leaves this message to the system.
      return TRUE;
    case WM_CLOSE:
      DestroyWindow(window);
      return 0;
    case WM_WINDOWPOSCHANGED:
      // WM_MOVE and WM_SIZE are made here, so a window that keeps WM_WINDOWPOSCHANGED to itself
      // does not get them from this call.
      tellPlace(window, *reinterpret_cast<const WINDOWPOS*>(lParam));
      return 0;
    default:
      return 0;
  }
}
