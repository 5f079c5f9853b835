#include "ui/status/wizard/InstallWizard.h"

#include "ui/status/wizard/WizardEnd.h"

namespace kiv {

void InstallWizard::goOn() {
  constexpr int kAfterAlignment = 2;
  const bool areInstalled = AreAppsInstalled();
  const bool installsNow = !areInstalled && skipsDialogs && hasPrograms;
  if (installsNow && shared().product.CompareSetting("IDO_BUNDLED_APPS", 1)) InstallBundledApplications();
  if (centre.hasEnded()) return;
  LaunchInstallHelperSharing();
  if (centre.hasEnded()) return;
  // Programs that are there need no page of their own.
  ShowPageNumber(kAfterAlignment + (areInstalled && hasLanguagePage && !skipsDialogs));
}

void InstallWizard::FinishFromPage() {
  exit(WizardEnd::early());
}

}  // namespace kiv
