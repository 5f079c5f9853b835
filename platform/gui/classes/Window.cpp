/*
 * Joins CWnd objects to system windows and wraps the calls on them. SubclassWindow binds object
 * and handle in WindowTable and puts MessageFrame::procedure in front of the window's own
 * procedure, which is kept in super_; UnsubclassWindow undoes both. CreateEx announces its object
 * through NextWindow while the system makes the window. A window's life ends in OnNcDestroy, which
 * cuts these ties and then calls PostNcDestroy, where an object may delete itself.
 */
#include "platform/gui/classes/MessageFrame.h"
#include "platform/gui/classes/WindowTable.h"
#include "platform/gui/dialogs/Dialog.h"
#include "platform/include/afxwin/exceptions.h"
#include "platform/include/afxwin/thread.h"

IMPLEMENT_DYNCREATE(CWnd, CCmdTarget)
IMPLEMENT_DYNAMIC(CMenu, CObject)

// ---- object and window ------------------------------------------------------------------------------------

CWnd::~CWnd() {
  // DestroyWindow leads to OnNcDestroy, which clears super_, so the second test finds work just
  // when the window could not be destroyed. Wrappers from WindowTable have no super_ and leave
  // their window alone.
  if (super_) DestroyWindow();
  if (super_) UnsubclassWindow();  // another thread's: it stays
}

CWnd* CWnd::FromHandle(HWND window) {
  return WindowTable::get().wrapperOf(window);
}
CWnd* CWnd::FromHandlePermanent(HWND window) {
  return WindowTable::get().objectOf(window);
}

BOOL CWnd::SubclassWindow(HWND window) {
  // One window to an object and one object to a window: a dead handle, an object that already has
  // a handle and a window with an object of its own are refused before anything changes.
  if (!IsWindow(window) || m_hWnd || FromHandlePermanent(window)) return FALSE;
  // Bound first, so that PreSubclassWindow finds m_hWnd set and the table knows the object before
  // the new procedure gets messages.
  WindowTable::get().bind(*this, window);
  PreSubclassWindow();
  super_ = reinterpret_cast<WNDPROC>(
      SetWindowLongPtrA(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(MessageFrame::procedure)));
  return TRUE;
}
BOOL CWnd::SubclassDlgItem(UINT id, CWnd* parent) {
  return SubclassWindow(::GetDlgItem(parent->m_hWnd, static_cast<int>(id)));
}

HWND CWnd::UnsubclassWindow() {
  // Kept for the caller, because release sets m_hWnd to null.
  HWND window = m_hWnd;
  auto own = reinterpret_cast<LONG_PTR>(MessageFrame::procedure);
  // If someone has put another procedure in front since, it stays: writing super_ here would cut
  // it out of the chain.
  if (GetWindowLongPtrA(window, GWLP_WNDPROC) == own)
    SetWindowLongPtrA(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(super_));
  WindowTable::get().release(*this);
  super_ = nullptr;
  return window;
}

BOOL CWnd::Create(LPCSTR className, LPCSTR title, DWORD style, const RECT& area, CWnd* parent, UINT id,
                  LPVOID parameter) {
  return CreateEx(0, className, title, style | WS_CHILD, area, parent, id, parameter);
}
BOOL CWnd::CreateEx(DWORD extendedStyle, LPCSTR className, LPCSTR title, DWORD style, const RECT& area,
                    CWnd* parent, UINT id, LPVOID parameter) {
  // The system wants a size, not a right and bottom edge: left 10 and right 110 give a width of
  // 100. The id travels in the menu parameter, where a child window has its id.
  return CreateEx(extendedStyle, className, title, style, area.left, area.top, area.right - area.left,
                  area.bottom - area.top, parent ? parent->m_hWnd : nullptr,
                  reinterpret_cast<HMENU>(UINT_PTR{id}), parameter);
}
BOOL CWnd::CreateEx(DWORD extendedStyle, LPCSTR className, LPCSTR title, DWORD style, int x, int y, int width,
                    int height, HWND parent, HMENU menuOrId, LPVOID parameter) {
  if (!className) className = AfxRegisterWndClass(CS_DBLCLKS, LoadCursorA(nullptr, IDC_ARROW));
  // Lives until the return, and so covers the messages that the window gets while CreateWindowExA
  // is still running, WM_CREATE among them.
  NextWindow own(*this);
  return CreateWindowExA(extendedStyle, className, title, style, x, y, width, height, parent, menuOrId,
                         AfxGetInstanceHandle(), parameter) != nullptr;
}

BOOL CWnd::DestroyWindow() {
  return m_hWnd && ::DestroyWindow(m_hWnd);
}

void CWnd::OnNcDestroy() {
  // Kept because UnsubclassWindow clears m_hWnd, while forget still needs the handle afterwards.
  HWND window = m_hWnd;
  Default();
  UnsubclassWindow();
  WindowTable::get().forget(window);
  // This ends the loop in CWinThread::Run if the thread's main window is the one that goes.
  if (CWinThread* thread = AfxGetThread(); thread->m_pMainWnd == this) thread->m_pMainWnd = nullptr;
  // Has to be last: an override may delete the object, so no member may be touched after it.
  PostNcDestroy();
}

// The name is made from the arguments, so equal arguments find the class already registered;
// CS_DBLCLKS, which is 8, gives a name that begins "Afx:8:". The returned pointer holds until the
// same thread calls again, as the name is one string per thread.
LPCSTR AfxRegisterWndClass(UINT style, HCURSOR cursor, HBRUSH background, HICON icon) {
  thread_local CString name;
  name.Format("Afx:%x:%p:%p:%p", style, static_cast<void*>(cursor), static_cast<void*>(background),
              static_cast<void*>(icon));
  WNDCLASSA windowClass{};
  if (GetClassInfoA(AfxGetInstanceHandle(), name, &windowClass)) return name;
  windowClass = {};
  windowClass.style = style;
  windowClass.lpfnWndProc = DefWindowProcA;
  windowClass.hInstance = AfxGetInstanceHandle();
  windowClass.hIcon = icon;
  windowClass.hCursor = cursor;
  windowClass.hbrBackground = background;
  windowClass.lpszClassName = name;
  if (!RegisterClassA(&windowClass)) AfxThrowResourceException();
  return name;
}

// ---- tree and place ---------------------------------------------------------------------------------------

CWnd* CWnd::GetTopLevelParent() const {
  // GetParent gives the owner of a popup window, so the climb goes on through owners as well as
  // parents.
  HWND top = m_hWnd;
  while (HWND parent = ::GetParent(top)) top = parent;
  return FromHandle(top);
}

CWnd* CWnd::GetSafeOwner(CWnd* parent) {
  // Without a parent the calling thread's active window is taken. Child windows are climbed out
  // of, since a dialog or message box is to be owned by a top-level window; null stays null.
  HWND owner = parent ? parent->m_hWnd : ::GetActiveWindow();
  while (owner && GetWindowLongA(owner, GWL_STYLE) & WS_CHILD) owner = ::GetParent(owner);
  return FromHandle(owner);
}

void CWnd::CenterWindow(CWnd* over) {
  platform::centreOver(m_hWnd, over ? over->m_hWnd : ::GetParent(m_hWnd));
}

// ---- state ------------------------------------------------------------------------------------------------

BOOL CWnd::modify(int which, DWORD remove, DWORD add, UINT flags) {
  auto style = static_cast<DWORD>(GetWindowLongA(m_hWnd, which));
  // remove is applied before add, so a bit in both ends up set: style 6 with remove 2 and add 1
  // gives 5. An unchanged style returns FALSE and spares the redraw.
  DWORD changed = (style & ~remove) | add;
  if (changed == style) return FALSE;
  SetWindowLongA(m_hWnd, which, static_cast<LONG>(changed));
  if (flags)
    SetWindowPos(nullptr, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | flags);
  return TRUE;
}

void CWnd::GetWindowText(CString& text) const {
  int length = GetWindowTextLength();
  // GetBuffer(length) has room for the terminator too, hence length + 1. ReleaseBuffer then
  // measures what really came.
  GetWindowText(text.GetBuffer(length), length + 1);
  text.ReleaseBuffer();
}
int CWnd::GetDlgItemText(int id, CString& text) const {
  text.Empty();
  // A missing control leaves the text empty and the result 0.
  if (CWnd* control = GetDlgItem(id)) control->GetWindowText(text);
  return text.GetLength();
}

void CWnd::SetFont(CFont* font, BOOL redraw) {
  SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(font ? font->m_hObject : nullptr), redraw);
}

CMenu* CWnd::GetSystemMenu(BOOL revert) const {
  // Reverting throws the window's changed menu away, so there is none to hand out and the result
  // is null.
  if (!revert) return WindowTable::get().systemMenuOf(m_hWnd);
  ::GetSystemMenu(m_hWnd, TRUE);
  return nullptr;
}
