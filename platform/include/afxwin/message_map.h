#pragma once
// Message maps: which member function handles what.
//
//   class AddDialog : public CDialog {               BEGIN_MESSAGE_MAP(AddDialog, CDialog)
//     afx_msg void OnTimer(UINT_PTR id);               ON_WM_TIMER()
//     afx_msg void OnAdd();                            ON_BN_CLICKED(1008, &AddDialog::OnAdd)
//     afx_msg LRESULT OnFound(WPARAM, LPARAM);         ON_MESSAGE(WM_USER + 450, &AddDialog::OnFound)
//     DECLARE_MESSAGE_MAP()                          END_MESSAGE_MAP()
//   };
//
// What a map does not have is looked for in the base's. A reflected entry (..._REFLECT) stands in the class of a
// control: what the control reports to its parent is offered to the control's own object first.
//
// Each entry is a function made from the member pointer, which takes the message apart into the handler's own
// arguments.

#include "dc.h"

class CCmdTarget;

/// What a handler gets its arguments from, and where its answer goes.
struct AFX_MESSAGE {
  UINT message;
  WPARAM wParam;
  LPARAM lParam;
  LRESULT result = 0;

  // Of commands and notifications.
  UINT code = 0;
  UINT id = 0;
};

struct AFX_MSGMAP_ENTRY {
  UINT message;
  UINT code;
  UINT firstId;
  UINT lastId;
  /// False: not handled after all, look further.
  bool (*call)(CCmdTarget* target, AFX_MESSAGE& message);
};

struct AFX_MSGMAP {
  const AFX_MSGMAP* (*base)();  // null ends the search
  const AFX_MSGMAP_ENTRY* entries;
  size_t count;
};

constexpr UINT AFX_REFLECTED = 0x10000;
/// In a map it stands for all seven WM_CTLCOLOR... messages, which tell the kind of control.
constexpr UINT WM_CTLCOLOR = 0x19;
constexpr UINT CTLCOLOR_MSGBOX = 0;
constexpr UINT CTLCOLOR_EDIT = 1;
constexpr UINT CTLCOLOR_LISTBOX = 2;
constexpr UINT CTLCOLOR_BTN = 3;
constexpr UINT CTLCOLOR_DLG = 4;
constexpr UINT CTLCOLOR_SCROLLBAR = 5;
constexpr UINT CTLCOLOR_STATIC = 6;

#define DECLARE_MESSAGE_MAP()                   \
protected:                                      \
  static const AFX_MSGMAP* GetThisMessageMap(); \
  const AFX_MSGMAP* GetMessageMap() const override;

#define BEGIN_MESSAGE_MAP(Class, Base)             \
  const AFX_MSGMAP* Class::GetMessageMap() const { \
    return GetThisMessageMap();                    \
  }                                                \
  const AFX_MSGMAP* Class::GetThisMessageMap() {   \
    using ThisClass = Class;                       \
    using BaseClass = Base;                        \
    static constexpr AFX_MSGMAP_ENTRY entries[] = {
#define END_MESSAGE_MAP()                                                  \
  { 0, 0, 0, 0, afx::none<ThisClass> }                                     \
  }                                                                        \
  ;                                                                        \
  static constexpr AFX_MSGMAP map{&BaseClass::GetThisMessageMap, entries,  \
                                  sizeof(entries) / sizeof(*entries) - 1}; \
  return &map;                                                             \
  }

namespace afx {

template <class Target>
bool none(CCmdTarget*, AFX_MESSAGE&) {
  return false;
}

// The parts of a message.

template <class Type>
Type first(const AFX_MESSAGE& message) {
  if constexpr (std::is_pointer_v<Type>)
    return reinterpret_cast<Type>(message.wParam);
  else
    return static_cast<Type>(message.wParam);
}
template <class Type>
Type second(const AFX_MESSAGE& message) {
  if constexpr (std::is_pointer_v<Type>)
    return reinterpret_cast<Type>(message.lParam);
  else
    return static_cast<Type>(message.lParam);
}
inline UINT firstLow(const AFX_MESSAGE& message) {
  return LOWORD(message.wParam);
}
inline UINT firstHigh(const AFX_MESSAGE& message) {
  return HIWORD(message.wParam);
}
inline int x(const AFX_MESSAGE& message) {
  return CPoint(message.lParam).x;
}
inline int y(const AFX_MESSAGE& message) {
  return CPoint(message.lParam).y;
}
inline UINT secondLow(const AFX_MESSAGE& message) {
  return LOWORD(static_cast<uintptr_t>(message.lParam));
}
inline UINT secondHigh(const AFX_MESSAGE& message) {
  return HIWORD(static_cast<uintptr_t>(message.lParam));
}
inline CPoint point(const AFX_MESSAGE& message) {
  return CPoint(message.lParam);
}
inline CDC* firstDc(const AFX_MESSAGE& message) {
  return CDC::FromHandle(first<HDC>(message));
}
AFX_CLASS CWnd* firstWindow(const AFX_MESSAGE& message);
AFX_CLASS CWnd* secondWindow(const AFX_MESSAGE& message);
inline UINT code(const AFX_MESSAGE& message) {
  return message.code;
}
inline UINT id(const AFX_MESSAGE& message) {
  return message.id;
}
inline LRESULT* result(AFX_MESSAGE& message) {
  return &message.result;
}

/// Calls a member function whose result, if any, answers the message.
template <class Target, auto handler, auto... parts>
bool answer(CCmdTarget* target, AFX_MESSAGE& message) {
  auto call = [&] { return (static_cast<Target*>(target)->*handler)(parts(message)...); };
  using Result = decltype(call());
  if constexpr (std::is_void_v<Result>)
    call();
  else if constexpr (std::is_pointer_v<Result>)
    message.result = reinterpret_cast<LRESULT>(call());
  else
    message.result = static_cast<LRESULT>(call());
  return true;
}

/// Calls one whose result, if any, says whether it has handled the message.
template <class Target, auto handler, auto... parts>
bool offer(CCmdTarget* target, AFX_MESSAGE& message) {
  auto call = [&] { return (static_cast<Target*>(target)->*handler)(parts(message)...); };
  if constexpr (std::is_void_v<decltype(call())>)
    return call(), true;
  else
    return call() != 0;
}

}  // namespace afx

#define AFX_ANSWER(message, handler, ...) \
  {message, 0, 0, 0, afx::answer<ThisClass, handler __VA_OPT__(, ) __VA_ARGS__>},
#define AFX_OFFER(message, code, firstId, lastId, handler, ...) \
  {message, code, firstId, lastId, afx::offer<ThisClass, handler __VA_OPT__(, ) __VA_ARGS__>},

// ---- any message ----------------------------------------------------------------------------------------

/// LRESULT handler(WPARAM, LPARAM)
#define ON_MESSAGE(message, handler) AFX_ANSWER(message, handler, afx::first<WPARAM>, afx::second<LPARAM>)

// ---- commands and reports of controls -------------------------------------------------------------------

/// void handler()
#define ON_CONTROL(code, id, handler) AFX_OFFER(WM_COMMAND, code, id, id, handler)
#define ON_COMMAND(id, handler) ON_CONTROL(0, id, handler)
/// void handler(UINT id)
#define ON_CONTROL_RANGE(code, firstId, lastId, handler) \
  AFX_OFFER(WM_COMMAND, code, firstId, lastId, handler, afx::id)
#define ON_COMMAND_RANGE(firstId, lastId, handler) ON_CONTROL_RANGE(0, firstId, lastId, handler)
/// BOOL handler(UINT id): FALSE looks for others
#define ON_COMMAND_EX(id, handler) AFX_OFFER(WM_COMMAND, 0, id, id, handler, afx::id)

#define ON_BN_CLICKED(id, handler) ON_CONTROL(BN_CLICKED, id, handler)
#define ON_BN_DOUBLECLICKED(id, handler) ON_CONTROL(BN_DOUBLECLICKED, id, handler)
#define ON_BN_SETFOCUS(id, handler) ON_CONTROL(BN_SETFOCUS, id, handler)
#define ON_BN_KILLFOCUS(id, handler) ON_CONTROL(BN_KILLFOCUS, id, handler)
#define ON_STN_CLICKED(id, handler) ON_CONTROL(STN_CLICKED, id, handler)
#define ON_STN_DBLCLK(id, handler) ON_CONTROL(STN_DBLCLK, id, handler)
#define ON_EN_CHANGE(id, handler) ON_CONTROL(EN_CHANGE, id, handler)
#define ON_EN_UPDATE(id, handler) ON_CONTROL(EN_UPDATE, id, handler)
#define ON_EN_SETFOCUS(id, handler) ON_CONTROL(EN_SETFOCUS, id, handler)
#define ON_EN_KILLFOCUS(id, handler) ON_CONTROL(EN_KILLFOCUS, id, handler)
#define ON_LBN_SELCHANGE(id, handler) ON_CONTROL(LBN_SELCHANGE, id, handler)
#define ON_LBN_DBLCLK(id, handler) ON_CONTROL(LBN_DBLCLK, id, handler)
#define ON_CBN_SELCHANGE(id, handler) ON_CONTROL(CBN_SELCHANGE, id, handler)
#define ON_CBN_SELENDOK(id, handler) ON_CONTROL(CBN_SELENDOK, id, handler)
#define ON_CBN_DROPDOWN(id, handler) ON_CONTROL(CBN_DROPDOWN, id, handler)
#define ON_CBN_CLOSEUP(id, handler) ON_CONTROL(CBN_CLOSEUP, id, handler)
#define ON_CBN_SETFOCUS(id, handler) ON_CONTROL(CBN_SETFOCUS, id, handler)
#define ON_CBN_KILLFOCUS(id, handler) ON_CONTROL(CBN_KILLFOCUS, id, handler)

/// void handler(NMHDR*, LRESULT*)
#define ON_NOTIFY(code, id, handler) ON_NOTIFY_CALL(WM_NOTIFY, code, id, id, handler)
#define ON_NOTIFY_CALL(message, code, firstId, lastId, handler) \
  AFX_OFFER(message, code, firstId, lastId, handler, afx::second<NMHDR*>, afx::result)
/// void handler(UINT id, NMHDR*, LRESULT*)
#define ON_NOTIFY_RANGE(code, firstId, lastId, handler) \
  AFX_OFFER(WM_NOTIFY, code, firstId, lastId, handler, afx::id, afx::second<NMHDR*>, afx::result)
/// BOOL handler(UINT id, NMHDR*, LRESULT*): FALSE looks for others
#define ON_NOTIFY_EX(code, id, handler) ON_NOTIFY_RANGE(code, id, id, handler)

// ---- what a control reports, in its own class -----------------------------------------------------------

/// void handler()
#define ON_CONTROL_REFLECT(code, handler) AFX_OFFER(WM_COMMAND | AFX_REFLECTED, code, 0, 0xFFFF, handler)
/// BOOL handler(): FALSE lets the parent have it, too
#define ON_CONTROL_REFLECT_EX(code, handler) ON_CONTROL_REFLECT(code, handler)
/// void handler(NMHDR*, LRESULT*)
#define ON_NOTIFY_REFLECT(code, handler) \
  ON_NOTIFY_CALL(WM_NOTIFY | AFX_REFLECTED, code, 0, 0xFFFFFFFF, handler)
/// BOOL handler(NMHDR*, LRESULT*): FALSE lets the parent have it, too
#define ON_NOTIFY_REFLECT_EX(code, handler) ON_NOTIFY_REFLECT(code, handler)
/// HBRUSH CtlColor(CDC*, UINT): null asks the parent
#define ON_WM_CTLCOLOR_REFLECT() \
  AFX_ANSWER(WM_CTLCOLOR | AFX_REFLECTED, &ThisClass::CtlColor, afx::firstDc, afx::code)
/// void DrawItem(DRAWITEMSTRUCT*)
#define ON_WM_DRAWITEM_REFLECT() \
  AFX_ANSWER(WM_DRAWITEM | AFX_REFLECTED, &ThisClass::DrawItem, afx::second<DRAWITEMSTRUCT*>)
/// void HScroll(UINT code, UINT position)
#define ON_WM_HSCROLL_REFLECT() \
  AFX_ANSWER(WM_HSCROLL | AFX_REFLECTED, &ThisClass::HScroll, afx::firstLow, afx::firstHigh)
#define ON_WM_VSCROLL_REFLECT() \
  AFX_ANSWER(WM_VSCROLL | AFX_REFLECTED, &ThisClass::VScroll, afx::firstLow, afx::firstHigh)

// ---- messages of the system: the handler has the name and the arguments that CWnd gives it --------------

#define AFX_WM(message, name, ...) AFX_ANSWER(message, &ThisClass::name __VA_OPT__(, ) __VA_ARGS__)

#define ON_WM_CREATE() AFX_WM(WM_CREATE, OnCreate, afx::second<CREATESTRUCTA*>)
#define ON_WM_DESTROY() AFX_WM(WM_DESTROY, OnDestroy)
#define ON_WM_NCDESTROY() AFX_WM(WM_NCDESTROY, OnNcDestroy)
#define ON_WM_CLOSE() AFX_WM(WM_CLOSE, OnClose)
#define ON_WM_PAINT() AFX_WM(WM_PAINT, OnPaint)
#define ON_WM_NCPAINT() AFX_WM(WM_NCPAINT, OnNcPaint)
#define ON_WM_ERASEBKGND() AFX_WM(WM_ERASEBKGND, OnEraseBkgnd, afx::firstDc)
#define ON_WM_CTLCOLOR() AFX_WM(WM_CTLCOLOR, OnCtlColor, afx::firstDc, afx::secondWindow, afx::code)
#define ON_WM_DRAWITEM() AFX_WM(WM_DRAWITEM, OnDrawItem, afx::first<int>, afx::second<DRAWITEMSTRUCT*>)
#define ON_WM_SYSCOLORCHANGE() AFX_WM(WM_SYSCOLORCHANGE, OnSysColorChange)
#define ON_WM_PALETTECHANGED() AFX_WM(WM_PALETTECHANGED, OnPaletteChanged, afx::firstWindow)
#define ON_WM_QUERYNEWPALETTE() AFX_WM(WM_QUERYNEWPALETTE, OnQueryNewPalette)
#define ON_WM_SIZE() AFX_WM(WM_SIZE, OnSize, afx::first<UINT>, afx::x, afx::y)
#define ON_WM_MOVE() AFX_WM(WM_MOVE, OnMove, afx::x, afx::y)
#define ON_WM_SHOWWINDOW() AFX_WM(WM_SHOWWINDOW, OnShowWindow, afx::first<BOOL>, afx::second<UINT>)
#define ON_WM_ENABLE() AFX_WM(WM_ENABLE, OnEnable, afx::first<BOOL>)
#define ON_WM_ACTIVATE() AFX_WM(WM_ACTIVATE, OnActivate, afx::firstLow, afx::secondWindow, afx::firstHigh)
#define ON_WM_NCACTIVATE() AFX_WM(WM_NCACTIVATE, OnNcActivate, afx::first<BOOL>)
#define ON_WM_SETFOCUS() AFX_WM(WM_SETFOCUS, OnSetFocus, afx::firstWindow)
#define ON_WM_KILLFOCUS() AFX_WM(WM_KILLFOCUS, OnKillFocus, afx::firstWindow)
#define ON_WM_TIMER() AFX_WM(WM_TIMER, OnTimer, afx::first<UINT_PTR>)
#define ON_WM_SYSCOMMAND() AFX_WM(WM_SYSCOMMAND, OnSysCommand, afx::first<UINT>, afx::second<LPARAM>)
#define ON_WM_HELPINFO() AFX_WM(WM_HELP, OnHelpInfo, afx::second<HELPINFO*>)
#define ON_WM_CONTEXTMENU() AFX_WM(WM_CONTEXTMENU, OnContextMenu, afx::firstWindow, afx::point)
#define ON_WM_HSCROLL() AFX_WM(WM_HSCROLL, OnHScroll, afx::firstLow, afx::firstHigh, afx::secondWindow)
#define ON_WM_VSCROLL() AFX_WM(WM_VSCROLL, OnVScroll, afx::firstLow, afx::firstHigh, afx::secondWindow)
#define ON_WM_GETDLGCODE() AFX_WM(WM_GETDLGCODE, OnGetDlgCode)
#define ON_WM_KEYDOWN() AFX_KEY(WM_KEYDOWN, OnKeyDown)
#define ON_WM_KEYUP() AFX_KEY(WM_KEYUP, OnKeyUp)
#define ON_WM_SYSKEYDOWN() AFX_KEY(WM_SYSKEYDOWN, OnSysKeyDown)
#define ON_WM_CHAR() AFX_KEY(WM_CHAR, OnChar)
#define AFX_KEY(message, name) AFX_WM(message, name, afx::first<UINT>, afx::secondLow, afx::secondHigh)
#define ON_WM_SETCURSOR() AFX_WM(WM_SETCURSOR, OnSetCursor, afx::firstWindow, afx::secondLow, afx::secondHigh)
#define ON_WM_CAPTURECHANGED() AFX_WM(WM_CAPTURECHANGED, OnCaptureChanged, afx::secondWindow)
#define ON_WM_MOUSELEAVE() AFX_WM(WM_MOUSELEAVE, OnMouseLeave)
#define ON_WM_MOUSEMOVE() AFX_MOUSE(WM_MOUSEMOVE, OnMouseMove)
#define ON_WM_LBUTTONDOWN() AFX_MOUSE(WM_LBUTTONDOWN, OnLButtonDown)
#define ON_WM_LBUTTONUP() AFX_MOUSE(WM_LBUTTONUP, OnLButtonUp)
#define ON_WM_LBUTTONDBLCLK() AFX_MOUSE(WM_LBUTTONDBLCLK, OnLButtonDblClk)
#define ON_WM_RBUTTONDOWN() AFX_MOUSE(WM_RBUTTONDOWN, OnRButtonDown)
#define ON_WM_RBUTTONUP() AFX_MOUSE(WM_RBUTTONUP, OnRButtonUp)
#define ON_WM_NCLBUTTONDOWN() AFX_MOUSE(WM_NCLBUTTONDOWN, OnNcLButtonDown)
#define ON_WM_NCLBUTTONUP() AFX_MOUSE(WM_NCLBUTTONUP, OnNcLButtonUp)
#define AFX_MOUSE(message, name) AFX_WM(message, name, afx::first<UINT>, afx::point)
