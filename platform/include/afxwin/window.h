#pragma once
// Windows. Calls on an object without a window do nothing and answer 0.

#include "message_map.h"
#include "state.h"

class CDataExchange;
class CMenu;

class AFX_CLASS CCmdTarget : public CObject {
  DECLARE_DYNAMIC(CCmdTarget)
public:
  /// Belongs to the module state that is current now.
  explicit CCmdTarget(AFX_MODULE_STATE* state = AfxGetModuleState()) : m_pModuleState(state) {}

  AFX_MODULE_STATE* const m_pModuleState;

protected:
  static const AFX_MSGMAP* GetThisMessageMap();
  virtual const AFX_MSGMAP* GetMessageMap() const;
  /// Calls the first handler for the message, its code and id, from this class up to the base. False without one.
  bool handle(AFX_MESSAGE& message);
};

class AFX_CLASS CWnd : public CCmdTarget {
  DECLARE_DYNCREATE(CWnd)
public:
  CWnd() = default;
  /// Destroys the window. Its last messages find no derived class any more; one whose handlers must see them destroys
  /// the window first, in its own destructor.
  ~CWnd() override;

  // ---- object and window --------------------------------------------------------------------------------

  HWND m_hWnd = nullptr;
  HWND GetSafeHwnd() const { return m_hWnd; }
  operator HWND() const { return m_hWnd; }
  bool operator==(const CWnd& other) const { return m_hWnd == other.m_hWnd; }

  /// The window's object; for windows without one it is made.
  static CWnd* FromHandle(HWND window);
  /// Null for windows without an object of their own.
  static CWnd* FromHandlePermanent(HWND window);
  /// The object takes a window that has none: its messages come here from now on.
  BOOL SubclassWindow(HWND window);
  BOOL SubclassDlgItem(UINT id, CWnd* parent);
  /// Gives it back.
  HWND UnsubclassWindow();
  /// Of the parent or owner, the first window that is no child: who a dialog belongs to.
  static CWnd* GetSafeOwner(CWnd* parent = nullptr);

  /// The object has its window from the very first message on. A null class is one of AfxRegisterWndClass.
  virtual BOOL Create(LPCSTR className, LPCSTR title, DWORD style, const RECT& area, CWnd* parent, UINT id,
                      LPVOID parameter = nullptr);
  BOOL CreateEx(DWORD extendedStyle, LPCSTR className, LPCSTR title, DWORD style, const RECT& area,
                CWnd* parent, UINT id, LPVOID parameter = nullptr);
  BOOL CreateEx(DWORD extendedStyle, LPCSTR className, LPCSTR title, DWORD style, int x, int y, int width,
                int height, HWND parent, HMENU menuOrId, LPVOID parameter = nullptr);
  virtual BOOL DestroyWindow();

  // ---- tree ---------------------------------------------------------------------------------------------

  /// A pop-up's owner.
  CWnd* GetParent() const { return FromHandle(::GetParent(m_hWnd)); }
  CWnd* GetOwner() const { return GetParent(); }
  CWnd* GetTopLevelParent() const;
  CWnd* GetWindow(UINT which) const { return FromHandle(::GetWindow(m_hWnd, which)); }
  CWnd* GetDlgItem(int id) const { return FromHandle(::GetDlgItem(m_hWnd, id)); }
  int GetDlgCtrlID() const { return ::GetDlgCtrlID(m_hWnd); }
  int SetDlgCtrlID(int id) { return static_cast<int>(::SetWindowLongA(m_hWnd, GWL_ID, id)); }
  void BringWindowToTop() { ::BringWindowToTop(m_hWnd); }
  static CWnd* FindWindow(LPCSTR className, LPCSTR title) {
    return FromHandle(::FindWindowA(className, title));
  }
  static CWnd* WindowFromPoint(POINT point) { return FromHandle(::WindowFromPoint(point)); }
  static CWnd* GetDesktopWindow() { return FromHandle(::GetDesktopWindow()); }

  // ---- place --------------------------------------------------------------------------------------------

  /// In place of a window to lie behind.
  struct Place {
    LONG_PTR handle;
  };
  static constexpr Place wndTop{0}, wndBottom{1}, wndTopMost{-1}, wndNoTopMost{-2};
  BOOL SetWindowPos(const Place* place, int x, int y, int width, int height, UINT flags) {
    return ::SetWindowPos(m_hWnd, reinterpret_cast<HWND>(place->handle), x, y, width, height, flags);
  }
  BOOL SetWindowPos(const CWnd* behind, int x, int y, int width, int height, UINT flags) {
    return ::SetWindowPos(m_hWnd, behind->m_hWnd, x, y, width, height, flags);
  }
  BOOL SetWindowPos(std::nullptr_t, int x, int y, int width, int height, UINT flags) {
    return SetWindowPos(&wndTop, x, y, width, height, flags);
  }
  void MoveWindow(int x, int y, int width, int height, BOOL repaint = TRUE) {
    ::MoveWindow(m_hWnd, x, y, width, height, repaint);
  }
  void MoveWindow(LPCRECT area, BOOL repaint = TRUE) {
    MoveWindow(area->left, area->top, area->right - area->left, area->bottom - area->top, repaint);
  }
  void GetWindowRect(LPRECT area) const { ::GetWindowRect(m_hWnd, area); }
  void GetClientRect(LPRECT area) const { ::GetClientRect(m_hWnd, area); }
  void ClientToScreen(LPPOINT point) const { ::ClientToScreen(m_hWnd, point); }
  void ClientToScreen(LPRECT area) const { ::MapWindowPoints(m_hWnd, nullptr, corners(area), 2); }
  void ScreenToClient(LPPOINT point) const { ::ScreenToClient(m_hWnd, point); }
  void ScreenToClient(LPRECT area) const { ::MapWindowPoints(nullptr, m_hWnd, corners(area), 2); }
  void MapWindowPoints(CWnd* to, LPPOINT points, UINT count) const {
    ::MapWindowPoints(m_hWnd, to ? to->m_hWnd : nullptr, points, count);
  }
  void MapWindowPoints(CWnd* to, LPRECT area) const { MapWindowPoints(to, corners(area), 2); }
  /// The window owns the region from now on.
  int SetWindowRgn(HRGN region, BOOL redraw) { return ::SetWindowRgn(m_hWnd, region, redraw); }
  BOOL IsIconic() const { return ::IsIconic(m_hWnd); }
  /// Over another window; without one over the owner, where it shows, else in the middle of the screen. Always on it.
  void CenterWindow(CWnd* over = nullptr);

  // ---- state --------------------------------------------------------------------------------------------

  BOOL ShowWindow(int how) { return ::ShowWindow(m_hWnd, how); }
  BOOL IsWindowVisible() const { return ::IsWindowVisible(m_hWnd); }
  BOOL EnableWindow(BOOL enable = TRUE) { return ::EnableWindow(m_hWnd, enable); }
  BOOL IsWindowEnabled() const { return ::IsWindowEnabled(m_hWnd); }
  DWORD GetStyle() const { return static_cast<DWORD>(::GetWindowLongA(m_hWnd, GWL_STYLE)); }
  DWORD GetExStyle() const { return static_cast<DWORD>(::GetWindowLongA(m_hWnd, GWL_EXSTYLE)); }
  /// FALSE when nothing changes. Flags for SetWindowPos redraw the frame.
  BOOL ModifyStyle(DWORD remove, DWORD add, UINT flags = 0) { return modify(GWL_STYLE, remove, add, flags); }
  BOOL ModifyStyleEx(DWORD remove, DWORD add, UINT flags = 0) {
    return modify(GWL_EXSTYLE, remove, add, flags);
  }
  void SetWindowText(LPCSTR text) { ::SetWindowTextA(m_hWnd, text); }
  void GetWindowText(CString& text) const;
  int GetWindowText(LPSTR text, int size) const { return ::GetWindowTextA(m_hWnd, text, size); }
  int GetWindowTextLength() const { return ::GetWindowTextLengthA(m_hWnd); }
  void SetFont(CFont* font, BOOL redraw = TRUE);
  CFont* GetFont() const { return CFont::FromHandle(reinterpret_cast<HFONT>(SendMessage(WM_GETFONT))); }
  HICON SetIcon(HICON icon, BOOL big) {
    return reinterpret_cast<HICON>(
        SendMessage(WM_SETICON, static_cast<WPARAM>(big), reinterpret_cast<LPARAM>(icon)));
  }
  /// Lives as long as the window. TRUE gives the window its first system menu again, and answers null.
  CMenu* GetSystemMenu(BOOL revert) const;

  CWnd* SetFocus() { return FromHandle(::SetFocus(m_hWnd)); }
  static CWnd* GetFocus() { return FromHandle(::GetFocus()); }
  CWnd* SetActiveWindow() { return FromHandle(::SetActiveWindow(m_hWnd)); }
  static CWnd* GetActiveWindow() { return FromHandle(::GetActiveWindow()); }
  BOOL SetForegroundWindow() { return ::SetForegroundWindow(m_hWnd); }
  CWnd* SetCapture() { return FromHandle(::SetCapture(m_hWnd)); }
  static CWnd* GetCapture() { return FromHandle(::GetCapture()); }
  UINT_PTR SetTimer(UINT_PTR id, UINT milliseconds, TIMERPROC procedure = nullptr) {
    return ::SetTimer(m_hWnd, id, milliseconds, procedure);
  }
  BOOL KillTimer(UINT_PTR id) { return ::KillTimer(m_hWnd, id); }

  // ---- painting -----------------------------------------------------------------------------------------

  /// For ReleaseDC, in the same message.
  CDC* GetDC() { return CDC::FromHandle(::GetDC(m_hWnd)); }
  CDC* GetWindowDC() { return CDC::FromHandle(::GetWindowDC(m_hWnd)); }
  int ReleaseDC(CDC* context) { return ::ReleaseDC(m_hWnd, context->Detach()); }
  CDC* BeginPaint(PAINTSTRUCT* paint) { return CDC::FromHandle(::BeginPaint(m_hWnd, paint)); }
  void EndPaint(PAINTSTRUCT* paint) { ::EndPaint(m_hWnd, paint); }
  void Invalidate(BOOL erase = TRUE) { InvalidateRect(nullptr, erase); }
  void InvalidateRect(LPCRECT area, BOOL erase = TRUE) { ::InvalidateRect(m_hWnd, area, erase); }
  void InvalidateRgn(CRgn* region, BOOL erase = TRUE) {
    ::InvalidateRgn(m_hWnd, region ? static_cast<HRGN>(*region) : nullptr, erase);
  }
  void ValidateRect(LPCRECT area) { ::ValidateRect(m_hWnd, area); }
  void UpdateWindow() { ::UpdateWindow(m_hWnd); }
  BOOL RedrawWindow(LPCRECT area = nullptr, CRgn* region = nullptr,
                    UINT flags = RDW_INVALIDATE | RDW_UPDATENOW | RDW_ERASE) {
    return ::RedrawWindow(m_hWnd, area, region ? static_cast<HRGN>(*region) : nullptr, flags);
  }

  // ---- messages, and calls for dialogs ------------------------------------------------------------------

  LRESULT SendMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
    return ::SendMessageA(m_hWnd, message, wParam, lParam);
  }
  BOOL PostMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
    return m_hWnd && ::PostMessageA(m_hWnd, message, wParam, lParam);
  }
  LRESULT SendDlgItemMessage(int id, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
    return ::SendDlgItemMessageA(m_hWnd, id, message, wParam, lParam);
  }
  /// With this window as its owner.
  int MessageBox(LPCSTR text, LPCSTR caption = nullptr, UINT type = MB_OK) {
    return ::MessageBoxA(m_hWnd, text, caption, type);
  }
  void SetDlgItemText(int id, LPCSTR text) { ::SetDlgItemTextA(m_hWnd, id, text); }
  int GetDlgItemText(int id, LPSTR text, int size) const {
    return static_cast<int>(::GetDlgItemTextA(m_hWnd, id, text, size));
  }
  int GetDlgItemText(int id, CString& text) const;
  void SetDlgItemInt(int id, UINT value, BOOL isSigned = TRUE) {
    ::SetDlgItemInt(m_hWnd, id, value, isSigned);
  }
  void CheckDlgButton(int id, UINT check) { ::CheckDlgButton(m_hWnd, id, check); }
  void CheckRadioButton(int first, int last, int checked) {
    ::CheckRadioButton(m_hWnd, first, last, checked);
  }
  UINT IsDlgButtonChecked(int id) const { return static_cast<UINT>(SendDlgItemMessage(id, BM_GETCHECK)); }
  CWnd* GetNextDlgTabItem(CWnd* control, BOOL previous = FALSE) const {
    return FromHandle(::GetNextDlgTabItem(m_hWnd, control ? control->m_hWnd : nullptr, previous));
  }

  /// Carries values from the members to the controls, or with TRUE the other way: FALSE when one was refused. Meanwhile
  /// the controls' reports are dropped.
  BOOL UpdateData(BOOL saveAndValidate = TRUE);

  // ---- to be overridden ---------------------------------------------------------------------------------

  /// Offered each message for this window and for all that it owns or that lie in it, before it is dispatched. TRUE: it
  /// is dealt with. May change the message.
  virtual BOOL PreTranslateMessage(MSG* message);
  /// For owner-drawn controls, unless the parent draws them.
  virtual void DrawItem(DRAWITEMSTRUCT*) {}
  /// Offers a message to the window that it is for, its parents and their owners, up to `last`; null is the outermost.
  static BOOL WalkPreTranslateTree(HWND last, MSG* message);

protected:
  virtual void DoDataExchange(CDataExchange* exchange);
  /// The object has its window, which has seen no message of its own.
  virtual void PreSubclassWindow() {}
  /// The window is gone. Always the last call: the object may delete itself here.
  virtual void PostNcDestroy() {}

  virtual LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam);
  virtual LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam);
  /// What the window does with the message that is being handled when no class takes it.
  LRESULT Default();
  /// The message that is being handled.
  static const MSG* GetCurrentMessage();
  virtual BOOL OnCommand(WPARAM wParam, LPARAM lParam);
  virtual BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result);
  /// What this control reports to its parent is offered here first: to the reflected entries of its map. TRUE: the
  /// parent does not get it.
  virtual BOOL OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result);

  // Handlers for message maps: they do what the window does by itself.

  afx_msg int OnCreate(CREATESTRUCTA*) { return static_cast<int>(Default()); }
  afx_msg void OnDestroy() { Default(); }
  /// Lets the window go, then calls PostNcDestroy.
  afx_msg void OnNcDestroy();
  afx_msg void OnClose() { Default(); }
  afx_msg void OnPaint() { Default(); }
  afx_msg void OnNcPaint() { Default(); }
  afx_msg BOOL OnEraseBkgnd(CDC*) { return Default() != 0; }
  afx_msg HBRUSH OnCtlColor(CDC*, CWnd*, UINT) { return reinterpret_cast<HBRUSH>(Default()); }
  /// Lets the control draw itself.
  afx_msg void OnDrawItem(int id, DRAWITEMSTRUCT* item);
  afx_msg void OnSysColorChange() { Default(); }
  afx_msg void OnPaletteChanged(CWnd*) { Default(); }
  afx_msg BOOL OnQueryNewPalette() { return Default() != 0; }
  afx_msg void OnSize(UINT, int, int) { Default(); }
  afx_msg void OnMove(int, int) { Default(); }
  afx_msg void OnShowWindow(BOOL, UINT) { Default(); }
  afx_msg void OnEnable(BOOL) { Default(); }
  afx_msg void OnActivate(UINT, CWnd*, BOOL) { Default(); }
  afx_msg BOOL OnNcActivate(BOOL) { return Default() != 0; }
  afx_msg void OnSetFocus(CWnd*) { Default(); }
  afx_msg void OnKillFocus(CWnd*) { Default(); }
  afx_msg void OnTimer(UINT_PTR) { Default(); }
  afx_msg void OnSysCommand(UINT, LPARAM) { Default(); }
  afx_msg BOOL OnHelpInfo(HELPINFO*) { return Default() != 0; }
  afx_msg void OnContextMenu(CWnd*, CPoint) { Default(); }
  afx_msg void OnHScroll(UINT, UINT, CWnd*) { Default(); }
  afx_msg void OnVScroll(UINT, UINT, CWnd*) { Default(); }
  afx_msg UINT OnGetDlgCode() { return static_cast<UINT>(Default()); }
  afx_msg void OnKeyDown(UINT, UINT, UINT) { Default(); }
  afx_msg void OnKeyUp(UINT, UINT, UINT) { Default(); }
  afx_msg void OnSysKeyDown(UINT, UINT, UINT) { Default(); }
  afx_msg void OnChar(UINT, UINT, UINT) { Default(); }
  afx_msg BOOL OnSetCursor(CWnd*, UINT, UINT) { return Default() != 0; }
  afx_msg void OnCaptureChanged(CWnd*) { Default(); }
  afx_msg void OnMouseLeave() { Default(); }
  afx_msg void OnMouseMove(UINT, CPoint) { Default(); }
  afx_msg void OnLButtonDown(UINT, CPoint) { Default(); }
  afx_msg void OnLButtonUp(UINT, CPoint) { Default(); }
  afx_msg void OnLButtonDblClk(UINT, CPoint) { Default(); }
  afx_msg void OnRButtonDown(UINT, CPoint) { Default(); }
  afx_msg void OnRButtonUp(UINT, CPoint) { Default(); }
  afx_msg void OnNcLButtonDown(UINT, CPoint) { Default(); }
  afx_msg void OnNcLButtonUp(UINT, CPoint) { Default(); }

  DECLARE_MESSAGE_MAP()

private:
  friend class WindowTable;
  friend class MessageFrame;

  static LPPOINT corners(LPRECT area) { return reinterpret_cast<LPPOINT>(area); }
  BOOL modify(int which, DWORD remove, DWORD add, UINT flags);
  bool offerToControl(HWND control, UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result);

  WNDPROC super_ = nullptr;  // the window's own procedure, when its messages come here
};

/// The name of a window class for Create: one for each set of arguments.
AFX_CLASS LPCSTR AfxRegisterWndClass(UINT style, HCURSOR cursor = nullptr, HBRUSH background = nullptr,
                                     HICON icon = nullptr);

/// Destroys the menu that it has created.
class AFX_CLASS CMenu : public CObject {
  DECLARE_DYNAMIC(CMenu)
public:
  CMenu() = default;
  ~CMenu() override { DestroyMenu(); }

  BOOL CreatePopupMenu() {
    DestroyMenu();
    m_hMenu = ::CreatePopupMenu();
    return isOwn_ = m_hMenu != nullptr;
  }
  BOOL DestroyMenu() {
    return std::exchange(isOwn_, false) && ::DestroyMenu(std::exchange(m_hMenu, nullptr));
  }
  HMENU GetSafeHmenu() const { return m_hMenu; }

  BOOL AppendMenu(UINT how, UINT_PTR id = 0, LPCSTR text = nullptr) {
    return ::AppendMenuA(m_hMenu, how, id, text);
  }
  BOOL DeleteMenu(UINT item, UINT how) { return ::DeleteMenu(m_hMenu, item, how); }
  UINT EnableMenuItem(UINT item, UINT how) { return static_cast<UINT>(::EnableMenuItem(m_hMenu, item, how)); }
  UINT CheckMenuItem(UINT item, UINT how) { return ::CheckMenuItem(m_hMenu, item, how); }
  /// Returns when the person has chosen: with TPM_RETURNCMD the item.
  BOOL TrackPopupMenu(UINT how, int x, int y, CWnd* window) {
    return ::TrackPopupMenu(m_hMenu, how, x, y, 0, *window, nullptr);
  }

  HMENU m_hMenu = nullptr;

private:
  bool isOwn_ = false;
};
