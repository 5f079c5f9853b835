#include "ui/status/wizard/InstallTopics.h"

#include "ui/status/centre/WhiteWindow.h"
#include "ui/status/maintenance/CCartVerificationSheet.h"
#include "ui/status/pages/MainWindow.h"
#include "ui/status/wizard/CInstallBackendWizardSheet.h"
#include "ui/status/wizard/WizardEnd.h"
#include "ui/status/wizard/pages/InstallDialogs.h"
#include "ui/status/wizard/pages/InstallPages.h"

namespace kiv {
namespace {

using Wizard = CInstallBackendWizardSheet;

/// Goes by itself.
class InstallNote : public ClosingWindow<CInstallApp> {
public:
  InstallNote(CTSATabDlg& centre, int program) : ClosingWindow(kInstallNote, centre), program_(program) {}

  bool show() override {
    constexpr UINT kLongEnough = 5000;
    return CInstallApp::show(program_, centre) && SetTimer(1, kLongEnough, nullptr);
  }

protected:
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message != WM_TIMER) return ClosingWindow::WindowProc(message, wParam, lParam);
    DestroyWindow();
    centre.ShutDown(kind);
    return 0;
  }

private:
  const int program_;
};

/// Null when there is no such window now.
Wizard* openHidden(CTSATabDlg& centre, int topic) {
  auto wizard = std::make_unique<Wizard>(centre, topic, Wizard::kHidden);
  Wizard* opened = wizard.get();
  return centre.open(std::move(wizard)) ? opened : nullptr;
}

/// People are asked for the disc until it is there, or until they do not want it.
bool findPrograms(CTSATabDlg& centre) {
  for (INT_PTR answer = IDOK; answer == IDOK;) {
    const CompanionApps apps(centre);
    if (!apps.cdRootPath.IsEmpty() || apps.anyAppPreloaded || !isOption("IDO_BUNDLED_APPS")) return true;
    if (!centre.run(std::make_unique<CDConfirmation>(centre), &answer)) return false;
  }
  return false;
}

}  // namespace

int installPrinter(CTSATabDlg& centre, int topic) {
  const CString wish = centre.GetPreloadCustomValue(getOption("IDO_PLC_SECTION_NAME"),
                                                    getOption("IDO_PRELOAD_KEY_POSTINSTALLDIALOGS"));
  if (wish == "0") {
    centre.asksAtInstallation = false;
    return installRest(centre, topic);
  }
  if (!centre.isOnNetwork() && isOption("IDO_FORCE_CARTVERIFY_ATINSTALL") &&
      !centre.run(std::make_unique<CCartVerificationSheet>(centre, CCartVerificationSheet::kAtInstallation)))
    return 0;
  return centre.open(std::make_unique<Wizard>(centre, topic));
}

int installRest(CTSATabDlg& centre, int topic) {
  CInstallBackendPage1::SetJobStatusDefaults(centre);
  if (isOption("IDO_VORN_2STEP_INSTALLWIZARD_OPTION")) {
    centre.isSecondInstallationStep = true;
    return centre.open(std::make_unique<Wizard>(centre, topic));
  }
  if (Wizard* wizard = openHidden(centre, topic)) {
    {
      const Wizard::Work work(*wizard);
      wizard->apps.InstallBundledApps(wizard);
    }
    wizard->FinishFromPage();
  }
  return 0;
}

int showInstalledProgram(CTSATabDlg& centre, int topic) {
  const bool isOpen = centre.open(std::make_unique<MainWindow>(centre, MainWindow::kHome));
  const int program = topic < 417 ? topic - 401 : topic - 414;
  centre.open(std::make_unique<InstallNote>(centre, program));  // in front of it
  return isOpen;
}

int openInstallPage(CTSATabDlg& centre, int topic) {
  constexpr int kPrograms = 410;
  if (auto* earlier = static_cast<Wizard*>(centre.find(kInstallWizard))) {
    if (earlier->isInstalling()) return comeToFront(*earlier), 1;
    earlier->end(IDCANCEL);
  }
  if (topic == kPrograms && !findPrograms(centre)) return 0;
  return centre.open(std::make_unique<Wizard>(centre, topic));
}

int installPrograms(CTSATabDlg& centre, int topic) {
  if (Wizard* wizard = openHidden(centre, topic)) {
    const Wizard::Work work(*wizard);
    if (topic == 420)
      wizard->apps.InstallBundledApps(wizard);
    else
      wizard->apps.InstallFaxApplications(wizard);
    wizard->close();
  }
  return 1;
}

int askForFax(CTSATabDlg& centre, int) {
  CFaxConfirmation::Ask(centre);
  return 1;
}

int showFaxError(CTSATabDlg& centre, int topic) {
  centre.run(std::make_unique<FaxErrorDlg>(centre, topic == 430 ? 2 : 1));
  return 1;
}

}  // namespace kiv
