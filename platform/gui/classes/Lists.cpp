// Lists with columns, and trees: their messages take records, which are filled here.

#include "platform/include/afxcmn/lists.h"

IMPLEMENT_DYNCREATE(CListCtrl, CWnd)
IMPLEMENT_DYNCREATE(CTreeCtrl, CWnd)

namespace {

// Sets up a record with everything zero but the mask and the position; callers add the fields that
// their mask names.
LVITEMA item(UINT mask, int row, int column = 0) {
  LVITEMA item{};
  item.mask = mask;
  item.iItem = row;
  item.iSubItem = column;
  return item;
}

// The handle is always marked as valid, because the tree finds the item by it. For a new item it
// is null, and the insertion takes its place from parent and after.
TVITEMA node(UINT mask, HTREEITEM handle) {
  TVITEMA item{};
  item.mask = mask | TVIF_HANDLE;
  item.hItem = handle;
  return item;
}

}  // namespace

int CListCtrl::InsertColumn(int column, LPCSTR title, int format, int width, int subItem) {
  LVCOLUMNA description{};
  // A negative width or subItem means not given: its bit is left out of the mask, so the control
  // ignores the field even though it is set below.
  description.mask = LVCF_TEXT | LVCF_FMT | (width < 0 ? 0 : LVCF_WIDTH) | (subItem < 0 ? 0 : LVCF_SUBITEM);
  description.pszText = const_cast<LPSTR>(title);
  description.fmt = format;
  description.cx = width;
  description.iSubItem = subItem;
  return InsertColumn(column, &description);
}

int CListCtrl::InsertItem(int row, LPCSTR text, int image) {
  LVITEMA added = item(LVIF_TEXT | (image < 0 ? 0 : LVIF_IMAGE), row);
  // The record has no const pointer, but the text is only read when an item is inserted or set.
  added.pszText = const_cast<LPSTR>(text);
  added.iImage = image;
  return InsertItem(&added);
}

BOOL CListCtrl::SetItemText(int row, int column, LPCSTR text) {
  LVITEMA changed = item(LVIF_TEXT, row, column);
  changed.pszText = const_cast<LPSTR>(text);
  return SetItem(&changed);
}
int CListCtrl::GetItemText(int row, int column, LPSTR text, int size) const {
  LVITEMA asked = item(LVIF_TEXT, row, column);
  asked.pszText = text;
  asked.cchTextMax = size;
  return send(LVM_GETITEMTEXTA, row, &asked);
}
CString CListCtrl::GetItemText(int row, int column) const {
  CString text;
  // The control cuts a long text without saying so, so a filled buffer means another try. A text
  // of 200 characters returns 127 for size 128, then 200 for size 256, which is less than 255 and
  // therefore complete.
  for (int size = 128;; size *= 2) {
    int length = GetItemText(row, column, text.GetBuffer(size), size);
    // Comes before the test, because the string has to be in order again before it is returned or
    // asked for a larger buffer.
    text.ReleaseBuffer(length);
    if (length < size - 1) return text;
  }
}

BOOL CListCtrl::SetItemData(int row, DWORD_PTR data) {
  LVITEMA changed = item(LVIF_PARAM, row);
  changed.lParam = static_cast<LPARAM>(data);
  return SetItem(&changed);
}
DWORD_PTR CListCtrl::GetItemData(int row) const {
  LVITEMA asked = item(LVIF_PARAM, row);
  // 0 stands for a failed query as well as for a stored 0.
  return GetItem(&asked) ? static_cast<DWORD_PTR>(asked.lParam) : 0;
}
BOOL CListCtrl::SetItemState(int row, UINT state, UINT mask) {
  LVITEMA changed = item(LVIF_STATE, row);
  changed.state = state;
  // Only the bits in the mask change: LVIS_SELECTED in the mask with a state of 0 deselects the
  // row and leaves its focus alone.
  changed.stateMask = mask;
  return send(LVM_SETITEMSTATE, row, &changed);
}

int CListCtrl::HitTest(POINT point, UINT* flags) const {
  LVHITTESTINFO hit{};
  hit.pt = point;
  int row = HitTest(&hit);
  // Read after the call, which fills the flags in the record; callers that do not need them pass
  // null.
  if (flags) *flags = hit.flags;
  return row;
}

HTREEITEM CTreeCtrl::InsertItem(LPCSTR text, HTREEITEM parent, HTREEITEM after) {
  TVINSERTSTRUCTA added{parent, after, node(TVIF_TEXT, nullptr)};
  added.item.pszText = const_cast<LPSTR>(text);
  return InsertItem(&added);
}
HTREEITEM CTreeCtrl::InsertItem(LPCSTR text, int image, int selectedImage, HTREEITEM parent,
                                HTREEITEM after) {
  TVINSERTSTRUCTA added{parent, after, node(TVIF_TEXT | TVIF_IMAGE | TVIF_SELECTEDIMAGE, nullptr)};
  added.item.pszText = const_cast<LPSTR>(text);
  added.item.iImage = image;
  added.item.iSelectedImage = selectedImage;
  return InsertItem(&added);
}

CString CTreeCtrl::GetItemText(HTREEITEM handle) const {
  // Holds 259 characters and the null; a longer text is cut.
  char text[MAX_PATH] = "";
  TVITEMA asked = node(TVIF_TEXT, handle);
  asked.pszText = text;
  asked.cchTextMax = sizeof text;
  // The buffer is local, so the text is copied into the returned string.
  return GetItem(&asked) ? text : "";
}
BOOL CTreeCtrl::SetItemText(HTREEITEM handle, LPCSTR text) {
  TVITEMA changed = node(TVIF_TEXT, handle);
  changed.pszText = const_cast<LPSTR>(text);
  return SetItem(&changed);
}
DWORD_PTR CTreeCtrl::GetItemData(HTREEITEM handle) const {
  TVITEMA asked = node(TVIF_PARAM, handle);
  // As in the list, 0 may be a stored value or a failed query.
  return GetItem(&asked) ? static_cast<DWORD_PTR>(asked.lParam) : 0;
}
BOOL CTreeCtrl::SetItemData(HTREEITEM handle, DWORD_PTR data) {
  TVITEMA changed = node(TVIF_PARAM, handle);
  changed.lParam = static_cast<LPARAM>(data);
  return SetItem(&changed);
}

HTREEITEM CTreeCtrl::HitTest(POINT point, UINT* flags) const {
  TVHITTESTINFO hit{};
  hit.pt = point;
  HTREEITEM found = HitTest(&hit);
  // The test has written the flags into the record by now, also when the point hits no item and
  // the handle is null.
  if (flags) *flags = hit.flags;
  return found;
}
