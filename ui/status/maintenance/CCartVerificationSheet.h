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
  /// What the host has found: a change, an installation ... All look the same; a changed one names the printer.
  static constexpr int kInstall = 1, kChange = 2, kAtInstallation = 3, kChangeOne = 4;
  enum Page { kShowCartridges, kAlign };
  /// The steps from 6 on are those of the alignment.
  CCartVerificationSheet(CTSATabDlg& centre, int style, int firstStep = 0);

private:
  CartridgesPage cartridges_;
  AlignmentPage alignment_;
};

}  // namespace kiv
