#pragma once
#include "ui/status/centre/CTSATabDlg.h"
#include "ui/status/centre/WhiteWindow.h"

namespace kiv {

struct WizardEnd;

/// The wizard that installs, as its pages see it. The sheet says what it found on the computer, and does the work; the
/// pages lead from one to the next:
///
///   printer --> alignment --> [programs] --> support --> registration --> end
///
/// All that waits for a program serves the centre's windows meanwhile, and what ends the wizard may end the centre:
/// both are a handler's last act.
class InstallWizard : public EnterPresses<CentreSheet> {
public:
  explicit InstallWizard(CTSATabDlg& centre) : EnterPresses(kInstallWizard, centre) {}

  // Known before any page has a window.

  bool languagePageAdded = false;   // people choose the programs and their languages
  bool skipDialog = false;          // nobody chooses: the programs are installed as they are
  bool hasPrograms = false;         // on the disc, or preloaded
  bool registrationWizard = false;  // only the registration is wanted

  /// From the alignment: installs the programs unless people still choose them, shares the printer, and turns the page.
  void goOn();
  /// To the page that follows when programs have run. While they were waited for, no control could keep the focus: the
  /// page gets it, so that keys work on.
  void showNext(int page);
  int getLastPage() const { return GetTotalPages() - 1; }
  /// Names of the programs that should be there by now, and are not.
  virtual CString getMissingPrograms() const { return {}; }

  /// Programs are being installed as long as there is one. It may outlive the wizard's window, and the centre.
  class Work {
  public:
    explicit Work(InstallWizard& wizard)
        : isOuter_(!std::exchange(wizard.isInstalling_, true)), wizard_(wizard) {}
    ~Work() {
      if (isOuter_) wizard_.isInstalling_ = false;
    }
    Work(const Work&) = delete;

  private:
    const bool isOuter_;
    InstallWizard& wizard_;
  };
  bool isInstalling() const { return isInstalling_; }

  /// Ends the installation, and the wizard with it.
  virtual void exit(const WizardEnd& end) = 0;
  /// From a page before the last one.
  void FinishFromPage();
  /// Lets other computers print on a printer with a cable.
  virtual void LaunchInstallHelperSharing() = 0;

protected:
  static constexpr int kAfterAlignment = 2;  // a page

  virtual bool AreAppsInstalled() = 0;
  virtual void InstallBundledApplications() = 0;

private:
  bool isInstalling_ = false;  // questions about it may leave this window enabled
};

}  // namespace kiv
