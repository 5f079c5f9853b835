#include "ui/scan/SubPage.h"

#include "ui/scan/CScanTestDlg.h"

namespace kiv {

BOOL SubPage::OnInitDialog() {
  ScanPage::OnInitDialog();
  restore();
  return TRUE;
}

void SubPage::OnReturn() {
  main_.ShowPage(main_.dataDirector);
}

void SubPage::OnRestore() {
  restore();
  OnReturn();
}

}  // namespace kiv
