#pragma once
#include "ui/status/centre/CTSATabDlg.h"
#include "ui/status/centre/WhiteWindow.h"

namespace kiv {

/// A wizard of the centre. Escape and the close box leave it, as its pages do.
class CentreWizard : public EnterPresses<CentreSheet> {
public:
  CentreWizard(WindowKind kind, CTSATabDlg& centre, const CString& title);

  BOOL PreTranslateMessage(MSG* message) override;
  /// Asks the host to close its session, and closes.
  virtual void leave();

protected:
  BOOL OnInitDialog() override;
  void OnClose() { leave(); }
  DECLARE_MESSAGE_MAP()
};

/// A page of one.
class WizardPage : public WhiteWindow<CPropertyPage> {
public:
  using WhiteWindow::WhiteWindow;

protected:
  CentreWizard& wizard() const { return *static_cast<CentreWizard*>(GetParent()); }
  CTSATabDlg& centre() const { return wizard().centre; }
  void OnLeave() { wizard().leave(); }
};

}  // namespace kiv
