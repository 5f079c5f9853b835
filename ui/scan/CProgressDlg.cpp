/*
 * Shows how far the scan core is and tells it, through the value returned from each report,
 * whether to go on. Both callbacks lead to report, which opens the window if it is closed, lets
 * one message through and then either updates the bar or ends with the cancel value.
 */
#include "ui/scan/CProgressDlg.h"

#include "ui/scan/ApplicationState.h"

namespace kiv {
namespace {

constexpr int kComplete = 100;

// Until the process ends.
CProgressDlg& scanWindow() {
  static CProgressDlg window;
  return window;
}
CProgressDlg& imageWindow() {
  static CProgressDlg window;
  return window;
}

}  // namespace

BEGIN_MESSAGE_MAP(CProgressDlg, CDialog)
  ON_BN_CLICKED(IDC_PROGRESS_CANCEL, &CProgressDlg::OnCancel)
END_MESSAGE_MAP()

int CALLBACK CProgressDlg::ScanProgress(int percent, int) {
  return scanWindow().report(percent, 0);
}
int CALLBACK CProgressDlg::ImageProgress(int percent, int) {
  return imageWindow().report(percent, 1);
}

void CProgressDlg::CloseAll() {
  scanWindow().close();
  imageWindow().close();
}

int CProgressDlg::report(int percent, int goOn) {
  if (isClosed_) open();
  handleMessage();
  // OnCancel may have run inside handleMessage. It sets the flag but leaves the window standing,
  // so that it is destroyed here, after its own handler has returned.
  if (isClosed_) {
    close();
    return kCancelScan;
  }
  show(percent);
  if (percent == kComplete) close();
  return goOn;
}

void CProgressDlg::open() {
  Create(IDD_PROGRESS);
  ShowWindow(SW_SHOW);
  UpdateWindow();
}

void CProgressDlg::close() {
  isClosed_ = true;
  // CloseAll also comes here for a window that was never created.
  if (m_hWnd) DestroyWindow();
}

void CProgressDlg::handleMessage() {
  MSG message;
  if (!PeekMessageA(&message, m_hWnd, 0, 0, PM_REMOVE) || IsDialogMessageA(m_hWnd, &message)) return;
  TranslateMessage(&message);
  DispatchMessageA(&message);
}

void CProgressDlg::show(int percent) {
  bar_.SetPos(percent);
  CString text;
  text.Format("%d %%", percent);
  SetDlgItemText(IDC_PERCENT, text);
  UpdateWindow();
}

void CProgressDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_PROGRESS, bar_);
}

BOOL CProgressDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  bar_.SetRange(0, kComplete);
  isClosed_ = false;
  return TRUE;
}

void CProgressDlg::OnCancel() {
  isClosed_ = true;
  application().scanCore->cancel();
}

}  // namespace kiv
