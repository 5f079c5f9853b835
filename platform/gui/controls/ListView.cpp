/*
 * Answers the messages of a list view and tells the parent what changes. Each message is offered
 * to the scroller and then to one handler group after another, and the first to give an answer
 * ends the search; the rest falls to a short switch and to Control. The groups share the rows and
 * columns in items_ and the selection mark in mark_, which is kept in step as rows come and go. A
 * parent may change the list while it is being told something, so row numbers are checked again
 * after a notification.
 */
#include "platform/gui/controls/ListView.h"

#include <algorithm>

#include "platform/gui/controls/CopyText.h"

namespace platform {

LRESULT ListView::answer(UINT message, WPARAM wParam, LPARAM lParam) {
  if (scroller_.take(window_, message, wParam, lParam)) return 0;
  // A result of 0 or FALSE still counts as an answer, because only std::nullopt passes the message
  // on to the next group.
  if (auto result = answerForItems(message, wParam, lParam)) return *result;
  if (auto result = answerForStates(message, wParam, lParam)) return *result;
  if (auto result = answerForColumns(message, wParam, lParam)) return *result;
  if (auto result = answerForPlaces(message, wParam, lParam)) return *result;
  if (auto result = answerForInput(message, wParam, lParam)) return *result;
  switch (message) {
    case WM_DESTROY:
      // With LVS_SHAREIMAGELISTS the program keeps its image lists, otherwise they end with the
      // window.
      if (!has(LVS_SHAREIMAGELISTS)) ImageList_Destroy(smallIcons_), ImageList_Destroy(otherIcons_);
      return 0;
    case WM_SIZE:
      arrange();
      return 0;
    case WM_GETDLGCODE:
      return DLGC_WANTARROWS | DLGC_WANTCHARS;
    case LVM_GETIMAGELIST:
      return reinterpret_cast<LRESULT>(wParam == LVSIL_SMALL ? smallIcons_ : otherIcons_);
    case LVM_SETIMAGELIST: {
      auto& list = wParam == LVSIL_SMALL ? smallIcons_ : otherIcons_;
      // The old list is handed back and not destroyed, so from here on it belongs to the caller.
      auto previous = std::exchange(list, reinterpret_cast<HIMAGELIST>(lParam));
      arrange();
      return reinterpret_cast<LRESULT>(previous);
    }
    case LVM_GETEXTENDEDLISTVIEWSTYLE:
      return extendedStyle_;
    case LVM_SETEXTENDEDLISTVIEWSTYLE: {  // wParam says which of them, 0 for all
      // Only bits in which can change: style 0x20 with wParam 0x4 and lParam 0x4 gives 0x24, while
      // wParam 0 replaces the whole style.
      DWORD previous = extendedStyle_, which = wParam ? static_cast<DWORD>(wParam) : ~DWORD{0};
      extendedStyle_ = (previous & ~which) | (static_cast<DWORD>(lParam) & which);
      // Only the step from no check boxes to check boxes resets the rows; setting the style once
      // more keeps the boxes that are checked.
      if (hasChecks() && !(previous & LVS_EX_CHECKBOXES)) setState(-1, kUncheckedBox, LVIS_STATEIMAGEMASK);
      arrange();
      return previous;
    }
  }
  return Control::answer(message, wParam, lParam);
}

Control::Answer ListView::answerForItems(UINT message, WPARAM wParam, LPARAM lParam) {
  auto row = static_cast<int>(wParam);
  auto* record = reinterpret_cast<LVITEMA*>(lParam);
  switch (message) {
    case LVM_GETITEMCOUNT:
      return items_.count();
    case LVM_INSERTITEMA:
      return insert(*record);
    case LVM_SETITEMA:
      if (!items_.has(record->iItem)) return FALSE;
      items_.change(*record);
      if (record->mask & LVIF_STATE) setState(record->iItem, record->state, record->stateMask);
      repaint();
      return TRUE;
    case LVM_GETITEMA:
      if (!items_.has(record->iItem)) return FALSE;
      items_.copy(*record);
      return TRUE;
    case LVM_SETITEMTEXTA: {
      // Sent on as LVM_SETITEMA with LVIF_TEXT alone, so the row check and the repaint of that
      // case serve here too.
      LVITEMA text{LVIF_TEXT, row, record->iSubItem, 0, 0, record->pszText, 0, 0, 0, 0};
      return SendMessageA(window_, LVM_SETITEMA, 0, reinterpret_cast<LPARAM>(&text));
    }
    case LVM_GETITEMTEXTA:
      if (!items_.has(row)) return 0;
      return copyText(items_.text(row, record->iSubItem), record->pszText, record->cchTextMax);
    case LVM_DELETEITEM:
      return remove(row);
    case LVM_DELETEALLITEMS:
      // Told before the rows go, so the parent can still read them.
      notify(LVN_DELETEALLITEMS);
      items_.clear();
      mark_ = -1;
      arrange();
      return TRUE;
    case LVM_FINDITEMA:
      return items_.find(*reinterpret_cast<LVFINDINFOA*>(lParam), row);
    case LVM_SORTITEMS:
      items_.sort(reinterpret_cast<PFNLVCOMPARE>(lParam), static_cast<LPARAM>(wParam));
      repaint();
      return TRUE;
  }
  return std::nullopt;
}

Control::Answer ListView::answerForStates(UINT message, WPARAM wParam, LPARAM lParam) {
  auto row = static_cast<int>(wParam);
  switch (message) {
    case LVM_SETITEMSTATE: {
      auto& wanted = *reinterpret_cast<LVITEMA*>(lParam);
      setState(row, wanted.state, wanted.stateMask);
      return TRUE;
    }
    case LVM_GETITEMSTATE:
      return items_.has(row) ? items_[row].state & static_cast<UINT>(lParam) : 0;
    case LVM_GETNEXTITEM:
      return items_.next(row, static_cast<UINT>(lParam));
    case LVM_GETSELECTEDCOUNT: {
      int count = 0;
      // The search goes on after the row last found and gives a negative number when no more are
      // selected.
      for (int i = selected(); i >= 0; i = items_.next(i, LVNI_SELECTED)) ++count;
      return count;
    }
    case LVM_GETSELECTIONMARK:
      return mark_;
    case LVM_SETSELECTIONMARK:
      return std::exchange(mark_, static_cast<int>(lParam));
  }
  return std::nullopt;
}

Control::Answer ListView::answerForColumns(UINT message, WPARAM wParam, LPARAM lParam) {
  // The column messages have adjacent numbers, so one range check picks them out, and from here on
  // each gets an answer.
  if (message < LVM_GETCOLUMNA || message > LVM_SETCOLUMNWIDTH) return std::nullopt;
  auto& columns = items_.columns;
  auto* record = reinterpret_cast<LVCOLUMNA*>(lParam);
  // A place beyond the end means the end: 100 with one column present becomes 1. The empty column
  // is made before the index check, so inserting and LVM_SETCOLUMNA share the code that fills it.
  if (message == LVM_INSERTCOLUMNA) wParam = std::min(wParam, columns.size());
  if (message == LVM_INSERTCOLUMNA) columns.emplace(columns.begin() + static_cast<int>(wParam));
  if (wParam >= columns.size()) return message == LVM_GETCOLUMNWIDTH ? 0 : FALSE;
  auto& column = columns[wParam];
  switch (message) {
    case LVM_INSERTCOLUMNA:
    case LVM_SETCOLUMNA:
      if (record->mask & LVCF_TEXT) column.title = record->pszText ? record->pszText : "";
      if (record->mask & LVCF_WIDTH) column.width = record->cx;
      if (record->mask & LVCF_FMT) column.format = record->fmt;
      repaint();
      return message == LVM_INSERTCOLUMNA ? static_cast<LRESULT>(wParam) : TRUE;
    case LVM_GETCOLUMNA:
      if (record->mask & LVCF_TEXT) copyText(column.title, record->pszText, record->cchTextMax);
      if (record->mask & LVCF_WIDTH) record->cx = column.width;
      if (record->mask & LVCF_FMT) record->fmt = column.format;
      return TRUE;
    case LVM_DELETECOLUMN:
      columns.erase(columns.begin() + static_cast<int>(wParam));
      repaint();
      return TRUE;
    case LVM_GETCOLUMNWIDTH:
      return column.width;
    case LVM_SETCOLUMNWIDTH:
      // The low word is read with its sign, since the LVSCW_ values for automatic widths are
      // negative.
      setWidth(static_cast<int>(wParam), static_cast<SHORT>(lParam));
      return TRUE;
  }
  return FALSE;
}

int ListView::insert(const LVITEMA& record) {
  // The row comes from items_ and may differ from the one asked for, so everything below uses row
  // and not record.iItem.
  int row = items_.insert(record, style());
  // The mark stays with its row: with the mark at 2, a new row at 1 or 2 moves it to 3.
  if (mark_ >= row) ++mark_;
  // Written directly, so the first empty box sends no LVN_ITEMCHANGED. It comes before setState(),
  // which may then put the record's own state over it.
  if (hasChecks()) items_[row].state = kUncheckedBox;
  arrange();
  if (record.mask & LVIF_STATE) setState(row, record.state, record.stateMask);
  // setState() may have told the parent, who can have removed the row, hence the second look
  // before its data is read.
  NMLISTVIEW told{{}, row, 0, 0, 0, 0, {}, items_.has(row) ? items_[row].data : 0};
  notify(LVN_INSERTITEM, told);
  return row;
}

bool ListView::remove(int row) {
  if (!items_.has(row)) return false;
  NMLISTVIEW told{{}, row, 0, 0, 0, 0, {}, items_[row].data};
  notify(LVN_DELETEITEM, told);
  // The parent has just been told and may have removed rows itself, so the number need not name a
  // row any more.
  if (!items_.has(row)) return true;
  items_.remove(row);
  // With the mark at 5, removing row 3 makes it 4, and removing row 5 makes it -1, which the next
  // line leaves alone.
  if (mark_ == row) mark_ = -1;
  if (mark_ > row) --mark_;
  arrange();
  return true;
}

void ListView::setState(int row, UINT state, UINT mask) {
  for (int i = 0; i < items_.count(); ++i) {
    UINT before = items_[i].state;
    if (row < 0 || i == row) {
      // Bits outside the mask stay: a checked row at 0x2000 given state 3 with mask 3 becomes
      // 0x2003.
      become(i, (before & ~mask) | (state & mask));
    } else {
      // One row alone has the focus, and with LVS_SINGLESEL the selection.
      UINT lost = state & mask & (LVIS_FOCUSED | (has(LVS_SINGLESEL) ? LVIS_SELECTED : 0));
      // Only bits being switched on are taken from the other rows, so clearing a selection
      // disturbs none. Changes are told in row order: when a single selection goes from row 2 to
      // row 1, row 1 gains it before row 2 loses it.
      become(i, before & ~lost);
    }
  }
}

void ListView::become(int row, UINT state) {
  // The row may have gone during an earlier notification of the same setState() loop. An equal
  // state ends here too, so the parent hears of real changes only.
  if (!items_.has(row) || items_[row].state == state) return;
  // Stored before the parent is told, so a parent that asks for the state already reads the new
  // one.
  UINT before = std::exchange(items_[row].state, state);
  repaint();
  NMLISTVIEW told{{}, row, 0, state, before, LVIF_STATE, {}, items_[row].data};
  notify(LVN_ITEMCHANGED, told);
}

std::shared_ptr<Control> makeListView() {
  return std::make_shared<ListView>();
}

}  // namespace platform
