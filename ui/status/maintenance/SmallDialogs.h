#pragma once
// Small windows: a text, and a button that does what the window is for.

#include "ui/status/dialogs/SessionDialog.h"

namespace kiv {

/// Prints a page, as often as one likes.
class PrintingDialog : public PlainDialog {
protected:
  PrintingDialog(UINT id, WindowKind kind, const char* file, CTSATabDlg& centre)
      : PlainDialog(id, kind, centre), file_(file) {}
  void OnOK() override;

private:
  const char* const file_;
};

class CCalibrationPageDlg : public PrintingDialog {
public:
  explicit CCalibrationPageDlg(CTSATabDlg& centre);
};

class CPrintQualityDlg : public PrintingDialog {
public:
  explicit CPrintQualityDlg(CTSATabDlg& centre);
};

/// Says why the printer does nothing.
class CPrinterStateAlertDlg : public CentreDialog {
public:
  explicit CPrinterStateAlertDlg(CTSATabDlg& centre);

private:
  BOOL OnInitDialog() override;
  void OnOK() override { close(); }
};

/// Ends with the chosen name's offset in the list, or with -1. Each name ends with a zero, the list with an empty name.
class CPrinterChooserDlg : public CentreDialog {
public:
  CPrinterChooserDlg(CTSATabDlg& centre, const char* printers);

private:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override { close(-1); }
  DECLARE_MESSAGE_MAP()

  const char* const printers_;
};

/// Leads to the page where customers register.
class CRegistrationDlg : public WhiteWindow<SessionDialog> {
public:
  explicit CRegistrationDlg(CTSATabDlg& centre);

private:
  BOOL OnInitDialog() override;
  void OnOK() override;
};

/// What the printer says and does in the network. OK keeps it at once.
class CNetworkSettingsDlg : public CentreDialog {
public:
  explicit CNetworkSettingsDlg(CTSATabDlg& centre);

private:
  BOOL OnInitDialog() override;
  void OnOK() override;
};

}  // namespace kiv
