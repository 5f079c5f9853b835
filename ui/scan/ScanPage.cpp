/*
 * Wraps the window messages by which pages fill, read and change their controls by number.
 */
#include "ui/scan/ScanPage.h"

namespace kiv {

void ScanPage::offer(int id, std::initializer_list<LPCSTR> texts, int chosen) {
  SendDlgItemMessage(id, CB_RESETCONTENT);
  for (LPCSTR text : texts) SendDlgItemMessage(id, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text));
  SendDlgItemMessage(id, CB_SETCURSEL, static_cast<WPARAM>(chosen));
}

int ScanPage::getChoice(int id) const {
  return static_cast<int>(SendDlgItemMessage(id, CB_GETCURSEL));
}

CString ScanPage::getText(int id, int atMost) const {
  CString text;
  GetDlgItemText(id, text);
  return text.Left(atMost);
}

void ScanPage::replaceText(int id, LPCSTR text) {
  // The whole text is selected first; TRUE then lets the edit control undo the replacement.
  SendDlgItemMessage(id, EM_SETSEL, 0, -1);
  SendDlgItemMessage(id, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(text));
}

void ScanPage::showText(int id, LPCSTR text) {
  SetDlgItemText(id, text);
  // Paints now, since no message loop may run during long work.
  GetDlgItem(id)->UpdateWindow();
}

}  // namespace kiv
