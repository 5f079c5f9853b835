#include "ui/status/wizard/InstallWizard.h"

#include "ui/status/wizard/WizardEnd.h"

namespace kiv {

void InstallWizard::goOn() {
  if (isInstalling_) return;
  const Work work(*this);
  const bool areInstalled = AreAppsInstalled();
  const bool installsNow = !areInstalled && skipDialog && hasPrograms;
  if (installsNow && isOption("IDO_BUNDLED_APPS")) InstallBundledApplications();
  if (centre.hasEnded()) return;
  LaunchInstallHelperSharing();
  if (centre.hasEnded()) return;
  // Programs that are there need no page of their own.
  showNext(kAfterAlignment + (areInstalled && languagePageAdded && !skipDialog));
}

void InstallWizard::showNext(int page) {
  ShowPageNumber(page);
  const HWND shown = GetActivePage()->m_hWnd;
  if (::GetActiveWindow() == m_hWnd && !::IsChild(shown, ::GetFocus()))
    ::SetFocus(::GetNextDlgTabItem(shown, nullptr, FALSE));
}

void InstallWizard::FinishFromPage() {
  if (!isInstalling_) exit(WizardEnd::early());
}

}  // namespace kiv
