/*
 * Makes a plain edit serve as part of a larger control by putting a window procedure of its own in
 * front of the class's. Keys are offered to the owner first; wheel, context menu and help go to
 * the owner under its own name, and the rest reaches the plain procedure. The edit stores no state
 * here: it finds its owner as its parent each time.
 */
#include "platform/gui/controls/InnerEdit.h"

namespace platform {
namespace {

LRESULT CALLBACK procedure(HWND edit, UINT message, WPARAM wParam, LPARAM lParam) {
  // Looked up once, from the class and not from the window, whose procedure has been replaced by
  // this one.
  static const WNDPROC kPlain = [] {
    WNDCLASSA plain{};
    GetClassInfoA(nullptr, "Edit", &plain);
    return plain.lpfnWndProc;
  }();
  HWND owner = GetParent(edit);
  if (message >= WM_KEYFIRST && message <= WM_KEYLAST) {
    MSG key{edit, message, wParam, lParam, 0, {}};
    if (SendMessageA(owner, kKeyInEdit, 0, reinterpret_cast<LPARAM>(&key))) return 0;
  }
  if (message == WM_MOUSEWHEEL) return SendMessageA(owner, message, wParam, lParam);
  // Programs know the owner's number; this one's own may be that of OK.
  if (message == WM_CONTEXTMENU) return SendMessageA(owner, message, reinterpret_cast<WPARAM>(owner), lParam);
  if (message == WM_HELP) {
    // A copy, so that the sender's record keeps its own values.
    HELPINFO asked = *reinterpret_cast<HELPINFO*>(lParam);
    asked.iCtrlId = GetDlgCtrlID(owner);
    asked.hItemHandle = owner;
    return SendMessageA(owner, message, wParam, reinterpret_cast<LPARAM>(&asked));
  }
  LRESULT result = CallWindowProcA(kPlain, edit, message, wParam, lParam);
  // Its owner may want keys that the dialog takes from plain edits.
  return message == WM_GETDLGCODE ? result | SendMessageA(owner, message, wParam, lParam) : result;
}

}  // namespace

HWND makeInnerEdit(HWND owner, const RECT& place, DWORD style, int id, LPCSTR text) {
  // When it paints itself it must not paint over the edit.
  auto ownStyle = static_cast<DWORD>(GetWindowLongA(owner, GWL_STYLE));
  SetWindowLongA(owner, GWL_STYLE, static_cast<LONG>(ownStyle | WS_CLIPCHILDREN));
  // An owner that is disabled at birth gets a disabled edit.
  HWND edit = CreateWindowExA(0, "Edit", text, style | (ownStyle & WS_DISABLED) | WS_CHILD | WS_VISIBLE,
                              place.left, place.top, place.right - place.left, place.bottom - place.top,
                              owner, reinterpret_cast<HMENU>(static_cast<UINT_PTR>(id)), nullptr, nullptr);
  // Comes after creation, so the messages sent while the edit is made go straight to the plain
  // procedure.
  SetWindowLongPtrA(edit, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(procedure));
  return edit;
}

void enableLikeOwner(HWND edit) {
  BOOL isOpen = IsWindowEnabled(GetParent(edit));
  // Acts on a difference alone, as this runs at each painting and EnableWindow sends messages and
  // may repaint.
  if (IsWindowEnabled(edit) != isOpen) EnableWindow(edit, isOpen);
}

void giveFocusTo(HWND edit) {
  // Must come first: a disabled window cannot take the focus.
  enableLikeOwner(edit);
  SetFocus(edit);
}

}  // namespace platform
