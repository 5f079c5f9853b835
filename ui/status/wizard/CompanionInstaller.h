#pragma once
#include <vector>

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
    /// As the page shows them; empty: the installation's.
    std::array<CString, CompanionApps::kCount> languages;
    bool wantsApp1 = false;  // once more, although it is there
  };

  CompanionInstaller(CTSATabDlg& centre, CompanionApps& apps, CWnd* wizard)
      : CompanionInstaller(centre, apps, wizard, Choice()) {}
  CompanionInstaller(CTSATabDlg& centre, CompanionApps& apps, CWnd* wizard, Choice choice)
      : centre_(centre), apps_(apps), wizard_(wizard), choice_(std::move(choice)) {}

  /// Whether every program that is offered has been through its installer.
  bool AreAppsInstalled() const;
  /// From the computer's own copies or from both discs, which people are asked for.
  void InstallBundledApplications();
  /// 1 when its installer has ended, -1 when it could not be started, 0 when there was nothing to do.
  int InstallApp(int app);

private:
  /// What a program's installer is called with.
  struct Call;
  using Lines = std::vector<CString>;
  using Form = Lines(const Call&);
  /// By the option of each program: the plain one, or its own for all-in-ones and for printers. Null: there is none.
  enum Kind { kSimple, kSpecialAIO, kSpecialPrinter };
  static Form* const kForms[CompanionApps::kCount][3];

  void installFromDiscs();
  /// Whether the file's disc is in its drive. People are asked for the first disc.
  bool IsCDInstalled(const CString& file);
  bool askForSecondDisc(const CString& file);
  void InstallAppsInOrder(const char* discOption);
  bool isDue(int app, const char* discOption) const;

  int install(int app, Kind kind);
  /// The folder of the language that was chosen for it.
  CString getFolder(int app) const;
  int launch(int app, const Lines& lines);
  void CheckFaxInstallError();

  CTSATabDlg& centre_;
  CompanionApps& apps_;
  CWnd* const wizard_;
  const Choice choice_;
};

}  // namespace kiv
