#pragma once
#include "ui/status/dialogs/CentreWizard.h"

namespace kiv {

/// Printers with ink tanks have nothing to be led through: the sheet says so.
class TankSheet : public PaintedWindow<CentreWizard> {
protected:
  TankSheet(WindowKind kind, UINT title, UINT text, CTSATabDlg& centre)
      : PaintedWindow(kind, centre, getText(title)), text_(text) {}

  BOOL OnInitDialog() override;
  /// Nothing was to be printed.
  void leave() override { close(); }
  void OnClosed() { leave(); }
  DECLARE_MESSAGE_MAP()

private:
  const UINT text_;
  CStatic label_;
  CButton close_;
};

/// In place of the wizard that installs cartridges.
class CTankInstallSheet : public TankSheet {
public:
  explicit CTankInstallSheet(CTSATabDlg& centre);
};

/// In place of the one that looks whether they are right.
class CTankVerificationSheet : public TankSheet {
public:
  explicit CTankVerificationSheet(CTSATabDlg& centre);
};

}  // namespace kiv
