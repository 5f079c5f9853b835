#pragma once
#include "ui/status/centre/CTSATabDlg.h"
#include "ui/status/centre/WhiteWindow.h"

namespace kiv {

/// A dialog for which the printer may have been kept busy: however it closes, the host hears first that it no longer
/// is.
class SessionDialog : public CentreDialog {
public:
  using CentreDialog::CentreDialog;

protected:
  /// What the dialog keeps when it closes.
  virtual void store() {}
  void OnCancel() override {
    centre.DoCallback(CBCloseSession);
    if (!m_hWnd) return;  // the host has closed it
    store();
    close();
  }
};

/// One that looks like all dialogs of the system.
using PlainDialog = EnterPresses<SessionDialog>;

}  // namespace kiv
