#pragma once
#include "ui/status/dialogs/CentreWizard.h"

namespace kiv {

/// Cleans the cartridges, and prints a page that shows whether it has helped.
class CleaningPage : public WizardPage {
public:
  CleaningPage();

private:
  void OnClean();
  void OnTest();
  DECLARE_MESSAGE_MAP()
};

class CCleanAndTestCartSheet : public CentreWizard {
public:
  explicit CCleanAndTestCartSheet(CTSATabDlg& centre);

private:
  CleaningPage page_;
};

}  // namespace kiv
