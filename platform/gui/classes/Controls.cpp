// The controls: what their messages cannot say in one line.

#include "platform/gui/classes/ModuleState.h"
#include "platform/include/afxcmn.h"

IMPLEMENT_DYNCREATE(CStatic, CWnd)
IMPLEMENT_DYNCREATE(CButton, CWnd)
IMPLEMENT_DYNCREATE(CEdit, CWnd)
IMPLEMENT_DYNCREATE(CComboBox, CWnd)
IMPLEMENT_DYNCREATE(CListBox, CWnd)
IMPLEMENT_DYNCREATE(CSpinButtonCtrl, CWnd)
IMPLEMENT_DYNCREATE(CSliderCtrl, CWnd)
IMPLEMENT_DYNCREATE(CProgressCtrl, CWnd)
IMPLEMENT_DYNCREATE(CIPAddressCtrl, CWnd)
IMPLEMENT_DYNCREATE(CAnimateCtrl, CWnd)
IMPLEMENT_DYNCREATE(CTabCtrl, CWnd)
IMPLEMENT_DYNCREATE(CToolTipCtrl, CWnd)
IMPLEMENT_DYNAMIC(CImageList, CObject)

BOOL CStatic::Create(LPCSTR text, DWORD style, const RECT& area, CWnd* parent, UINT id) {
  return CWnd::Create("Static", text, style, area, parent, id);
}
BOOL CButton::Create(LPCSTR text, DWORD style, const RECT& area, CWnd* parent, UINT id) {
  return CWnd::Create("Button", text, style, area, parent, id);
}

#define CREATE(Class, windowClass)                                           \
  BOOL Class::Create(DWORD style, const RECT& area, CWnd* parent, UINT id) { \
    return CWnd::Create(windowClass, nullptr, style, area, parent, id);      \
  }
CREATE(CEdit, "Edit")
CREATE(CComboBox, "ComboBox")
CREATE(CListBox, "ListBox")
CREATE(CSpinButtonCtrl, UPDOWN_CLASSA)
CREATE(CSliderCtrl, TRACKBAR_CLASSA)
CREATE(CProgressCtrl, PROGRESS_CLASSA)
CREATE(CIPAddressCtrl, WC_IPADDRESSA)
CREATE(CAnimateCtrl, ANIMATE_CLASSA)
CREATE(CTabCtrl, WC_TABCONTROLA)
CREATE(CListCtrl, WC_LISTVIEWA)
CREATE(CTreeCtrl, WC_TREEVIEWA)

void CComboBox::GetLBText(int index, CString& text) const {
  int length = std::max(0, GetLBTextLen(index));
  GetLBText(index, text.GetBuffer(length));
  text.ReleaseBuffer(length);
}
void CListBox::GetText(int index, CString& text) const {
  int length = std::max(0, GetTextLen(index));
  GetText(index, text.GetBuffer(length));
  text.ReleaseBuffer(length);
}

BOOL CAnimateCtrl::Open(UINT id) {
  return SearchChain::find([&](HINSTANCE module) {
           return SendMessage(ACM_OPENA, reinterpret_cast<WPARAM>(module), id) != 0;
         }) != nullptr;
}

BOOL CToolTipCtrl::Create(CWnd* parent, DWORD style) {
  return CreateEx(WS_EX_TOPMOST, TOOLTIPS_CLASSA, nullptr, style | WS_POPUP, CRect(), parent, 0);
}

TOOLINFOA CToolTipCtrl::tool(CWnd* window, UINT_PTR id) const {
  TOOLINFOA tool{};
  tool.cbSize = sizeof tool;
  tool.uFlags = id ? 0 : TTF_IDISHWND;
  tool.hwnd = id ? window->m_hWnd : ::GetParent(*window);
  tool.uId = id ? id : reinterpret_cast<UINT_PTR>(window->m_hWnd);
  return tool;
}
BOOL CToolTipCtrl::AddTool(CWnd* window, LPCSTR text, LPCRECT area, UINT_PTR id) {
  TOOLINFOA added = tool(window, id);
  if (area) added.rect = *area;
  added.hinst = AfxGetResourceHandle();
  added.lpszText = text ? const_cast<LPSTR>(text) : LPSTR_TEXTCALLBACKA;
  return SendMessage(TTM_ADDTOOLA, 0, reinterpret_cast<LPARAM>(&added)) != 0;
}
BOOL CToolTipCtrl::AddTool(CWnd* window, UINT textId, LPCRECT area, UINT_PTR id) {
  CString text;
  text.LoadString(textId);
  return AddTool(window, text, area, id);
}
void CToolTipCtrl::DelTool(CWnd* window, UINT_PTR id) {
  TOOLINFOA gone = tool(window, id);
  SendMessage(TTM_DELTOOLA, 0, reinterpret_cast<LPARAM>(&gone));
}
void CToolTipCtrl::UpdateTipText(LPCSTR text, CWnd* window, UINT_PTR id) {
  TOOLINFOA changed = tool(window, id);
  changed.lpszText = const_cast<LPSTR>(text);
  SendMessage(TTM_UPDATETIPTEXTA, 0, reinterpret_cast<LPARAM>(&changed));
}
