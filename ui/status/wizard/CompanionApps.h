#pragma once
#include <array>
#include <vector>

#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

/// The programs that come with the printer, numbered from 0 to 5, as one wizard finds them: on the installation disc,
/// or put on the computer by its maker, whose preload file names them.
class CompanionApps {
public:
  static constexpr int kCount = 6;

  /// Looks for the disc and for all programs.
  explicit CompanionApps(CTSATabDlg& centre);

  /// The root of the drive with the disc, "D:\". Empty without one: then nothing is found on a disc, nor started from
  /// it.
  CString cdRootPath;
  /// The name that this installation's language has on the discs.
  CString languageName;
  bool anyAppOnCD = false, anyAppPreloaded = false;
  /// Nobody has to be asked which programs he wants, and in which language.
  bool skipDialog = false;
  /// What is there and wanted.
  std::array<bool, kCount> isOffered{};
  /// Somebody does not want it.
  void decline(int app);
  /// What should have been installed, and was not. Without its disc that is all that the product has.
  std::vector<int> getMissing() const;

  // Until the library is unloaded, also for later wizards.

  inline static std::array<bool, kCount> hasRun{};  // its installer has ended
  inline static bool docInstall = true;             // is wanted

  /// Takes over what was chosen in a custom installation, once.
  void ResetInstallAppFlags();

  // Both return when all installers have ended. The wizard takes no clicks meanwhile; it may be missing.

  /// Copies the guide and, when nobody has to be asked, installs all programs.
  void InstallBundledApps(CWnd* wizard = nullptr);
  void InstallFaxApplications(CWnd* wizard = nullptr);

  // ---- for the installation of a single program -------------------------------------------------------------

  struct Place {
    /// The command line of the computer's own copy, which counts when the disc lacks the language.
    CString preloadAppPath;
    bool appLangFound = false;  // on the disc, this installation's

    bool appPreloaded() const { return !preloadAppPath.IsEmpty() && !appLangFound; }
    bool isKnown() const { return !preloadAppPath.IsEmpty() || appLangFound; }
  };
  Place CheckBundledApp(int app) const;
  /// Also for folders; the name is seen from the disc's root.
  bool SearchDirectory(const CString& name) const;
  /// Japanese and Korean installations lack some.
  bool isExcluded(int app) const;

private:
  bool LocateInstallCD();
  bool needsNoDialog(int app, const Place& place) const;

  CTSATabDlg& centre_;
  std::array<bool, kCount> isDeclined_{};
};

// Options of each program: "BUNDLED_APP#_PATH" is IDO_BUNDLED_APP2_PATH for the program 2.

CString getAppText(const char* option, int app);
bool isAppOption(const char* option, int app, DWORD value = 1);
/// Some of its languages have other names and folders than those of the rest.
bool isTextRecognition(int app);

}  // namespace kiv
