// What people do in a list view.

#include <algorithm>

#include "platform/gui/controls/ListView.h"

namespace platform {

// Turns mouse, keyboard and focus messages into changes of the rows' state and notifications to
// the parent. A press or key first finds its row; goTo then settles the selection from Ctrl, Shift
// and mark_, the row where a range begins, and moves the focus there. An empty answer means that
// the message may still go on to other handling, as it must after a right click for the default
// procedure to make WM_CONTEXTMENU of it.
Control::Answer ListView::answerForInput(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_LBUTTONDOWN:
    case WM_RBUTTONDOWN:
      press(pointOf(lParam), message == WM_RBUTTONDOWN);
      return 0;
    case WM_LBUTTONUP:
      clicked(NM_CLICK, pointOf(lParam));
      return 0;
    case WM_LBUTTONDBLCLK:
      clicked(NM_DBLCLK, pointOf(lParam));
      return 0;
    case WM_RBUTTONUP:
      clicked(NM_RCLICK, pointOf(lParam));
      break;
    case WM_KEYDOWN: {
      NMLVKEYDOWN pressed{{}, static_cast<WORD>(wParam), 0};
      // The parent hears of the key before it moves anything.
      notify(LVN_KEYDOWN, pressed);
      key(static_cast<int>(wParam));
      break;
    }
    case WM_CHAR:
      search(static_cast<char>(wParam));
      return 0;
    case WM_SETFOCUS:
      // A list that gets the keyboard needs a focused row to start from: the selected one, or else
      // the first.
      if (items_.count() && focused() < 0) setState(std::max(selected(), 0), LVIS_FOCUSED, LVIS_FOCUSED);
      notify(NM_SETFOCUS);
      break;
    case WM_KILLFOCUS:
      notify(NM_KILLFOCUS);
      break;
  }
  return std::nullopt;
}

void ListView::press(POINT point, bool isRight) {
  if (!hasFocus()) SetFocus(window_);
  if (int column = headerAt(point); column >= 0 && !isRight) {
    NMLISTVIEW told{{}, -1, column, 0, 0, 0, point, 0};
    notify(LVN_COLUMNCLICK, told);
    return;
  }
  LVHITTESTINFO question{point, 0, 0, 0};
  int row = hit(question);
  // A press on the box changes the check and leaves selection and focus alone.
  if (row >= 0 && question.flags == LVHT_ONITEMSTATEICON) return toggleCheck(row);
  if (row < 0) return setState(-1, 0, LVIS_SELECTED);
  // A right press on a selected row keeps the whole selection, so that a menu can apply to all of
  // it.
  bool keepsOthers = isRight && items_[row].state & LVIS_SELECTED;
  if (keepsOthers)
    setState(row, LVIS_FOCUSED, LVIS_FOCUSED);
  else
    goTo(row);
}

void ListView::clicked(UINT what, POINT point) const {
  if (headerAt(point) >= 0) return;
  LVHITTESTINFO question{point, 0, 0, 0};
  int row = hit(question);
  // A click beside the rows is told too, with row -1 and data 0, as there is no item to read.
  NMITEMACTIVATE told{{}, row, question.iSubItem, 0, 0, 0, point, row < 0 ? 0 : items_[row].data, 0};
  notify(what, told);
}

void ListView::key(int key) {
  int from = focused();
  if (key == VK_RETURN) notify(NM_RETURN);
  if (key == VK_SPACE && from >= 0) hasChecks() ? toggleCheck(from) : goTo(from);
  auto row = rowByKey(key, from, items_.count(), page());
  // On the spot there is something to do only if the row is not selected yet.
  if (!row || (*row == from && items_[from].state & LVIS_SELECTED)) return;
  goTo(*row);
  scroller_.show(*row);
}

void ListView::search(char letter) {
  char begin[] = {letter, '\0'};
  // The cast matters where char is signed: 0xE4 would be -28 and be dropped as a control
  // character.
  if (static_cast<BYTE>(letter) <= ' ') return;
  // The search starts behind the focused row and wraps round, so the same letter typed again steps
  // through the matches.
  int row = items_.find({LVFI_STRING | LVFI_PARTIAL | LVFI_WRAP, begin, 0, {}, 0}, focused());
  if (row < 0) return;
  goTo(row);
  scroller_.show(row);
}

// A plain choice selects just this row, Ctrl flips it and leaves the others, and Shift selects
// from mark_ to here. With mark_ at 2, Shift and row 5 select 2 to 5 and drop the rest, and mark_
// stays at 2 for the next range.
void ListView::goTo(int row) {
  bool isSingle = has(LVS_SINGLESEL), adds = isHeld(VK_CONTROL) && !isSingle;
  bool extends = isHeld(VK_SHIFT) && !isSingle && mark_ >= 0;
  if (!extends) mark_ = row;
  // Ctrl without Shift skips this loop; Ctrl with Shift does not, so it too drops what lies
  // outside the range.
  for (int i = 0; i < items_.count() && !(adds && !extends); ++i) {
    bool isChosen = extends ? i >= std::min(row, mark_) && i <= std::max(row, mark_) : i == row;
    if (!isChosen) become(i, items_[i].state & ~LVIS_SELECTED);
  }
  // mark_ may lie beyond the end once rows are gone, so the loop also stops at the last row.
  for (int i = std::min(row, mark_); i <= std::max(row, mark_) && items_.has(i); ++i)
    become(i, adds && !extends ? items_[i].state ^ LVIS_SELECTED : items_[i].state | LVIS_SELECTED);
  setState(row, LVIS_FOCUSED, LVIS_FOCUSED);
}

void ListView::toggleCheck(int row) {
  UINT now = items_[row].state & LVIS_STATEIMAGEMASK;
  // A row that has neither box state yet becomes checked.
  setState(row, now == kCheckedBox ? kUncheckedBox : kCheckedBox, LVIS_STATEIMAGEMASK);
}

}  // namespace platform
