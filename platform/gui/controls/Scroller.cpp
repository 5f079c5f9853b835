#include "platform/gui/controls/Scroller.h"

#include <algorithm>

#include "platform/gui/controls/Control.h"

namespace platform {
namespace {

constexpr UINT_PTR kTimer = 0x5C01;
constexpr int kSmallestThumb = 8, kRowsPerNotch = 3;

}  // namespace

void Scroller::set(int count, int visible, bool hasBar) {
  count_ = count;
  hasBar_ = hasBar;
  visible_ = std::max(visible, 1);
  moveTo(first_);
}

void Scroller::moveTo(int first) {
  first_ = std::clamp(first, 0, std::max(count_ - visible_, 0));
}

void Scroller::show(int row) {
  if (row < first_) moveTo(row);
  if (row >= first_ + visible_) moveTo(row - visible_ + 1);
}

RECT Scroller::rest(RECT area) const {
  if (isThere()) area.right -= GetSystemMetrics(SM_CXVSCROLL);
  return area;
}

Scroller::Parts Scroller::parts(const RECT& area) const {
  RECT bar{rest(area).right, area.top, area.right, area.bottom};
  int button = std::min<int>(GetSystemMetrics(SM_CYVSCROLL), (bar.bottom - bar.top) / 2);
  int shaft = bar.bottom - bar.top - 2 * button;
  int size = std::min(std::max(shaft * visible_ / std::max(count_, 1), kSmallestThumb), shaft);
  int top = bar.top + button + (isThere() ? (shaft - size) * first_ / (count_ - visible_) : 0);
  auto slice = [&](int from, int to) { return RECT{bar.left, from, bar.right, to}; };
  return {slice(bar.top, bar.top + button), slice(bar.top + button, top), slice(top, top + size),
          slice(top + size, bar.bottom - button), slice(bar.bottom - button, bar.bottom)};
}

Scroller::Part Scroller::partAt(const Parts& parts, POINT point) {
  if (contains(parts.lineUp, point)) return kLineUp;
  if (contains(parts.pageUp, point)) return kPageUp;
  if (contains(parts.thumb, point)) return kThumb;
  if (contains(parts.pageDown, point)) return kPageDown;
  return contains(parts.lineDown, point) ? kLineDown : kNone;
}

void Scroller::paint(HDC dc, const RECT& area) const {
  if (!isThere()) return;
  Parts all = parts(area);
  auto states = [&](Part part) {
    return pressed_ == part && partAt(all, pointer_) == part ? look::kPressed : look::kPlain;
  };
  look::arrowButton(dc, all.lineUp, look::Way::kUp, states(kLineUp));
  look::scrollShaft(dc, all.pageUp, states(kPageUp));
  look::scrollThumb(dc, all.thumb);
  look::scrollShaft(dc, all.pageDown, states(kPageDown));
  look::arrowButton(dc, all.lineDown, look::Way::kDown, states(kLineDown));
}

bool Scroller::take(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (!isThere()) return false;
  RECT area{};
  GetClientRect(window, &area);
  switch (message) {
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK: {
      Part part = partAt(parts(area), pointOf(lParam));
      if (part == kNone) return false;
      pressed_ = part;
      press(window, pointOf(lParam));
      break;
    }
    case WM_MOUSEMOVE:
      if (pressed_ == kNone) return false;
      pointer_ = pointOf(lParam);
      if (pressed_ == kThumb) drag(area, pointer_.y);
      break;
    case WM_TIMER:
      if (wParam != kTimer) return false;
      SetTimer(window, kTimer, kNextRepeat, nullptr);
      if (partAt(parts(area), pointer_) == pressed_) step();
      break;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
      if (pressed_ == kNone) return false;
      pressed_ = kNone;
      KillTimer(window, kTimer);
      if (message == WM_LBUTTONUP) ReleaseCapture();
      break;
    case WM_MOUSEWHEEL: {
      int turned = static_cast<SHORT>(HIWORD(wParam));
      moveTo(first_ - turned * kRowsPerNotch / WHEEL_DELTA);
      break;
    }
    default:
      return false;
  }
  InvalidateRect(window, nullptr, FALSE);
  return true;
}

void Scroller::press(HWND window, POINT point) {
  RECT area{};
  GetClientRect(window, &area);
  pointer_ = point;
  grip_ = point.y - parts(area).thumb.top;
  SetCapture(window);
  if (pressed_ == kThumb) return;
  step();
  SetTimer(window, kTimer, kFirstRepeat, nullptr);
}

void Scroller::drag(const RECT& area, int y) {
  Parts all = parts(area);
  int way = all.lineDown.top - all.lineUp.bottom - (all.thumb.bottom - all.thumb.top);
  int at = y - grip_ - all.lineUp.bottom;
  if (way > 0) moveTo((at * (count_ - visible_) + way / 2) / way);
}

void Scroller::step() {
  switch (pressed_) {
    case kLineUp:
      return moveTo(first_ - 1);
    case kLineDown:
      return moveTo(first_ + 1);
    case kPageUp:
      return moveTo(first_ - visible_);
    case kPageDown:
      return moveTo(first_ + visible_);
    default:
      return;
  }
}

std::optional<int> rowByKey(int key, int from, int count, int page) {
  int row;
  switch (key) {
    case VK_UP:
    case VK_LEFT:
      row = from - 1;
      break;
    case VK_DOWN:
    case VK_RIGHT:
      row = from + 1;
      break;
    case VK_PRIOR:
      row = from - std::max(page - 1, 1);
      break;
    case VK_NEXT:
      row = from + std::max(page - 1, 1);
      break;
    case VK_HOME:
      row = 0;
      break;
    case VK_END:
      row = count - 1;
      break;
    default:
      return std::nullopt;
  }
  return count > 0 ? std::optional(std::clamp(row, 0, count - 1)) : std::nullopt;
}

}  // namespace platform
