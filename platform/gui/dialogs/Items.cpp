// Short ways to a dialog's controls by their numbers.

#include "platform/base/LastError.h"
#include "platform/gui/dialogs/Plan.h"

using namespace platform;

// The window does not matter, since the units are the same for every dialog: 50 across become 302
// >> 2 = 75 pixels, 14 down become 186 >> 3 = 23.
BOOL WINAPI MapDialogRect(HWND, RECT* area) {
  if (!area) return fail(ERROR_INVALID_PARAMETER);
  *area = {acrossUnits(area->left), downUnits(area->top), acrossUnits(area->right), downUnits(area->bottom)};
  return TRUE;
}

BOOL WINAPI SetDlgItemTextA(HWND dialog, int id, LPCSTR text) {
  return SetWindowTextA(GetDlgItem(dialog, id), text);
}

// The buffer is emptied first, so it holds a terminated string even if nothing is copied.
UINT WINAPI GetDlgItemTextA(HWND dialog, int id, LPSTR text, int size) {
  if (!text || size <= 0) return fail<UINT>(ERROR_INVALID_PARAMETER);
  *text = '\0';
  return GetWindowTextA(GetDlgItem(dialog, id), text, size);
}

BOOL WINAPI SetDlgItemInt(HWND dialog, int id, UINT value, BOOL isSigned) {
  // 0xFFFFFFFF becomes "-1" when signed and "4294967295" when not.
  auto text = isSigned ? std::to_string(static_cast<int>(value)) : std::to_string(value);
  return SetDlgItemTextA(dialog, id, text.c_str());
}

BOOL WINAPI CheckDlgButton(HWND dialog, int id, UINT check) {
  HWND button = GetDlgItem(dialog, id);
  if (button) SendMessageA(button, BM_SETCHECK, check, 0);
  // Tells whether the control exists, not whether it took the check.
  return button != nullptr;
}

BOOL WINAPI CheckRadioButton(HWND dialog, int first, int last, int checked) {
  // Numbers without a control are passed over. If checked lies outside the range, all are cleared.
  for (int id = first; id <= last; ++id)
    CheckDlgButton(dialog, id, id == checked ? BST_CHECKED : BST_UNCHECKED);
  return GetDlgItem(dialog, checked) != nullptr;
}

LRESULT WINAPI SendDlgItemMessageA(HWND dialog, int id, UINT message, WPARAM wParam, LPARAM lParam) {
  HWND control = GetDlgItem(dialog, id);
  return control ? SendMessageA(control, message, wParam, lParam) : 0;
}
