/*
 * Moves values between the members of a dialog and its controls, in the direction that
 * m_bSaveAndValidate gives: true reads the controls, false fills them. Each DDX function prepares
 * its control, which CDataExchange remembers, and a DDV function after it limits or checks that
 * same control. A refused entry shows a message, puts the focus back and throws, so the rest of
 * the exchange is skipped.
 */
#include "platform/include/afxwin/exchange.h"

#include <charconv>
#include <cstring>

#include "platform/gui/classes/Guard.h"
#include "platform/include/commctrl.h"

HWND CDataExchange::PrepareCtrl(int id) {
  // Reset for each control, so that a limit or a selection never goes to one that is no edit
  // control.
  isEdit_ = false;
  return last_ = ::GetDlgItem(m_pDlgWnd->m_hWnd, id);
}
HWND CDataExchange::PrepareEditCtrl(int id) {
  HWND control = PrepareCtrl(id);
  isEdit_ = control != nullptr;
  return control;
}

void CDataExchange::LimitText(int count) {
  if (isEdit_) SendMessageA(last_, EM_LIMITTEXT, static_cast<WPARAM>(count), 0);
}

void CDataExchange::Fail() {
  if (last_) SetFocus(last_);
  // Selects the whole text, so that the next typing replaces the refused entry.
  if (isEdit_) SendMessageA(last_, EM_SETSEL, 0, -1);
  AfxThrowUserException();
}

namespace {

// Does not return: Fail throws, so callers need no return of their own after it.
[[noreturn]] void refuse(CDataExchange& exchange, const CString& sentence) {
  CString caption;
  exchange.m_pDlgWnd->GetWindowText(caption);
  exchange.m_pDlgWnd->MessageBox(sentence, caption, MB_ICONWARNING);
  exchange.Fail();
}

template <class Number>
void exchangeNumber(CDataExchange& exchange, int id, Number& value) {
  HWND control = exchange.PrepareEditCtrl(id);
  if (!control) return;
  char text[32] = "";
  if (!exchange.m_bSaveAndValidate) {
    *std::to_chars(text, std::end(text) - 1, value).ptr = 0;
    SetWindowTextA(control, text);
    return;
  }
  // Reads at most 31 characters and the terminating null.
  GetWindowTextA(control, text, sizeof text);
  const char *first = text + std::strspn(text, " "), *end = text + std::strlen(text);
  Number typed{};
  auto [rest, error] = std::from_chars(first, end, typed);
  // Spaces around the number are allowed, anything else is not: " 12 " gives 12, while "12a", an
  // empty text and a number too large for the type are refused.
  if (error != std::errc() || rest[std::strspn(rest, " ")]) refuse(exchange, "Please enter a whole number.");
  // Assigned last, so a refused entry leaves the member as it was.
  value = typed;
}

/// For a control whose value is a number that one message asks for and another one sets.
void exchangeState(CDataExchange& exchange, int id, int& value, UINT get, UINT set) {
  HWND control = exchange.PrepareCtrl(id);
  if (!control) return;
  if (exchange.m_bSaveAndValidate)
    value = static_cast<int>(SendMessageA(control, get, 0, 0));
  else
    SendMessageA(control, set, static_cast<WPARAM>(value), 0);
}

template <class Number>
void keepWithin(CDataExchange& exchange, Number value, Number least, Number most) {
  // Checks only while reading, so a value outside the range can still be shown. With 1 to 99, an
  // entry of 100 is refused and 99 is accepted.
  if (!exchange.m_bSaveAndValidate || (value >= least && value <= most)) return;
  auto text = [](Number number) { return CString(std::to_string(number).c_str()); };
  refuse(exchange, "Please enter a whole number from " + text(least) + " to " + text(most) + ".");
}

}  // namespace

void DDX_Control(CDataExchange* exchange, int id, CWnd& control) {
  // The exchange runs again for every filling and reading, but an object is attached just once.
  if (control.m_hWnd) return;
  HWND window = exchange->PrepareCtrl(id);
  if (window) control.SubclassWindow(window);
  // A missing control is reported while filling and not once more while reading.
  if (window || exchange->m_bSaveAndValidate) return;
  CString title;
  exchange->m_pDlgWnd->GetWindowText(title);
  report("\"%s\" has no control %d", title.GetString(), id);
}

void DDX_Text(CDataExchange* exchange, int id, CString& value) {
  HWND control = exchange->PrepareEditCtrl(id);
  if (!control) return;
  if (exchange->m_bSaveAndValidate)
    CWnd::FromHandle(control)->GetWindowText(value);
  else
    SetWindowTextA(control, value);
}
void DDX_Text(CDataExchange* exchange, int id, int& value) {
  exchangeNumber(*exchange, id, value);
}
void DDX_Text(CDataExchange* exchange, int id, UINT& value) {
  exchangeNumber(*exchange, id, value);
}

void DDX_Check(CDataExchange* exchange, int id, int& value) {
  exchangeState(*exchange, id, value, BM_GETCHECK, BM_SETCHECK);
}
void DDX_CBIndex(CDataExchange* exchange, int id, int& index) {
  exchangeState(*exchange, id, index, CB_GETCURSEL, CB_SETCURSEL);
}

void DDX_Radio(CDataExchange* exchange, int id, int& value) {
  HWND first = exchange->PrepareCtrl(id);
  // Stays -1 if no button of the group is checked. When filling, -1 matches no index and so clears
  // them all.
  if (exchange->m_bSaveAndValidate) value = -1;
  int index = 0;
  for (HWND button = first; button; button = GetWindow(button, GW_HWNDNEXT)) {
    // The group ends before the next control with WS_GROUP; the first button usually has that
    // style itself and must not end it.
    if (button != first && GetWindowLongA(button, GWL_STYLE) & WS_GROUP) break;
    // Other controls between the buttons are passed over without being counted: radio, label,
    // radio have the indexes 0 and 1 for the two buttons.
    if (!(SendMessageA(button, WM_GETDLGCODE, 0, 0) & DLGC_RADIOBUTTON)) continue;
    if (!exchange->m_bSaveAndValidate)
      SendMessageA(button, BM_SETCHECK, index == value ? BST_CHECKED : BST_UNCHECKED, 0);
    else if (SendMessageA(button, BM_GETCHECK, 0, 0) == BST_CHECKED)
      value = index;
    ++index;
  }
}

void DDX_CBString(CDataExchange* exchange, int id, CString& value) {
  HWND control = exchange->PrepareCtrl(id);
  if (!control) return;
  if (exchange->m_bSaveAndValidate)
    CWnd::FromHandle(control)->GetWindowText(value);
  else if (SendMessageA(control, CB_SELECTSTRING, static_cast<WPARAM>(-1),
                        reinterpret_cast<LPARAM>(value.GetString())) == CB_ERR)
    SetWindowTextA(control, value);
}

void DDX_IPAddress(CDataExchange* exchange, int id, DWORD& value) {
  HWND control = exchange->PrepareCtrl(id);
  if (!control) return;
  if (exchange->m_bSaveAndValidate)
    SendMessageA(control, IPM_GETADDRESS, 0, reinterpret_cast<LPARAM>(&value));
  else
    SendMessageA(control, IPM_SETADDRESS, 0, value);
}

void DDV_MaxChars(CDataExchange* exchange, const CString& value, int count) {
  if (!exchange->m_bSaveAndValidate)
    exchange->LimitText(count);
  else if (value.GetLength() > count)
    refuse(*exchange, "Please enter no more than " + CString(std::to_string(count).c_str()) + " characters.");
}
void DDV_MinMaxInt(CDataExchange* exchange, int value, int least, int most) {
  keepWithin(*exchange, value, least, most);
}
void DDV_MinMaxUInt(CDataExchange* exchange, UINT value, UINT least, UINT most) {
  keepWithin(*exchange, value, least, most);
}
