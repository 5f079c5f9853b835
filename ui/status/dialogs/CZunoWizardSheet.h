#pragma once
#include "ui/status/dialogs/CentreWizard.h"

namespace kiv {

/// What both pages have: a banner, a heading, and help.
class ZunoPage : public WizardPage {
protected:
  using WizardPage::WizardPage;
  void prepare(int heading, UINT text, int help);
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO*) { return OnHelp(), TRUE; }
  DECLARE_MESSAGE_MAP()
};

/// Asks whether the customer takes part in the counting of use.
class CZunoWelcomePage : public ZunoPage {
public:
  CZunoWelcomePage();

private:
  BOOL OnInitDialog() override;
  void OnYes();
  DECLARE_MESSAGE_MAP()
};

class CZunoThankYouPage : public ZunoPage {
public:
  CZunoThankYouPage();

private:
  BOOL OnInitDialog() override;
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
