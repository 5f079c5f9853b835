#pragma once
#include "ui/status/wizard/CompanionApps.h"

namespace kiv {

/// Installs the companion programs, one after the other. Whatever an installer answers, the next one follows.
///
///   CompanionInstaller installer(centre, apps, this);
///   if (!installer.AreAppsInstalled()) installer.InstallBundledApplications();
class CompanionInstaller {
public:
  /// What somebody has chosen on the page with the languages.
  struct Choice {
    std::array<CString, CompanionApps::kCount>
        languages;           // as the page shows them; empty: the installation's
    bool wantsApp1 = false;  // once more, although it is there
  };

  CompanionInstaller(CTSATabDlg& centre, CompanionApps& apps, CWnd* wizard, Choice choice = {})
      : centre_(centre), apps_(apps), wizard_(wizard), choice_(std::move(choice)) {}

  /// Whether every program that is offered has been through its installer.
  bool AreAppsInstalled() const;
  /// From the computer's own copies or from both discs, which people are asked for.
  void InstallBundledApplications();
  /// 1 when its installer has ended, -1 when it could not be started, 0 when there was nothing to do.
  int InstallApp(int app);

private:
  CTSATabDlg& centre_;
  CompanionApps& apps_;
  CWnd* const wizard_;
  const Choice choice_;
};

}  // namespace kiv
