#pragma once
#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

/// How somebody leaves the wizard that installs: on its last page he says what he wants, on all others the maker of the
/// computer may have said it.
struct WizardEnd {
  bool placesIcon, launchesApp, isLastPage;

  static WizardEnd early();
};

/// Ends the installation but for its window, which is hidden from now on: tells the host, puts icons on the desktop,
/// starts the programs, and notes the day for later reminders. The centre lives as long as the wizard's window does, so
/// that goes last:
///
///   finishInstallation(centre, *this, WizardEnd::early());
///   mutex_.close();
///   close();
void finishInstallation(CTSATabDlg& centre, CWnd& wizard, const WizardEnd& end);

/// In the place of all other icons, where the installation has two steps.
void CreateTwoStepDesktopShortcut();

}  // namespace kiv
