#pragma once
#include "ui/status/dialogs/CentreWizard.h"

namespace kiv {

/// Asks whether the customer takes part in the counting of use.
class CZunoWelcomePage : public WizardPage {
public:
  CZunoWelcomePage();

private:
  BOOL OnInitDialog() override;
  void OnYes();
  void OnHelp();
  DECLARE_MESSAGE_MAP()
};

class CZunoThankYouPage : public WizardPage {
public:
  CZunoThankYouPage();

private:
  BOOL OnInitDialog() override;
  void OnHelp();
  DECLARE_MESSAGE_MAP()
};

/// Leads customers into the counting of use:
///
///   welcome --Yes--> he takes part: thank you --close-->
///      |
///      +--No, or the wizard is closed--> he does not: shall we ask again? -->
class CZunoWizardSheet : public CentreWizard {
public:
  enum Page { kWelcome, kThankYou };
  explicit CZunoWizardSheet(CTSATabDlg& centre, Page first = kWelcome);

  void takePart();
  void leave() override;

private:
  CZunoWelcomePage welcome_;
  CZunoThankYouPage thankYou_;
};

}  // namespace kiv
