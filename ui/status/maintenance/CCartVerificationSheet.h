#pragma once
#include "ui/status/maintenance/AlignmentPage.h"

namespace kiv {

/// Shows which cartridges the printer has, and has new ones accepted.
class CartridgesPage : public WizardPage {
public:
  CartridgesPage();

private:
  BOOL OnInitDialog() override;
  /// As they will be when they are accepted.
  INKINFO accepted() const;
  void OnContinue();
  DECLARE_MESSAGE_MAP()
};

/// Leads through what new cartridges need:
///
///   cartridges --Continue--> [one was new, or has not been aligned] alignment -->
///        |                   [else] -->
///        +-- one does not fit: says so, and stays
class CCartVerificationSheet : public CentreWizard {
public:
  enum Style { kInstall = 1, kChange, kAtInstallation, kOneCartridge, kOtherCartridge };
  enum Page { kCartridges, kAlignment };
  CCartVerificationSheet(CTSATabDlg& centre, Style style, Page first = kCartridges);

private:
  CartridgesPage cartridges_;
  AlignmentPage alignment_;
};

}  // namespace kiv
