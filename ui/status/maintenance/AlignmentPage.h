#pragma once
#include "ui/status/dialogs/CentreWizard.h"

namespace kiv {

/// Prints lines, and tells the host which of them is the straightest.
class AlignmentPage : public WizardPage {
public:
  AlignmentPage();

private:
  BOOL OnInitDialog() override;
  void OnPrint();
  void OnAlign();
  DECLARE_MESSAGE_MAP()
};

/// Shows that page alone.
class CAlignWizardSheet : public CentreWizard {
public:
  explicit CAlignWizardSheet(CTSATabDlg& centre);

private:
  AlignmentPage page_;
};

}  // namespace kiv
