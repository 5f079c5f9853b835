#pragma once
#include <array>

#include "ui/status/maintenance/AlignmentPage.h"

namespace kiv {

/// Shows which cartridges the printer has, and has new ones accepted.
class CartridgesPage : public WizardPage {
public:
  CartridgesPage();

  void showCartridges();
  /// Why it is there once more.
  void showThatThereIsAnother();

private:
  BOOL OnInitDialog() override;
  /// As they will be when they are accepted.
  INKINFO accepted() const;
  void OnContinue();
  DECLARE_MESSAGE_MAP()

  std::array<DWORD, 2> shown_{};
};

/// Leads through what new cartridges need:
///
///   cartridges --Continue--> [one was new, or has not been aligned] alignment -->
///        |                   [else] -->
///        +-- one does not fit: says so, and stays
///
/// People often change both. For one that was put in meanwhile it begins anew instead of closing, once: who closes it
/// then does not want it.
class CCartVerificationSheet : public CentreWizard {
public:
  /// What the host has found: a change, an installation ... All look the same; a changed one names the printer.
  static constexpr int kInstall = 1, kChange = 2, kAtInstallation = 3, kChangeOne = 4;
  enum Page { kShowCartridges, kAlign };
  /// The steps from 6 on are those of the alignment.
  CCartVerificationSheet(CTSATabDlg& centre, int style, int firstStep = 0);

  void showRecords() override;
  void leave() override;
  /// It has led through all that are new by now.
  void noteChanges() { known_ = getChanges(); }

private:
  using Changes = std::array<bool, 2>;
  Changes getChanges() const {
    return {centre.ink.iChangedCartCount1 != 0, centre.ink.iChangedCartCount2 != 0};
  }

  Changes known_;
  CartridgesPage cartridges_;
  AlignmentPage alignment_;
};

}  // namespace kiv
