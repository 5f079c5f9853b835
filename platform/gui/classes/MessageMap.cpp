// How a message finds its handler: commands and reports of controls by their control's object, then by the maps.

#include "platform/include/afxwin/message_map.h"

#include <span>

#include "platform/gui/classes/MessageFrame.h"
#include "platform/gui/classes/WindowTable.h"
#include "platform/include/afxwin/exceptions.h"
#include "platform/include/afxwin/exchange.h"

IMPLEMENT_DYNAMIC(CCmdTarget, CObject)

const AFX_MSGMAP* CCmdTarget::GetThisMessageMap() {
  // With no base and no entries this map ends the walk in handle().
  static constexpr AFX_MSGMAP none{nullptr, nullptr, 0};
  return &none;
}
const AFX_MSGMAP* CCmdTarget::GetMessageMap() const {
  return GetThisMessageMap();
}

// Goes from the most derived map towards the base, and within a map in the order of its entries.
// An entry whose call returns false declines the message, and the search goes on behind it.
bool CCmdTarget::handle(AFX_MESSAGE& message) {
  // The flag is removed only to see whether code and id matter. The entries are compared with the
  // full number, so a reflected WM_COMMAND never reaches an entry for a plain one.
  UINT plain = message.message & ~AFX_REFLECTED;
  bool hasCode = plain == WM_COMMAND || plain == WM_NOTIFY;
  for (const AFX_MSGMAP* map = GetMessageMap(); map; map = map->base ? map->base() : nullptr)
    for (const AFX_MSGMAP_ENTRY& entry : std::span(map->entries, map->count)) {
      if (entry.message != message.message) continue;
      if (hasCode && (entry.code != message.code || message.id < entry.firstId || message.id > entry.lastId))
        continue;
      if (entry.call(this, message)) return true;
    }
  return false;
}

CWnd* afx::firstWindow(const AFX_MESSAGE& message) {
  return CWnd::FromHandle(first<HWND>(message));
}
CWnd* afx::secondWindow(const AFX_MESSAGE& message) {
  return CWnd::FromHandle(second<HWND>(message));
}

namespace {

/// The window whose controls' reports are dropped, for its own values are on their way to them.
thread_local HWND exchanging = nullptr;

// Relies on these messages having consecutive numbers.
bool isColourQuestion(UINT message) {
  return message >= WM_CTLCOLORMSGBOX && message <= WM_CTLCOLORSTATIC;
}

/// As message maps have it.
AFX_MESSAGE describe(UINT message, WPARAM wParam, LPARAM lParam) {
  // All colour questions become one message, and the code tells the kind of control:
  // WM_CTLCOLOREDIT is 0x0133, which less 0x0132 gives 1, the value of CTLCOLOR_EDIT.
  if (isColourQuestion(message))
    return {.message = WM_CTLCOLOR, .wParam = wParam, .lParam = lParam, .code = message - WM_CTLCOLORMSGBOX};
  // A wParam of 0x030003F2 gives code 3 and id 0x03F2, which is 1010.
  if (message == WM_COMMAND)
    return {
        .message = message, .wParam = wParam, .lParam = lParam, .code = HIWORD(wParam), .id = LOWORD(wParam)};
  if (message == WM_NOTIFY) {
    auto& header = *reinterpret_cast<NMHDR*>(lParam);
    return {.message = message,
            .wParam = wParam,
            .lParam = lParam,
            .code = header.code,
            .id = static_cast<UINT>(header.idFrom)};
  }
  return {.message = message, .wParam = wParam, .lParam = lParam};
}

/// Which control asks or reports; null for all other messages.
HWND senderOf(UINT message, LPARAM lParam) {
  // Commands of menus and the window's own scroll bars come with a null lParam, so they have no
  // sender.
  switch (message) {
    case WM_COMMAND:
    case WM_HSCROLL:
    case WM_VSCROLL:
      return reinterpret_cast<HWND>(lParam);
    case WM_NOTIFY:
      return reinterpret_cast<NMHDR*>(lParam)->hwndFrom;
    case WM_DRAWITEM:
      return reinterpret_cast<DRAWITEMSTRUCT*>(lParam)->hwndItem;
    default:
      return isColourQuestion(message) ? reinterpret_cast<HWND>(lParam) : nullptr;
  }
}

}  // namespace

// Commands and notifications take the way through their virtual methods, so that derived classes
// can step in. Other messages are offered to the control that sent them, then to this window's
// maps. What nobody takes ends in DefWindowProc().
LRESULT CWnd::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  LRESULT result = 0;
  if (message == WM_COMMAND) {
    if (OnCommand(wParam, lParam)) return 0;
  } else if (message == WM_NOTIFY) {
    if (OnNotify(wParam, lParam, &result)) return result;
  } else {
    HWND control = senderOf(message, lParam);
    if (control != m_hWnd && offerToControl(control, message, wParam, lParam, &result)) return result;
    AFX_MESSAGE described = describe(message, wParam, lParam);
    if (handle(described)) return described.result;
  }
  return DefWindowProc(message, wParam, lParam);
}

BOOL CWnd::OnCommand(WPARAM wParam, LPARAM lParam) {
  auto control = reinterpret_cast<HWND>(lParam);
  // Writing values into controls makes them report changes, which are claimed here as handled so
  // that no handler sees a half-filled window. Menu commands have no control and still pass.
  if (control && exchanging == m_hWnd) return TRUE;
  LRESULT unused = 0;
  if (offerToControl(control, WM_COMMAND, wParam, lParam, &unused)) return TRUE;
  AFX_MESSAGE message = describe(WM_COMMAND, wParam, lParam);
  return handle(message);
}

BOOL CWnd::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) {
  HWND control = senderOf(WM_NOTIFY, lParam);
  if (exchanging == m_hWnd) return TRUE;
  if (offerToControl(control, WM_NOTIFY, wParam, lParam, result)) return TRUE;
  AFX_MESSAGE message = describe(WM_NOTIFY, wParam, lParam);
  // The result is stored even when nothing handled the message, but WindowProc() reads it only
  // after TRUE.
  bool handled = handle(message);
  *result = message.result;
  return handled;
}

// Only a control with a permanent object can be asked. This window itself is left out, or it would
// get its own message as a reflected one.
bool CWnd::offerToControl(HWND control, UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) {
  CWnd* object = control ? FromHandlePermanent(control) : nullptr;
  return object && object != this && object->OnChildNotify(message, wParam, lParam, result);
}

BOOL CWnd::OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) {
  AFX_MESSAGE reflected = describe(message, wParam, lParam);
  // Set after describe(), which recognises only the plain numbers.
  reflected.message |= AFX_REFLECTED;
  if (!handle(reflected)) return FALSE;
  *result = reflected.result;
  // A handler that answers a colour question with 0 therefore counts as not having handled it,
  // while for other messages 0 is a full answer.
  return reflected.result != 0 || !isColourQuestion(message);  // without a brush the parent is asked
}

// Reached when the control's own maps have not taken the reflected message. Items of menus have no
// control object, so they go to Default().
void CWnd::OnDrawItem(int, DRAWITEMSTRUCT* item) {
  CWnd* control = FromHandlePermanent(item->hwndItem);
  if (control && control != this)
    control->DrawItem(item);
  else
    Default();
}

LRESULT CWnd::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  return super_ ? CallWindowProcA(super_, m_hWnd, message, wParam, lParam)
                : DefWindowProcA(m_hWnd, message, wParam, lParam);
}

// Repeats the message as it arrived, whatever the handler has done with its own arguments. Outside
// all messages there is nothing to repeat, and the result is 0.
LRESULT CWnd::Default() {
  const MSG* message = MessageFrame::current();
  return message ? DefWindowProc(message->message, message->wParam, message->lParam) : 0;
}
const MSG* CWnd::GetCurrentMessage() {
  return MessageFrame::current();
}

BOOL CWnd::PreTranslateMessage(MSG*) {
  return FALSE;
}
void CWnd::DoDataExchange(CDataExchange*) {}

BOOL CWnd::UpdateData(BOOL saveAndValidate) {
  struct Exchange : CDataExchange {
    using CDataExchange::CDataExchange;
    // The base is constructed first, so m_pDlgWnd is already set. The former window is kept for an
    // UpdateData() within another one, and the destructor puts it back even when an exception
    // passes.
    const HWND outer = std::exchange(exchanging, m_pDlgWnd->m_hWnd);
    ~Exchange() { exchanging = outer; }
  } exchange(this, saveAndValidate);
  try {
    DoDataExchange(&exchange);
    return TRUE;
  } catch (CUserException* refused) {
    // The exception is thrown as a pointer, so whoever catches it must dispose of it. Exceptions
    // of other types go on to the caller.
    refused->Delete();
    return FALSE;
  }
}

BEGIN_MESSAGE_MAP(CWnd, CCmdTarget)
  ON_WM_NCDESTROY()
  ON_WM_DRAWITEM()
END_MESSAGE_MAP()
