#pragma once
#include <memory>
#include <vector>

#include "framework/base/Handle.h"
#include "ui/status/wizard/CompanionApps.h"
#include "ui/status/wizard/InstallHelper.h"
#include "ui/status/wizard/InstallWizard.h"

namespace kiv {

/// The wizard that leads from the printer's driver to a printer that works. While it is there, other programs see by a
/// mutex and by the registry that an installation runs.
///
/// Before it shows its first page it copies files, and where nobody has to align anything it installs programs, too:
/// that takes minutes.
class CInstallBackendWizardSheet : public InstallWizard {
public:
  enum Visibility { kShown, kHidden };  // hidden, it does its work alone

  /// The topic says on which page it begins, and which pages it has.
  CInstallBackendWizardSheet(CTSATabDlg& centre, int topic, Visibility visibility = kShown);

  bool show() override;
  void exit(const WizardEnd& end) override;
  CString getMissingPrograms() const override;

  CompanionApps apps;

protected:
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

private:
  bool AreAppsInstalled() override;
  void InstallBundledApplications() override;
  void LaunchInstallHelperSharing() override { helper_.run(centre, this); }

  void addPages();
  void add(std::unique_ptr<CPropertyPage> page);
  std::unique_ptr<CPropertyPage> makeAlignmentPage() const;

  void announce();
  void noteRunning(bool isRunning);
  /// Does what comes before the first page, and answers which one that is.
  int begin();
  int getPageOfTopic() const;
  void copyFiles();

  void OnSysCommand(UINT command, LPARAM place);
  void OnDestroy();

  const int topic_;
  const Visibility visibility_;
  const bool twoStepInstall_;
  std::vector<std::unique_ptr<CPropertyPage>> pages_;
  Handle mutex_;
  InstallHelper helper_;
};

}  // namespace kiv
