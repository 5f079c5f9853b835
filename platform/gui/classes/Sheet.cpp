/*
 * Runs the system's property sheets with window objects for the sheet and its pages. run() has
 * each page describe itself, completes the header and calls PropertySheetA(), while NextWindow and
 * expectWindow() tie the new windows to their objects. From then on the sheet's notifications
 * arrive in the page's OnNotify(), which turns them into virtual calls and translates the answers.
 * DoModal() and Create() set m_bModeless before they call run(), since commands and EndDialog()
 * depend on it.
 */
#include "platform/include/afxdlgs/sheet.h"

#include <algorithm>

#include "platform/gui/classes/Centred.h"
#include "platform/gui/classes/MessageFrame.h"

IMPLEMENT_DYNCREATE(CPropertyPage, CDialog)
IMPLEMENT_DYNAMIC(CPropertySheet, CWnd)

// ---- pages ------------------------------------------------------------------------------------------------

CPropertyPage::CPropertyPage(UINT id, UINT captionId) : CDialog(id) {
  if (captionId) m_strCaption.LoadString(captionId);
}

// Makes a new handle at each call, because the system destroys a page's handle together with its
// sheet. This is what lets the same page object be shown again.
HPROPSHEETPAGE CPropertyPage::describe() {
  m_psp.dwSize = sizeof m_psp;
  m_psp.dwFlags |= PSP_USECALLBACK;
  m_psp.hInstance = AfxFindResourceHandle(m_lpszTemplateName, RT_DIALOG);
  m_psp.pszTemplate = m_lpszTemplateName;
  m_psp.lParam = reinterpret_cast<LPARAM>(this);
  m_psp.pfnCallback = [](HWND, UINT message, PROPSHEETPAGEA* page) -> UINT {
    // The system makes a page's window only when the page is first needed, perhaps long after the
    // sheet has opened, so the object is announced at this moment.
    if (message == PSPCB_CREATE) expectWindow(*reinterpret_cast<CPropertyPage*>(page->lParam));
    // Zero would keep the page from being created.
    return TRUE;
  };
  if (!m_strCaption.IsEmpty()) {
    m_psp.dwFlags |= PSP_USETITLE;
    m_psp.pszTitle = m_strCaption;
  }
  return CreatePropertySheetPageA(&m_psp);
}

void CPropertyPage::SetModified(BOOL changed) {
  if (CWnd* sheet = m_hWnd ? GetParent() : nullptr)
    sheet->SendMessage(changed ? PSM_CHANGED : PSM_UNCHANGED, reinterpret_cast<WPARAM>(m_hWnd));
}

BOOL CPropertyPage::OnApply() {
  OnOK();
  return TRUE;
}

/// Its sheet looks after the keyboard.
BOOL CPropertyPage::PreTranslateMessage(MSG* message) {
  return CWnd::PreTranslateMessage(message);
}

BOOL CPropertyPage::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) {
  auto& header = *reinterpret_cast<NMHDR*>(lParam);
  // Only the sheet speaks for the page's life. Reports of the page's own controls take the usual
  // way.
  if (header.hwndFrom != ::GetParent(m_hWnd)) return CDialog::OnNotify(wParam, lParam, result);
  switch (header.code) {
    // With -1 the page refuses to become active.
    case PSN_SETACTIVE:
      *result = OnSetActive() ? 0 : -1;
      break;
    // The sense is reversed: a result other than 0 holds the page, so TRUE from OnKillActive()
    // becomes 0.
    case PSN_KILLACTIVE:
      *result = !OnKillActive();
      break;
    // A refusal keeps the sheet open and this page in front.
    case PSN_APPLY:
      *result = OnApply() ? PSNRET_NOERROR : PSNRET_INVALID_NOCHANGEPAGE;
      break;
    case PSN_RESET:
      OnReset();
      break;
    default:
      return CDialog::OnNotify(wParam, lParam, result);
  }
  return TRUE;
}

BEGIN_MESSAGE_MAP(CPropertyPage, CDialog)
END_MESSAGE_MAP()

// ---- sheets -----------------------------------------------------------------------------------------------

CPropertySheet::CPropertySheet(UINT captionId, CWnd* parent, UINT firstPage)
    : CPropertySheet(LPCSTR{}, parent, firstPage) {
  m_strCaption.LoadString(captionId);
}
CPropertySheet::CPropertySheet(LPCSTR caption, CWnd* parent, UINT firstPage)
    : m_strCaption(caption), m_pParentWnd(parent) {
  m_psh.dwSize = sizeof m_psh;
  m_psh.nStartPage = firstPage;
}

INT_PTR CPropertySheet::run(CWnd* parent, DWORD flags, PFNPROPSHEETCALLBACK callback) {
  std::vector<HPROPSHEETPAGE> pages;
  // The order of the pages is also the numbering that nStartPage and SetActivePage() use.
  for (CPropertyPage* page : m_pages) pages.push_back(page->describe());
  m_psh.hwndParent = parent ? parent->m_hWnd : nullptr;
  m_psh.hInstance = AfxGetResourceHandle();
  m_psh.pszCaption = m_strCaption;
  m_psh.nPages = static_cast<UINT>(pages.size());
  // The flags, pages and callback of one run go into a copy. Otherwise PSH_MODELESS from Create()
  // would still be set in a later DoModal().
  PROPSHEETHEADERA header = m_psh;
  header.dwFlags |= flags;
  header.phpage = pages.data();
  header.pfnCallback = callback;
  // Must exist before the call below, in which the sheet's window is made.
  NextWindow own(*this);
  return PropertySheetA(&header);
}

INT_PTR CPropertySheet::DoModal() {
  m_bModeless = FALSE;
  INT_PTR result = run(GetSafeOwner(m_pParentWnd), PSH_DEFAULT, nullptr);
  // The system reports a cancelled sheet as 0, and callers expect IDCANCEL. A failure, -1, is
  // passed on.
  return result ? result : IDCANCEL;
}

BOOL CPropertySheet::Create(CWnd* parent, DWORD style, DWORD extendedStyle) {
  static thread_local DLGTEMPLATE wanted;  // the callback knows nothing of the sheet
  constexpr DWORD kUsual = WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_VISIBLE | DS_MODALFRAME | DS_CONTEXTHELP;
  // A style of -1 asks for the usual one.
  wanted.style = style == static_cast<DWORD>(-1) ? kUsual : style;
  wanted.dwExtendedStyle = extendedStyle;
  m_bModeless = TRUE;
  auto setStyle = [](HWND, UINT message, LPARAM lParam) -> int {
    // Sent before the sheet's window exists, with the template it will be made from, so the styles
    // can still be changed.
    if (message != PSCB_PRECREATE) return 0;
    auto& sheet = *reinterpret_cast<DLGTEMPLATE*>(lParam);
    sheet.style = wanted.style;
    sheet.dwExtendedStyle = wanted.dwExtendedStyle;
    return 0;
  };
  INT_PTR sheet = run(parent, PSH_MODELESS | PSH_USECALLBACK, setStyle);
  // A modeless sheet returns its window handle, so both 0 and -1 mean failure.
  return sheet != 0 && sheet != -1;
}

// A modeless sheet has no modal loop that could return the result, so its window is destroyed and
// the result is dropped.
void CPropertySheet::EndDialog(int result) {
  if (m_bModeless)
    DestroyWindow();
  else
    ::EndDialog(m_hWnd, result);
}

LRESULT CPropertySheet::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message != WM_INITDIALOG) return CWnd::WindowProc(message, wParam, lParam);
  // Unless the sheet is stacked, its tabs stay in one row.
  if (CTabCtrl* tabs = GetTabControl(); tabs && !m_bStacked) tabs->ModifyStyle(TCS_MULTILINE, 0);
  return startCentred(*this, [this] { return OnInitDialog(); });
}

/// A modeless sheet that has ended by its buttons waits to be destroyed.
BOOL CPropertySheet::OnCommand(WPARAM wParam, LPARAM lParam) {
  if (CWnd::OnCommand(wParam, lParam)) return TRUE;
  // Default() may end the sheet, and its object may go with it, so what is needed afterwards is
  // copied first.
  HWND window = m_hWnd;
  bool isModeless = m_bModeless;
  Default();
  bool ends = LOWORD(wParam) == IDOK || LOWORD(wParam) == IDCANCEL;
  // The sheet has no current page once it has ended. If a page refuses OK, there still is one, and
  // the window stays.
  if (isModeless && ends && IsWindow(window) && !SendMessageA(window, PSM_GETCURRENTPAGEHWND, 0, 0))
    ::DestroyWindow(window);
  return TRUE;
}

/// Knows Ctrl+Tab and its like, and all other keys of dialogs.
BOOL CPropertySheet::PreTranslateMessage(MSG* message) {
  bool isKey = message->message >= WM_KEYFIRST && message->message <= WM_KEYLAST;
  // Messages other than keys are never offered to the sheet here.
  return isKey && SendMessage(PSM_ISDIALOGMESSAGE, 0, reinterpret_cast<LPARAM>(message)) != 0;
}

int CPropertySheet::GetPageIndex(CPropertyPage* page) const {
  auto found = std::ranges::find(m_pages, page);
  return found == m_pages.end() ? -1 : static_cast<int>(found - m_pages.begin());
}

CTabCtrl* CPropertySheet::GetTabControl() const {
  auto tabs = reinterpret_cast<HWND>(SendMessage(PSM_GETTABCONTROL));
  // The tab control gets its object at the first request, and later calls reuse it.
  if (tabs && !tabs_.m_hWnd) tabs_.SubclassWindow(tabs);
  return tabs ? &tabs_ : nullptr;
}
int CPropertySheet::GetActiveIndex() const {
  CTabCtrl* tabs = GetTabControl();
  // Before there is a window, the page it would start with counts as active.
  return tabs ? tabs->GetCurSel() : static_cast<int>(m_psh.nStartPage);
}
CPropertyPage* CPropertySheet::GetActivePage() const {
  // The index can be -1 when no tab is selected.
  int index = GetActiveIndex();
  return index >= 0 && index < GetPageCount() ? GetPage(index) : nullptr;
}
BOOL CPropertySheet::SetActivePage(int index) {
  if (index < 0 || index >= GetPageCount()) return FALSE;
  // With a window the system changes the page, and the current page may refuse. Without one, only
  // the start page is noted.
  if (m_hWnd) return SendMessage(PSM_SETCURSEL, static_cast<WPARAM>(index)) != 0;
  m_psh.nStartPage = static_cast<UINT>(index);
  return TRUE;
}

void CPropertySheet::SetTitle(LPCSTR text, UINT style) {
  m_strCaption = text;
  // Takes over just this one bit, so the other flags of the sheet survive.
  m_psh.dwFlags = (m_psh.dwFlags & ~PSH_PROPTITLE) | (style & PSH_PROPTITLE);
  if (m_hWnd) SendMessage(PSM_SETTITLE, style, reinterpret_cast<LPARAM>(text));
}

BEGIN_MESSAGE_MAP(CPropertySheet, CWnd)
END_MESSAGE_MAP()
