/*
 * Wraps the messages of a tab control, which keeps the tabs and the current index itself; the
 * class stores neither. Each inline call goes through the private send(), which narrows the answer
 * to int, enough for indexes, counts and BOOLs.
 */
#pragma once
#include "../afxwin/window.h"
#include "../commctrl.h"

class AFX_CLASS CTabCtrl : public CWnd {
  DECLARE_DYNCREATE(CTabCtrl)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  int GetItemCount() const { return send(TCM_GETITEMCOUNT); }
  int InsertItem(int index, const TCITEMA* item) { return send(TCM_INSERTITEMA, index, item); }
  // Only the text is marked as valid in the mask, so the zeroed image and data fields are ignored.
  // The cast is needed because the same structure also serves for reading; inserting does not
  // write to the text.
  int InsertItem(int index, LPCSTR text) {
    TCITEMA item{};
    item.mask = TCIF_TEXT;
    item.pszText = const_cast<LPSTR>(text);
    return InsertItem(index, &item);
  }
  BOOL GetItem(int index, TCITEMA* item) const { return send(TCM_GETITEMA, index, item); }
  BOOL SetItem(int index, const TCITEMA* item) { return send(TCM_SETITEMA, index, item); }
  BOOL DeleteItem(int index) { return send(TCM_DELETEITEM, index); }
  BOOL DeleteAllItems() { return send(TCM_DELETEALLITEMS); }
  BOOL GetItemRect(int index, LPRECT area) const { return send(TCM_GETITEMRECT, index, area); }
  int GetCurSel() const { return send(TCM_GETCURSEL); }
  // Answers the index selected before, or -1.
  int SetCurSel(int index) { return send(TCM_SETCURSEL, index); }
  /// TRUE: from a display area to the control around it.
  void AdjustRect(BOOL larger, LPRECT area) const { send(TCM_ADJUSTRECT, larger, area); }

private:
  int send(UINT message, int wParam = 0, const void* lParam = nullptr) const {
    return static_cast<int>(
        SendMessage(message, static_cast<WPARAM>(wParam), reinterpret_cast<LPARAM>(lParam)));
  }
};
