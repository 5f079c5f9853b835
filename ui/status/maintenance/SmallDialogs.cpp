/*
 * Fills the small maintenance windows from the centre and carries out what their OK button stands
 * for. Most set their controls before the base class's OnInitDialog runs, and read them back in
 * OnOK. The printing dialogs stay open after OK so that a page can be repeated, while the chooser
 * and the network settings close with it. Texts, switches and the serial number come from the
 * centre, which also stores the network switches.
 */
#include "ui/status/maintenance/SmallDialogs.h"

#include <cstring>

#include "ui/status/centre/StatusTexts.h"
#include "ui/status/maintenance/printing.h"
#include "ui/status/resources/dialogs.h"
#include "ui/status/resources/maintenance.h"

namespace kiv {

// ---- printed pages ------------------------------------------------------------------------------------------

CCalibrationPageDlg::CCalibrationPageDlg(CTSATabDlg& centre)
    : PrintingDialog(IDD_CALIBRATION, kCalibration, "vrkamcal.out", centre) {}

// The same page that the cleaning wizard prints as its test.
CPrintQualityDlg::CPrintQualityDlg(CTSATabDlg& centre)
    : PrintingDialog(IDD_PRINT_QUALITY, kPrintQuality, "vrkacln.out", centre) {}

void PrintingDialog::OnOK() {
  // Nothing of the dialog is used after this, because the centre may have ended while the printer
  // was asked or a box was open.
  printFile(centre, *this, file_);
}

// ---- the printer's state ------------------------------------------------------------------------------------

CPrinterStateAlertDlg::CPrinterStateAlertDlg(CTSATabDlg& centre)
    : CentreDialog(IDD_PRINTER_ALERT, kPrinterAlert, centre) {}

BOOL CPrinterStateAlertDlg::OnInitDialog() {
  SetWindowText(centre.printer());
  SetDlgItemText(IDC_ALERT_STATUS, getStatusText(centre));
  SetDlgItemText(IDC_ALERT_DETAILS, getDetailText(centre));
  return CentreDialog::OnInitDialog();
}

// ---- printers -----------------------------------------------------------------------------------------------

BEGIN_MESSAGE_MAP(CPrinterChooserDlg, CentreDialog)
  ON_LBN_DBLCLK(IDC_PRINTERS, &CPrinterChooserDlg::OnOK)
END_MESSAGE_MAP()

CPrinterChooserDlg::CPrinterChooserDlg(CTSATabDlg& centre, const char* printers)
    : CentreDialog(IDD_PRINTER_CHOOSER, kPrinterChooser, centre), printers_(printers) {}

BOOL CPrinterChooserDlg::OnInitDialog() {
  // The names lie one behind the other, and an empty one ends the list. For "A", "Bc" and the end,
  // the offsets are 0 and 2, and the loop stops at 5.
  for (const char* name = printers_; *name; name += std::strlen(name) + 1) {
    const LRESULT row = SendDlgItemMessage(IDC_PRINTERS, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(name));
    // The offset goes with the row that the list box reports, so it stays right even if the box
    // sorts its names.
    SendDlgItemMessage(IDC_PRINTERS, LB_SETITEMDATA, static_cast<WPARAM>(row), name - printers_);
  }
  SendDlgItemMessage(IDC_PRINTERS, LB_SETCURSEL, 0);
  return CentreDialog::OnInitDialog();
}

void CPrinterChooserDlg::OnOK() {
  const LRESULT row = SendDlgItemMessage(IDC_PRINTERS, LB_GETCURSEL);
  // Without a chosen row, as in an empty list, the dialog stays open and only Cancel ends it, with
  // -1.
  if (row != LB_ERR)
    close(static_cast<int>(SendDlgItemMessage(IDC_PRINTERS, LB_GETITEMDATA, static_cast<WPARAM>(row))));
}

// ---- registration -------------------------------------------------------------------------------------------

CRegistrationDlg::CRegistrationDlg(CTSATabDlg& centre)
    : WhiteWindow(IDD_REGISTRATION, kRegistration, centre) {}

BOOL CRegistrationDlg::OnInitDialog() {
  // The base class goes first here, unlike in the other dialogs, and its answer is kept for the
  // end.
  const BOOL result = WhiteWindow::OnInitDialog();
  label(IDC_REGISTRATION_TEXT);
  setLink(IDOK, IDS_REGISTER, IDB_WEB_LINK, 20);
  setButton(IDCANCEL, IDS_CLOSE);
  return result;
}

void CRegistrationDlg::OnOK() {
  link(IDOK).FollowLink(getOption("IDO_REGISTRATION_SUBURL"), centre.serialNumber(), TRUE);
}

// ---- network ------------------------------------------------------------------------------------------------

CNetworkSettingsDlg::CNetworkSettingsDlg(CTSATabDlg& centre)
    : CentreDialog(IDD_NETWORK, kPageDialog, centre) {}

BOOL CNetworkSettingsDlg::OnInitDialog() {
  CheckDlgButton(IDC_NETWORK_ERRORS, centre.showsNetworkErrors);
  CheckDlgButton(IDC_PEER_TO_PEER, centre.isPeerToPeer);
  return CentreDialog::OnInitDialog();
}

void CNetworkSettingsDlg::OnOK() {
  // Both switches are handed over together, changed or not, before the window closes.
  centre.saveNetworkSwitches(IsDlgButtonChecked(IDC_NETWORK_ERRORS) != 0,
                             IsDlgButtonChecked(IDC_PEER_TO_PEER) != 0);
  close();
}

}  // namespace kiv
