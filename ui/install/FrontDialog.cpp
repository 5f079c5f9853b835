/*
 * Puts a dialog in front of all windows when it opens and takes that rank back at its first
 * painting, by the flag isNew_. Its result is settled once, by the first end().
 */
#include "ui/install/FrontDialog.h"

#include "ui/util/services/QnlMessageBox.h"

namespace kiv {

BEGIN_MESSAGE_MAP(FrontDialog, CDialog)
  ON_WM_ERASEBKGND()
END_MESSAGE_MAP()

BOOL FrontDialog::OnInitDialog() {
  CDialog::OnInitDialog();
  prepare();
  SetWindowPos(&wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
  // Set last, so that a painting during the steps above does not use up the flag before the window
  // is topmost.
  isNew_ = true;
  return TRUE;
}

BOOL FrontDialog::OnEraseBkgnd(CDC* dc) {
  letBeCovered();
  return paintGround(dc);
}

void FrontDialog::letBeCovered() {
  if (std::exchange(isNew_, false))
    SetWindowPos(&wndNoTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

BOOL FrontDialog::paintGround(CDC*) {
  return Default() != 0;
}

void FrontDialog::hide(std::initializer_list<int> controls) {
  for (int control : controls) GetDlgItem(control)->ShowWindow(SW_HIDE);
}

int FrontDialog::say(UINT text, UINT caption, UINT type) {
  return QnlMessageBox(*this, getText(text), getText(caption), type);
}

void FrontDialog::end(int result) {
  if (!std::exchange(hasEnded_, true)) EndDialog(result);
}

}  // namespace kiv
