#include "platform/gui/windows/Frame.h"

#include "platform/gui/look/Look.h"
#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/OpenMenu.h"
#include "platform/gui/windows/Place.h"
#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

using look::CaptionBox;

constexpr std::pair<CaptionBox, int> kBoxes[] = {{CaptionBox::kClose, HTCLOSE},
                                                 {CaptionBox::kMinimise, HTMINBUTTON},
                                                 {CaptionBox::kMaximise, HTMAXBUTTON},
                                                 {CaptionBox::kHelp, HTHELP}};

/// A window as its frame is painted.
struct Frame {
  DWORD style = 0, extendedStyle = 0;
  std::string title;
  RECT whole{}, caption{};

  explicit Frame(HWND handle) {
    auto window = findWindow(handle);
    if (!window) return;
    WindowsHold hold;
    style = window->style;
    extendedStyle = window->extendedStyle;
    title = window->title;
    whole = {0, 0, window->area.width(), window->area.height()};
    if (!hasCaption()) return;
    int frame = look::frameWidth(style, extendedStyle & ~(WS_EX_CLIENTEDGE | WS_EX_STATICEDGE));
    caption = {frame, frame, whole.right - frame, frame + GetSystemMetrics(SM_CYCAPTION)};
  }
  bool hasCaption() const { return (style & WS_CAPTION) == WS_CAPTION; }
  RECT box(CaptionBox which) const { return look::captionBox(caption, which, style, extendedStyle); }
};

bool contains(const RECT& area, raster::Point point) {
  return toRect(area).contains(point);
}

raster::Point inWindow(HWND handle, POINT screenPoint) {
  auto window = findWindow(handle);
  WindowsHold hold;
  return window ? raster::Point{screenPoint.x, screenPoint.y} - cornerOnScreen(*window) : raster::Point{};
}

void paint(HWND handle, bool isActive, CaptionBox pressed = CaptionBox::kNone) {
  Frame frame(handle);
  HDC dc = GetWindowDC(handle);
  if (!dc) return;
  look::windowFrame(dc, frame.whole, frame.style, frame.extendedStyle);
  if (frame.hasCaption())
    look::caption(
        dc, frame.caption,
        {frame.title, frame.style, frame.extendedStyle, isActive, allowsCommand(handle, SC_CLOSE), pressed});
  ReleaseDC(handle, dc);
}

/// Serves everybody until the button goes up or the mouse is taken away; `move` hears where the pointer is. False when
/// it was taken away, or the window has gone.
template <class Move>
bool track(HWND window, Move move) {
  if (GetKeyState(VK_LBUTTON) >= 0) return false;
  SetCapture(window);
  MSG message;
  while (GetCapture() == window && GetMessageA(&message, nullptr, 0, 0) > 0) {
    if (message.hwnd != window || message.message < WM_MOUSEFIRST || message.message > WM_MOUSELAST) {
      TranslateMessage(&message);
      DispatchMessageA(&message);
      continue;
    }
    move(message.pt);
    if (message.message != WM_LBUTTONUP) continue;
    ReleaseCapture();
    return true;
  }
  if (message.message == WM_QUIT) PostQuitMessage(static_cast<int>(message.wParam));
  return false;
}

void drag(HWND window) {
  // Where the button went down; the pointer may be far away already.
  const DWORD pressed = GetMessagePos();
  const POINT start{static_cast<SHORT>(LOWORD(pressed)), static_cast<SHORT>(HIWORD(pressed))};
  RECT place;
  if (!GetWindowRect(window, &place)) return;
  bool isMoved = false;
  bool isDone = track(window, [&](POINT now) {
    if (now.x != start.x || now.y != start.y) isMoved = true;
    if (isMoved)
      SetWindowPos(window, nullptr, place.left + now.x - start.x, place.top + now.y - start.y, 0, 0,
                   SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
  });
  if (isDone && !isMoved && IsIconic(window)) SendMessageA(window, WM_SYSCOMMAND, SC_RESTORE, 0);
}

void openSystemMenu(HWND window) {
  auto menu = std::dynamic_pointer_cast<Menu>(findObject(GetSystemMenu(window, FALSE)));
  if (!menu) return;
  RECT place;
  GetWindowRect(window, &place);
  const Frame frame(window);
  UINT chosen = chooseFrom(*menu, {place.left + frame.caption.left, place.top + frame.caption.bottom});
  if (chosen) PostMessageA(window, WM_SYSCOMMAND, chosen, 0);
}

/// The next click asks for help instead of doing anything.
void askWhatIsThis(HWND window) {
  HCURSOR old = SetCursor(LoadCursorA(nullptr, IDC_HELP));
  SetCapture(window);
  MSG message;
  bool isDone = false;
  while (!isDone && GetCapture() == window && GetMessageA(&message, nullptr, 0, 0) > 0) {
    isDone = message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE;
    if (message.message == WM_LBUTTONDOWN) {
      ReleaseCapture();
      askForHelp(WindowFromPoint(message.pt));
      isDone = true;
    } else if (message.message < WM_MOUSEFIRST || message.message > WM_MOUSELAST) {
      DispatchMessageA(&message);
    }
  }
  if (GetCapture() == window) ReleaseCapture();
  SetCursor(old);
}

void pressBox(HWND window, CaptionBox box, UINT command) {
  bool isInside = true;
  paint(window, true, box);
  bool isDone = track(window, [&](POINT now) {
    bool isNow = contains(Frame(window).box(box), inWindow(window, now));
    if (isNow != isInside) paint(window, true, isNow ? box : CaptionBox::kNone);
    isInside = isNow;
  });
  if (!IsWindow(window)) return;
  paintFrame(window);
  if (isDone && isInside) SendMessageA(window, WM_SYSCOMMAND, command, 0);
}

}  // namespace

void paintFrame(HWND window) {
  bool isActive;
  {
    WindowsHold hold;
    isActive = attention().active == window;
  }
  paint(window, isActive);
}

void paintFrame(HWND window, bool isActive) {
  paint(window, isActive);
}

int partAt(HWND handle, POINT screenPoint) {
  Frame frame(handle);
  raster::Point point = inWindow(handle, screenPoint);
  if (!contains(frame.whole, point)) return HTNOWHERE;
  if (frame.hasCaption() && contains(frame.caption, point)) {
    for (auto [box, part] : kBoxes)
      if (contains(frame.box(box), point)) return part;
    return HTCAPTION;
  }
  auto window = findWindow(handle);
  WindowsHold hold;
  return window && clientArea(*window).contains(point) ? HTCLIENT : HTBORDER;
}

void askForHelp(HWND window) {
  HELPINFO help{sizeof(HELPINFO), HELPINFO_WINDOW, GetDlgCtrlID(window), window, 0, {}};
  GetCursorPos(&help.MousePos);
  SendMessageA(window, WM_HELP, 0, reinterpret_cast<LPARAM>(&help));
}

void pressPart(HWND window, int part) {
  if (part == HTCAPTION) SendMessageA(window, WM_SYSCOMMAND, SC_MOVE | HTCAPTION, 0);
  if (part == HTCLOSE && allowsCommand(window, SC_CLOSE)) pressBox(window, CaptionBox::kClose, SC_CLOSE);
  if (part == HTMINBUTTON) pressBox(window, CaptionBox::kMinimise, SC_MINIMIZE);
  if (part == HTHELP) pressBox(window, CaptionBox::kHelp, SC_CONTEXTHELP);
}

void obey(HWND window, UINT command) {
  switch (command & 0xFFF0) {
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
      drag(window);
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
