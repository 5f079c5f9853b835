/*
 * Owns image list handles and wraps the messages of list views and trees in typed calls. The image
 * list class destroys its handle when the object goes, unless it was detached first. The two
 * controls store no rows, columns or items themselves: each inline call ends in a message to the
 * window, so the window must exist first. They take their pictures as a bare handle out of an
 * image list object. Positions in the selected rows of a list are coded row numbers, while places
 * in a tree are the control's own item handles.
 */
#pragma once
// Lists with columns, trees, and the small pictures of both.

#include "../afxwin/collections.h"
#include "../afxwin/window.h"
#include "../commctrl.h"

class AFX_CLASS CImageList : public CObject {
  DECLARE_DYNAMIC(CImageList)
public:
  CImageList() = default;
  ~CImageList() override { DeleteImageList(); }

  BOOL Create(int width, int height, UINT flags, int count, int growBy) {
    return Attach(::ImageList_Create(width, height, flags, count, growBy));
  }
  // Overwrites the handle without destroying an earlier one, so the object should be empty when
  // this or Create() is called. From here on the object owns the list. A null handle is stored too
  // and answers FALSE, which is how Create() reports failure.
  BOOL Attach(HIMAGELIST list) { return (m_hImageList = list) != nullptr; }
  // Ownership passes to the caller: the member is null afterwards, so the destructor has nothing
  // left to destroy.
  HIMAGELIST Detach() { return std::exchange(m_hImageList, nullptr); }
  // Detach() clears the member before the list is destroyed. A second call, or the destructor
  // after an explicit call, therefore finds null and answers FALSE instead of destroying the same
  // handle twice.
  BOOL DeleteImageList() { return m_hImageList && ::ImageList_Destroy(Detach()); }
  HIMAGELIST GetSafeHandle() const { return m_hImageList; }

  // Pixels of the given colour become the transparent ones. The bitmap pointer is dereferenced at
  // once and must not be null; in the overload with a mask, only the mask may be.
  int Add(CBitmap* pictures, COLORREF transparent) {
    return ::ImageList_AddMasked(m_hImageList, *pictures, transparent);
  }
  int Add(CBitmap* pictures, CBitmap* mask) {
    return ::ImageList_Add(m_hImageList, *pictures, mask ? static_cast<HBITMAP>(*mask) : nullptr);
  }
  int Add(HICON icon) { return ::ImageList_AddIcon(m_hImageList, icon); }
  /// -1 removes all.
  BOOL Remove(int number) { return ::ImageList_Remove(m_hImageList, number); }
  int GetImageCount() const { return ::ImageList_GetImageCount(m_hImageList); }

  HIMAGELIST m_hImageList = nullptr;
};

class AFX_CLASS CListCtrl : public CWnd {
  DECLARE_DYNCREATE(CListCtrl)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  // The 0 in wParam is the mask, and with no mask the given style replaces the whole extended
  // style. To add one flag, combine it with GetExtendedStyle() first.
  DWORD SetExtendedStyle(DWORD style) {
    return static_cast<DWORD>(SendMessage(LVM_SETEXTENDEDLISTVIEWSTYLE, 0, style));
  }
  DWORD GetExtendedStyle() const { return static_cast<DWORD>(SendMessage(LVM_GETEXTENDEDLISTVIEWSTYLE)); }
  // Only the handle is passed on. The image list object still destroys it in its destructor, so it
  // has to outlive the control's use of the pictures. Null takes the pictures away.
  void SetImageList(CImageList* pictures, int which) {
    send(LVM_SETIMAGELIST, which, pictures ? pictures->m_hImageList : nullptr);
  }

  int InsertColumn(int column, const LVCOLUMNA* description) {
    return send(LVM_INSERTCOLUMNA, column, description);
  }
  int InsertColumn(int column, LPCSTR title, int format = LVCFMT_LEFT, int width = -1, int subItem = -1);
  BOOL DeleteColumn(int column) { return send(LVM_DELETECOLUMN, column); }
  /// A width, LVSCW_AUTOSIZE or LVSCW_AUTOSIZE_USEHEADER.
  BOOL SetColumnWidth(int column, int width) {
    return SendMessage(LVM_SETCOLUMNWIDTH, static_cast<WPARAM>(column), width) != 0;
  }
  int GetColumnWidth(int column) const { return send(LVM_GETCOLUMNWIDTH, column); }

  int GetItemCount() const { return send(LVM_GETITEMCOUNT); }
  int InsertItem(const LVITEMA* item) { return send(LVM_INSERTITEMA, 0, item); }
  int InsertItem(int row, LPCSTR text) { return InsertItem(row, text, -1); }
  int InsertItem(int row, LPCSTR text, int image);
  BOOL DeleteItem(int row) { return send(LVM_DELETEITEM, row); }
  BOOL DeleteAllItems() { return send(LVM_DELETEALLITEMS); }
  BOOL GetItem(LVITEMA* item) const { return send(LVM_GETITEMA, 0, item); }
  BOOL SetItem(const LVITEMA* item) { return send(LVM_SETITEMA, 0, item); }
  BOOL SetItemText(int row, int column, LPCSTR text);
  CString GetItemText(int row, int column) const;
  int GetItemText(int row, int column, LPSTR text, int size) const;
  BOOL SetItemData(int row, DWORD_PTR data);
  DWORD_PTR GetItemData(int row) const;
  BOOL SetItemState(int row, UINT state, UINT mask);
  // Only the bits named in the mask are answered, so a result can be compared directly with the
  // expected bits, as GetCheck() does.
  UINT GetItemState(int row, UINT mask) const {
    return static_cast<UINT>(SendMessage(LVM_GETITEMSTATE, static_cast<WPARAM>(row), mask));
  }
  // The state image number stands in bits 12 to 15: 0x2000 is image 2, the ticked box, and 0x1000
  // is image 1, the empty one. A row without a box has 0 there and counts as not checked.
  BOOL GetCheck(int row) const { return GetItemState(row, LVIS_STATEIMAGEMASK) == 0x2000; }
  BOOL SetCheck(int row, BOOL check = TRUE) {
    return SetItemState(row, check ? 0x2000 : 0x1000, LVIS_STATEIMAGEMASK);
  }

  /// The next row behind `after` (-1: from the start) of which the LVNI_ flags hold, or -1.
  int GetNextItem(int after, int flags) const {
    return static_cast<int>(SendMessage(LVM_GETNEXTITEM, static_cast<WPARAM>(after), flags));
  }
  UINT GetSelectedCount() const { return static_cast<UINT>(send(LVM_GETSELECTEDCOUNT)); }
  // Null when no row is selected, because the -1 of a failed search becomes 0 in place().
  POSITION GetFirstSelectedItemPosition() const { return place(GetNextItem(-1, LVNI_SELECTED)); }
  /// The row at the place, which then becomes the next selected one.
  int GetNextSelectedItem(POSITION& position) const {
    int row = static_cast<int>(reinterpret_cast<INT_PTR>(position)) - 1;
    position = place(GetNextItem(row, LVNI_SELECTED));
    return row;
  }
  int GetSelectionMark() const { return send(LVM_GETSELECTIONMARK); }
  int SetSelectionMark(int row) { return static_cast<int>(SendMessage(LVM_SETSELECTIONMARK, 0, row)); }
  int FindItem(const LVFINDINFOA* what, int after = -1) const { return send(LVM_FINDITEMA, after, what); }
  int HitTest(LVHITTESTINFO* point) const { return send(LVM_HITTEST, 0, point); }
  int HitTest(POINT point, UINT* flags = nullptr) const;
  BOOL EnsureVisible(int row, BOOL partialIsEnough) {
    return SendMessage(LVM_ENSUREVISIBLE, static_cast<WPARAM>(row), partialIsEnough) != 0;
  }

private:
  // Narrowing to int suits counts, row numbers and BOOLs, but would cut a pointer-sized result on
  // 64-bit. The pointer is const only so that input and output structures can both be passed;
  // messages such as LVM_GETITEMA write through it.
  int send(UINT message, int wParam = 0, const void* lParam = nullptr) const {
    return static_cast<int>(
        SendMessage(message, static_cast<WPARAM>(wParam), reinterpret_cast<LPARAM>(lParam)));
  }
  // One is added so that row 0 differs from the null that ends a loop. These positions are plain
  // numbers and must never be given to a CList, which would dereference them.
  static POSITION place(int row) { return reinterpret_cast<POSITION>(static_cast<INT_PTR>(row) + 1); }
};

class AFX_CLASS CTreeCtrl : public CWnd {
  DECLARE_DYNCREATE(CTreeCtrl)
public:
  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& area, CWnd* parent, UINT id);

  void SetImageList(CImageList* pictures, int which) {
    send(TVM_SETIMAGELIST, static_cast<WPARAM>(which), pictures ? pictures->m_hImageList : nullptr);
  }
  HTREEITEM InsertItem(const TVINSERTSTRUCTA* item) { return item_(send(TVM_INSERTITEMA, 0, item)); }
  HTREEITEM InsertItem(LPCSTR text, HTREEITEM parent = TVI_ROOT, HTREEITEM after = TVI_LAST);
  HTREEITEM InsertItem(LPCSTR text, int image, int selectedImage, HTREEITEM parent = TVI_ROOT,
                       HTREEITEM after = TVI_LAST);
  BOOL DeleteItem(HTREEITEM item) { return send(TVM_DELETEITEM, 0, item) != 0; }
  // TVI_ROOT stands for the invisible parent of all top-level items, so deleting it empties the
  // tree.
  BOOL DeleteAllItems() { return DeleteItem(TVI_ROOT); }
  BOOL GetItem(TVITEMA* item) const { return send(TVM_GETITEMA, 0, item) != 0; }
  BOOL SetItem(const TVITEMA* item) { return send(TVM_SETITEMA, 0, item) != 0; }
  CString GetItemText(HTREEITEM item) const;
  BOOL SetItemText(HTREEITEM item, LPCSTR text);
  DWORD_PTR GetItemData(HTREEITEM item) const;
  BOOL SetItemData(HTREEITEM item, DWORD_PTR data);

  // The relation travels in wParam and the starting item in lParam. Null comes back when there is
  // no such item, which ends a walk over siblings or parents.
  HTREEITEM GetNextItem(HTREEITEM item, UINT which) const {
    return item_(send(TVM_GETNEXTITEM, which, item));
  }
  HTREEITEM GetRootItem() const { return GetNextItem(nullptr, TVGN_ROOT); }
  HTREEITEM GetChildItem(HTREEITEM item) const { return GetNextItem(item, TVGN_CHILD); }
  HTREEITEM GetNextSiblingItem(HTREEITEM item) const { return GetNextItem(item, TVGN_NEXT); }
  HTREEITEM GetParentItem(HTREEITEM item) const { return GetNextItem(item, TVGN_PARENT); }
  HTREEITEM GetSelectedItem() const { return GetNextItem(nullptr, TVGN_CARET); }
  // Looks for a child that is really in the tree. A branch that is filled only on expanding
  // answers FALSE until its first child is inserted.
  BOOL ItemHasChildren(HTREEITEM item) const { return GetChildItem(item) != nullptr; }
  BOOL SelectItem(HTREEITEM item) { return send(TVM_SELECTITEM, TVGN_CARET, item) != 0; }
  BOOL Expand(HTREEITEM item, UINT how) { return send(TVM_EXPAND, how, item) != 0; }
  BOOL EnsureVisible(HTREEITEM item) { return send(TVM_ENSUREVISIBLE, 0, item) != 0; }
  HTREEITEM HitTest(TVHITTESTINFO* point) const { return item_(send(TVM_HITTEST, 0, point)); }
  HTREEITEM HitTest(POINT point, UINT* flags = nullptr) const;

private:
  // Hands back the full LRESULT, unlike the list's send(), because item handles are as wide as
  // pointers and would not survive a cast to int.
  LRESULT send(UINT message, WPARAM wParam, const void* lParam) const {
    return SendMessage(message, wParam, reinterpret_cast<LPARAM>(lParam));
  }
  static HTREEITEM item_(LRESULT result) { return reinterpret_cast<HTREEITEM>(result); }
};
