/*
 * Polls its caller on a timer and skips a tick that arrives while the previous question is still
 * being answered.
 */
#include "ui/install/CWaitDlg.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CWaitDlg, FrontDialog)
  ON_WM_CLOSE()
  ON_WM_TIMER()
END_MESSAGE_MAP()

void CWaitDlg::prepare() {
  constexpr UINT kSecond = 1000;
  setText(IDC_WAIT_TEXT, IDS_WAIT);
  SetTimer(1, kSecond);
}

void CWaitDlg::OnTimer(UINT_PTR) {
  if (std::exchange(isAsking_, true)) return;
  if (!ask(dialog::kIsBusy)) end(0);
  isAsking_ = false;
}

}  // namespace kiv
