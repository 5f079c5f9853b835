#include "ui/status/pages/MainWindow.h"

#include "ui/status/resources/resource.h"

namespace kiv {

MainWindow::MainWindow(CTSATabDlg& centre, Page page, int list)
    : CentreDialog(IDD_MAIN, kMainWindow, centre), page_(page), list_(list) {}

void MainWindow::ShowPage(Page page) {
  page_ = page;
}

void MainWindow::showRecords() {}

void MainWindow::bringToFront() {
  constexpr UINT kStay = SWP_NOMOVE | SWP_NOSIZE;
  SetWindowPos(&wndTopMost, 0, 0, 0, 0, kStay);
  ShowWindow(SW_RESTORE);
  SetWindowPos(&wndNoTopMost, 0, 0, 0, 0, kStay);
}

}  // namespace kiv
