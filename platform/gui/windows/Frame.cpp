/*
 * Paints the frame around a window, tells which part of it lies under a point, and follows the
 * mouse while a caption box is held down. Painting and hit testing both start from a Frame, a copy
 * of the window taken under the lock, so that boxes are found just where they are drawn. Messages
 * are sent and pictures drawn without the lock. A press on the caption or a box ends in
 * WM_SYSCOMMAND, which the window may handle itself.
 */
#include "platform/gui/windows/Frame.h"

#include "platform/gui/look/Look.h"
#include "platform/gui/screen/Front.h"
#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/InputLoop.h"
#include "platform/gui/windows/Menus.h"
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
  HICON icon = nullptr;
  RECT whole{}, caption{};

  // For a window that is gone everything stays empty, so no point lies in `whole` and partAt()
  // answers HTNOWHERE.
  explicit Frame(HWND handle) {
    auto window = findWindow(handle);
    if (!window) return;
    WindowsHold hold;
    style = window->style;
    extendedStyle = window->extendedStyle;
    title = window->title;
    icon = window->icons[ICON_SMALL] ? window->icons[ICON_SMALL] : window->icons[ICON_BIG];
    whole = {0, 0, window->area.width(), window->area.height()};
    if (!hasCaption()) return;
    // The client and static edges are left out of the width, as the caption reaches over them.
    // With a frame of 4, a caption height of 19 and a window 300 wide, the caption is 4, 4, 296,
    // 23.
    int frame = look::frameWidth(style, extendedStyle & ~(WS_EX_CLIENTEDGE | WS_EX_STATICEDGE));
    caption = {frame, frame, whole.right - frame, frame + GetSystemMetrics(SM_CYCAPTION)};
  }
  // WS_CAPTION is two bits, one of them WS_BORDER, so both must be there: a mere border is no
  // caption.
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
    look::caption(dc, frame.caption,
                  {frame.title, frame.style, frame.extendedStyle, isActive, allowsCommand(handle, SC_CLOSE),
                   frame.icon, pressed});
  ReleaseDC(handle, dc);
}

void pressBox(HWND window, CaptionBox box, UINT command) {
  bool isInside = true;
  paint(window, true, box);
  bool isDone = takeInputFor(window, [&](const MSG& message) {
    // The frame is taken anew for each message, since the window may change while the button is
    // held. It is painted again only when the pointer crosses the edge of the box.
    bool isNow = contains(Frame(window).box(box), inWindow(window, message.pt));
    if (isNow != isInside) paint(window, true, isNow ? box : CaptionBox::kNone);
    isInside = isNow;
    return message.message == WM_LBUTTONUP;
  });
  // Messages were served meanwhile, and the window may have ended in one of them.
  if (!IsWindow(window)) return;
  paintFrame(window);
  if (isDone && isInside) SendMessageA(window, WM_SYSCOMMAND, command, 0);
}

}  // namespace

void paintFrame(HWND window) {
  bool isActive;
  {
    WindowsHold hold;
    isActive = attention().active == window && screen::isInFront();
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
    // The boxes lie within the caption, so they have to be tried before it.
    for (auto [box, part] : kBoxes)
      if (contains(frame.box(box), point)) return part;
    return HTCAPTION;
  }
  auto window = findWindow(handle);
  WindowsHold hold;
  return window && clientArea(*window).contains(point) ? HTCLIENT : HTBORDER;
}

void pressPart(HWND window, int part) {
  // SC_MOVE is 0xF010 and HTCAPTION 2: the window gets 0xF012, whose low four bits tell a move by
  // mouse from one by the menu.
  if (part == HTCAPTION) SendMessageA(window, WM_SYSCOMMAND, SC_MOVE | HTCAPTION, 0);
  if (part == HTCLOSE && allowsCommand(window, SC_CLOSE)) pressBox(window, CaptionBox::kClose, SC_CLOSE);
  if (part == HTMINBUTTON) pressBox(window, CaptionBox::kMinimise, SC_MINIMIZE);
  if (part == HTHELP) pressBox(window, CaptionBox::kHelp, SC_CONTEXTHELP);
}

}  // namespace platform
