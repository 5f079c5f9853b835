// The keys of dialogs. They belong to the outermost one: sheets stand in pages, in sheets, in dialogs, and people see
// one window, in which Tab runs through everything, Enter presses the default button and Escape cancels.

#include <string>

#include "platform/gui/dialogs/Controls.h"
#include "platform/gui/dialogs/Dialog.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr LRESULT kPushButton = DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON;

LRESULT kindOf(HWND control, const MSG* message = nullptr) {
  return SendMessageA(control, WM_GETDLGCODE, message ? message->wParam : 0,
                      reinterpret_cast<LPARAM>(message));
}

bool isDown(int key) {
  return GetKeyState(key) < 0;
}

void report(HWND button) {
  if (button && !IsWindowEnabled(button)) return;
  SendMessageA(GetParent(button), WM_COMMAND, MAKELONG(GetDlgCtrlID(button), BN_CLICKED),
               reinterpret_cast<LPARAM>(button));
}

/// Of the dialog itself; it need not have such a button.
void press(HWND dialog, int id) {
  if (HWND button = GetDlgItem(dialog, id))
    report(button);
  else
    SendMessageA(dialog, WM_COMMAND, id, 0);
}

/// OK, when the dialog names no other.
int defaultId(HWND dialog) {
  auto id = static_cast<DWORD>(SendMessageA(dialog, DM_GETDEFID, 0, 0));
  return HIWORD(id) == DC_HASDEFID ? LOWORD(id) : IDOK;
}

void pressDefault(HWND dialog, HWND focus) {
  if (kindOf(focus) & DLGC_DEFPUSHBUTTON)
    report(focus);
  else
    press(dialog, defaultId(dialog));
}

void moveInGroup(HWND dialog, HWND focus, bool isBackwards) {
  // Among buttons of its own kind: an arrow that leads from a choice to the field beside it surprises.
  bool isRadio = isRadioButton(focus);
  HWND next = focus;
  for (size_t left = groupOf(focus).size(); left > 1; --left) {
    next = GetNextDlgGroupItem(dialog, next, isBackwards);
    if (next != focus && isRadioButton(next) == isRadio) return focusControl(next);
  }
}

/// Texts and buttons have one; what people have typed into a field has none.
bool hasMnemonic(HWND control, char key) {
  LRESULT kind = kindOf(control);
  if (!(kind & (DLGC_STATIC | DLGC_BUTTON | kPushButton | DLGC_RADIOBUTTON))) return false;
  if (kind & DLGC_STATIC && GetWindowLongA(control, GWL_STYLE) & SS_NOPREFIX) return false;
  std::string text(GetWindowTextLengthA(control), '\0');
  GetWindowTextA(control, text.data(), static_cast<int>(text.size()) + 1);
  return mnemonicOf(text) == foldCase(key);
}

void choose(HWND control, bool isOnlyOne) {
  LRESULT kind = kindOf(control);
  focusControl(control);
  if (!isOnlyOne || !IsWindow(control))
    return;  // several share the letter: people see where they are, and press Space
  // An unchecked radio button has reported its click when it got the focus.
  if (kind & DLGC_RADIOBUTTON && SendMessageA(control, BM_GETCHECK, 0, 0) == BST_CHECKED) return;
  SendMessageA(control, BM_CLICK, 0, 0);
}

bool takeMnemonic(HWND dialog, HWND focus, char key) {
  Controls controls(dialog);
  auto fits = [&](HWND control) { return hasMnemonic(control, key); };
  int count = controls.count(fits);
  if (!count) return false;
  HWND found = controls.next(focus, false, fits);
  if (!(kindOf(found) & DLGC_STATIC))
    choose(found, count == 1);
  else if (HWND next = controls.next(found, false, isTabStop); next != found)
    focusControl(next);
  return true;
}

bool takeKeyDown(HWND dialog, HWND focus, const MSG& message) {
  LRESULT wants = kindOf(focus, &message);
  if (wants & DLGC_WANTALLKEYS) return false;
  switch (message.wParam) {
    case VK_TAB:
      if (wants & DLGC_WANTTAB || isDown(VK_CONTROL)) return false;
      if (HWND next = GetNextDlgTabItem(dialog, focus, isDown(VK_SHIFT))) focusControl(next);
      return true;
    case VK_LEFT:
    case VK_UP:
    case VK_RIGHT:
    case VK_DOWN:
      if (wants & DLGC_WANTARROWS) return false;
      if (focus) moveInGroup(dialog, focus, message.wParam == VK_LEFT || message.wParam == VK_UP);
      return true;
    case VK_RETURN:
      pressDefault(dialog, focus);
      return true;
    case VK_ESCAPE:
      press(dialog, IDCANCEL);
      return true;
    default:
      return false;
  }
}

bool takeKey(HWND dialog, const MSG& message) {
  HWND focus = IsChild(dialog, GetFocus()) ? GetFocus() : nullptr;
  if (auto state = findDialog(dialog); state && state->takeKey && state->takeKey(message)) return true;
  switch (message.message) {
    case WM_KEYDOWN:
      return takeKeyDown(dialog, focus, message);
    case WM_CHAR:
      return message.wParam > ' ' && !(kindOf(focus, &message) & (DLGC_WANTCHARS | DLGC_WANTALLKEYS)) &&
             takeMnemonic(dialog, focus, static_cast<char>(message.wParam));
    case WM_SYSCHAR:
      return message.wParam > ' ' && takeMnemonic(dialog, focus, static_cast<char>(message.wParam));
    default:
      return false;
  }
}

void setPushButton(HWND button, DWORD type) {
  if (!button || !(kindOf(button) & kPushButton)) return;
  DWORD style = GetWindowLongA(button, GWL_STYLE) & 0xFFFF & ~BS_TYPEMASK;
  SendMessageA(button, BM_SETSTYLE, style | type, TRUE);
}

}  // namespace

char mnemonicOf(std::string_view text) {
  for (size_t i = 0; i + 1 < text.size(); ++i)
    if (text[i] == '&') {
      if (text[i + 1] != '&') return foldCase(text[i + 1]);
      ++i;  // a plain one
    }
  return 0;
}

HWND outermostDialog(HWND dialog) {
  HWND outermost = dialog;
  for (HWND window = dialog; window && GetWindowLongA(window, GWL_STYLE) & WS_CHILD;) {
    window = GetParent(window);
    if (findDialog(window)) outermost = window;
  }
  return outermost;
}

void focusControl(HWND control) {
  SetFocus(control);
  if (kindOf(control) & DLGC_HASSETSEL) SendMessageA(control, EM_SETSEL, 0, -1);
}

void frameDefaultButton(HWND outermost) {
  auto dialog = findDialog(outermost);
  if (!dialog) return;
  HWND focus = GetFocus();
  bool isFocusOnButton = focus && IsChild(outermost, focus) && kindOf(focus) & kPushButton;
  HWND button = isFocusOnButton ? focus : GetDlgItem(outermost, defaultId(outermost));
  if (button == dialog->framedButton) return;
  setPushButton(std::exchange(dialog->framedButton, button), BS_PUSHBUTTON);
  setPushButton(button, BS_DEFPUSHBUTTON);
}

}  // namespace platform

using namespace platform;

BOOL WINAPI IsDialogMessageA(HWND dialog, MSG* message) {
  if (!message || !message->hwnd || (message->hwnd != dialog && !IsChild(dialog, message->hwnd)))
    return FALSE;
  HWND outermost = outermostDialog(dialog);
  if (!takeKey(outermost, *message)) {
    TranslateMessage(message);
    DispatchMessageA(message);
  }
  frameDefaultButton(outermost);  // clicks and handlers move the focus, too
  return TRUE;
}
