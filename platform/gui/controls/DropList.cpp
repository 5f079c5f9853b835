/*
 * Shows an owner's rows in a popup window, with a mark that moves apart from the owner's own
 * selection until a row is chosen. openDropList() passes the owner as the creation parameter,
 * WM_CREATE stores it, and rows are read through it from then on. The list holds the mouse capture
 * while open, so presses elsewhere reach it as well and make the owner leave.
 */
#include "platform/gui/controls/DropList.h"

#include "platform/gui/controls/RowList.h"

namespace platform {
namespace {

class DropList : public RowList {
  const Rows& rows() const override { return owner_->rows(); }
  int marked() const override { return marked_; }

  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_CREATE) {
      owner_ = static_cast<DropOwner*>(reinterpret_cast<CREATESTRUCTA*>(lParam)->lpCreateParams);
      SendMessageA(window_, WM_SETFONT, reinterpret_cast<WPARAM>(owner_->listFont()), FALSE);
      mark(rows().selected());
      return 0;
    }
    // Messages such as WM_NCCREATE come before WM_CREATE, when rows() would still go through a
    // null owner.
    if (!owner_) return Control::answer(message, wParam, lParam);
    if (scroller_.take(window_, message, wParam, lParam)) {
      // When the scroller has dealt with a release, the list takes the capture again; without it,
      // presses beside the list would go to other windows.
      if (message == WM_LBUTTONUP) SetCapture(window_);
      return 0;
    }
    switch (message) {
      case WM_MOUSEACTIVATE:
        return MA_NOACTIVATE;
      case WM_MOUSEMOVE:
        if (int row = rowAt(pointOf(lParam)); row >= 0 && row != marked_) mark(row);
        return 0;
      case WM_LBUTTONDOWN:
      case WM_LBUTTONDBLCLK:
        if (!contains(area(), pointOf(lParam))) pressedBeside(pointOf(lParam));
        return 0;
      case WM_LBUTTONUP:
        // The release chooses, not the press, so a row can still be changed by dragging.
        if (int row = rowAt(pointOf(lParam)); row >= 0) owner_->choose(row);
        return 0;
      case WM_KEYDOWN:
        if (auto row = rowByKey(static_cast<int>(wParam), marked_, rows().count(), page())) mark(*row);
        return 0;
      case WM_CHAR: {
        char letter = static_cast<char>(wParam);
        if (int row = rows().find({&letter, 1}, marked_, false); row >= 0) mark(row);
        return 0;
      }
      case LB_GETCURSEL:
        return marked_;
      case LB_GETCOUNT:
      case LB_GETTEXTLEN:
      case LB_GETTEXT:
        return *owner_->rows().answer(message, wParam, lParam, false);
    }
    return RowList::answer(message, wParam, lParam);
  }

  void mark(int row) {
    marked_ = row;
    arrange(row);
  }

  // It closes the list, and counts where it lands, if that is in the same window.
  void pressedBeside(POINT point) {
    // What is needed of this window is read before leave(), where the owner may destroy it.
    ClientToScreen(window_, &point);
    HWND top = GetWindow(window_, GW_OWNER), button = owner_->dropButton();
    owner_->leave();
    HWND below = WindowFromPoint(point);
    // The button is left out because the press would open the list again.
    if (!below || below == button || (below != top && !IsChild(top, below))) return;
    ScreenToClient(below, &point);
    PostMessageA(below, WM_LBUTTONDOWN, MK_LBUTTON, MAKELONG(point.x, point.y));
  }

  DropOwner* owner_ = nullptr;
  int marked_ = -1;
};

}  // namespace

std::shared_ptr<Control> makeDropList() {
  return std::make_shared<DropList>();
}

HWND openDropList(DropOwner& owner, HWND window, const RECT& place) {
  // A popup is owned by a top-level window, so this climbs out of the child windows.
  HWND top = window;
  while (GetWindowLongA(top, GWL_STYLE) & LONG{WS_CHILD}) top = GetParent(top);
  HWND list = CreateWindowExA(WS_EX_TOOLWINDOW | WS_EX_TOPMOST | WS_EX_NOACTIVATE, "ComboLBox", nullptr,
                              WS_POPUP | WS_BORDER, place.left, place.top, place.right - place.left,
                              place.bottom - place.top, top, nullptr, nullptr, &owner);
  // Shown without activation, so the focus stays with the owner.
  SetWindowPos(list, nullptr, 0, 0, 0, 0,
               SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_SHOWWINDOW);
  SetCapture(list);
  return list;
}

}  // namespace platform
