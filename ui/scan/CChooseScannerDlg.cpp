#include "ui/scan/CChooseScannerDlg.h"

#include "ui/scan/DeviceNames.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CChooseScannerDlg, CDialog)
  ON_LBN_DBLCLK(IDC_SCANNERS, &CChooseScannerDlg::OnOK)
END_MESSAGE_MAP()

void CChooseScannerDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_SCANNERS, scanners_);
}

BOOL CChooseScannerDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  for (const CString& name : queryDeviceNames("There are no scanners attached!")) scanners_.AddString(name);
  return TRUE;
}

void CChooseScannerDlg::OnOK() {
  const int chosen = scanners_.GetCurSel();
  if (chosen < 0) {
    AfxMessageBox("Please make a selction or press cancel.");
    return;
  }
  scanners_.GetText(chosen, name_);
  CDialog::OnOK();
}

}  // namespace kiv
