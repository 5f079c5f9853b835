/*
 * Shows rows of text of which one can be selected, by mouse, key, letter or message. Messages go
 * first to the scroller, then to rows_, which holds the texts and the selection, then to the input
 * handling, and what is left goes to RowList. Selections made by the user are reported to the
 * parent; those made by messages are just shown. The height is rounded to whole rows in
 * WM_WINDOWPOSCHANGING, so whatever changes the size passes through there.
 */
#include "platform/gui/controls/RowList.h"

namespace platform {
namespace {

class ListBox : public RowList {
  Frame frame() const override { return Frame::kField; }
  const Rows& rows() const override { return rows_; }

  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (scroller_.take(window_, message, wParam, lParam)) return 0;
    if (auto result = rows_.answer(message, wParam, lParam, has(LBS_SORT))) {
      // Any message that rows_ answers may have changed the rows, so they are arranged anew. The
      // selected row is handed on only when the program has just selected it.
      bool wasSelected = message == LB_SETCURSEL || message == LB_SELECTSTRING;
      arrange(wasSelected ? rows_.selected() : -1);
      return *result;
    }
    if (auto result = answerForInput(message, wParam, lParam)) return *result;
    switch (message) {
      case WM_CREATE:
        // The size given at creation has not been through WM_WINDOWPOSCHANGING; setting it again
        // sends it there.
        resize(reinterpret_cast<CREATESTRUCTA*>(lParam)->cy);
        return 0;
      case WM_WINDOWPOSCHANGING:
        endWithWholeRow(*reinterpret_cast<WINDOWPOS*>(lParam));
        return 0;
      case WM_SETFONT:
        RowList::answer(message, wParam, lParam);
        // Runs after the base class has taken the font, as the rounding needs the new text height.
        // It starts from the wanted height, or the box would shrink with each change of font.
        resize(wanted_);
        return 0;
      case WM_SIZE:
        arrange();
        return 0;
      case WM_GETDLGCODE:
        return DLGC_WANTARROWS | DLGC_WANTCHARS;
      case LB_GETSEL:
        return rows_.selected() == static_cast<int>(wParam);
      case LB_SETTOPINDEX:
        scroller_.moveTo(static_cast<int>(wParam));
        repaint();
        return 0;
    }
    return RowList::answer(message, wParam, lParam);
  }

  Answer answerForInput(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
      case WM_KEYDOWN:
        if (auto row = rowByKey(static_cast<int>(wParam), rows_.selected(), rows_.count(), page()))
          choose(*row);
        break;
      case WM_CHAR: {
        char letter = static_cast<char>(wParam);
        if (int found = rows_.find({&letter, 1}, rows_.selected(), false); found >= 0) choose(found);
        return 0;
      }
      case WM_LBUTTONDOWN:
        if (!hasFocus()) SetFocus(window_);
        // Kept so that the release can compare: a drag that ends on the old row reports nothing,
        // and a longer one reports once.
        before_ = rows_.selected();
        isPressed_ = true;
        SetCapture(window_);
        follow(pointOf(lParam));
        return 0;
      case WM_MOUSEMOVE:
        if (isPressed_) follow(pointOf(lParam));
        return 0;
      case WM_LBUTTONUP:
        if (!isPressed_) return 0;
        // This brings WM_CAPTURECHANGED, which clears isPressed_. Losing the capture to another
        // window ends the drag the same way, but without a report.
        ReleaseCapture();
        if (rows_.selected() != before_) tell(LBN_SELCHANGE);
        return 0;
      case WM_CAPTURECHANGED:
        isPressed_ = false;
        return 0;
      case WM_LBUTTONDBLCLK:
        if (rowAt(pointOf(lParam)) >= 0) tell(LBN_DBLCLK);
        return 0;
      case WM_SETFOCUS:
      case WM_KILLFOCUS:
        repaint();
        tell(message == WM_SETFOCUS ? LBN_SETFOCUS : LBN_KILLFOCUS);
        return 0;
    }
    return std::nullopt;
  }

  void resize(int height) {
    RECT now{};
    GetWindowRect(window_, &now);
    SetWindowPos(window_, nullptr, 0, 0, now.right - now.left, height,
                 SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
  }

  /// No half row at the lower end: the box is a little lower than its program wants it.
  void endWithWholeRow(WINDOWPOS& place) {
    // Without a new size, cy means nothing and must not become the wanted height.
    if (place.flags & SWP_NOSIZE) return;
    wanted_ = place.cy;
    int frame = 2 * look::frameWidth(style(), static_cast<DWORD>(GetWindowLongA(window_, GWL_EXSTYLE)));
    // With 100 wanted, a frame of 4 and text 13 high, 96 / 13 gives 7 rows and a height of 7 * 13
    // + 4 = 95. A box too low for one row keeps its height.
    int rows = (place.cy - frame) / textHeight();
    if (rows > 0 && !has(LBS_NOINTEGRALHEIGHT)) place.cy = rows * textHeight() + frame;
  }

  void tell(WORD what) const {
    // Without LBS_NOTIFY the parent hears nothing at all.
    if (has(LBS_NOTIFY)) report(what);
  }

  void choose(int row) {
    // Choosing the selected row again reports nothing.
    if (row == rows_.selected()) return;
    rows_.select(row);
    arrange(row);
    tell(LBN_SELCHANGE);
  }

  /// The selection goes with the pressed mouse, also beyond the list's ends.
  void follow(POINT point) {
    int row = rowAt(point, true);
    // Changes the selection silently; the report waits for the button's release.
    if (row < 0 || row == rows_.selected()) return;
    rows_.select(row);
    arrange(row);
  }

  Rows rows_;
  bool isPressed_ = false;
  int before_ = -1;
  int wanted_ = 0;  // height
};

}  // namespace

std::shared_ptr<Control> makeListBox() {
  return std::make_shared<ListBox>();
}

}  // namespace platform
