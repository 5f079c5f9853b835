#pragma once
#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

// What people see while programs are installed.

/// Says which program is being installed, as long as it lives:
///
///   CInstallApp note;
///   note.show(3, centre);
///   LaunchProgram(...);
class CInstallApp : public CDialog {
public:
  CInstallApp() = default;
  ~CInstallApp() override { DestroyWindow(); }
  /// The program's number, from 0 to 5. The maker of the computer may have words of his own for it.
  bool show(int program, CTSATabDlg& centre);

protected:
  // Neither Escape nor the close box ends an installation.
  void OnOK() override {}
  void OnCancel() override {}
};

// These are questions:
//
//   INT_PTR answer = 0;
//   if (!centre.run(std::make_unique<CDConfirmation>(centre), &answer)) return;   // the centre has ended

/// Whether the computer shall send and receive faxes through this printer.
class CFaxConfirmation : public CentreDialog {
public:
  explicit CFaxConfirmation(CTSATabDlg& centre);
  /// 0 when it is not wanted, or when the centre has ended.
  static int Ask(CTSATabDlg& centre);

private:
  void OnContinue() { close(IDOK); }
  DECLARE_MESSAGE_MAP()
};

/// Asks for the installation disc: 1 when it is said to be in its drive.
class CDConfirmation : public CentreDialog {
public:
  explicit CDConfirmation(CTSATabDlg& centre);

private:
  void OnDisc() { close(IDOK); }
  DECLARE_MESSAGE_MAP()
};

/// Says why no fax can be sent.
class FaxErrorDlg : public CentreDialog {
public:
  FaxErrorDlg(CTSATabDlg& centre, DWORD type);

private:
  BOOL OnInitDialog() override;
  void OnOK() override { close(IDOK); }

  const DWORD type_;
};

}  // namespace kiv
