#pragma once
#include <array>

#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

/// The programs that come with the printer, numbered from 0 to 5, as one wizard finds them: on the installation disc, or put
/// on the computer by its maker, whose preload file names them.
class CompanionApps {
public:
  static constexpr int kCount = 6;

  /// Looks for the disc and for all programs.
  explicit CompanionApps(CTSATabDlg& centre);

  /// The root of the drive with the disc, "D:\". Empty without one: then nothing is found on a disc, nor started from it.
  CString disc;
  /// The name that this installation's language has on the discs.
  const CString language;
  bool anyAppOnCD = false, anyAppPreloaded = false;
  /// Nobody has to be asked which programs he wants, and in which language.
  bool skipDialog = false;

  /// Whether the program is to be installed. Some come back only with the next wizard.
  std::array<bool, kCount> isOffered{};

  /// Takes over what was chosen in a custom installation, once.
  void ResetInstallAppFlags();
  /// Whether the user's guide belongs to the installation.
  bool hasGuide() const;

  // Both return when all installers have ended. The wizard takes no clicks meanwhile; it may be missing.

  /// Copies the guide and, when nobody has to be asked, installs all programs.
  void InstallBundledApps(CWnd* wizard = nullptr);
  void InstallFaxApplications(CWnd* wizard = nullptr);

  // ---- for the installation of a single program -------------------------------------------------------------

  struct Place {
    bool isPreloaded = false;
    CString preloaded;         // its command line
    bool hasLanguage = false;  // the disc has it in the installation's language

    bool isKnown() const { return isPreloaded || hasLanguage; }
  };
  Place CheckBundledApp(int app) const;
  /// "IDO_BUNDLED_APP2_PATH" for "BUNDLED_APP#_PATH", which stands in for the option of each program.
  static CString getOption(const char* option, int app);
  static bool isOn(const char* option, int app);
  /// Japanese and Korean installations lack some.
  bool isExcluded(int app) const;

private:
  CTSATabDlg& centre_;
};

}  // namespace kiv
