#include "ui/status/wizard/CompanionApps.h"

#include <fileapi.h>

#include <algorithm>
#include <cstring>

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"
#include "ui/status/wizard/CompanionInstaller.h"
#include "ui/status/wizard/Languages.h"
#include "ui/status/wizard/ProgramPlaces.h"
#include "ui/status/wizard/PubFiles.h"

namespace kiv {
namespace {

void log(const char* text) {
  shared().spy.OutputData(text);
}
void log(const CString& text, int value) {
  log(text);
  shared().spy.OutputData(value);
}

CString optionOf(const char* option, int app) {
  CString name = CString("IDO_") + option;
  name.Replace("#", std::to_string(app).c_str());
  return name;
}

/// Without a word from the system about a drive that is empty.
bool isOnDrive(const CString& path) {
  const UINT before = SetErrorMode(SEM_FAILCRITICALERRORS);
  const bool isThere = FileExists(path);
  SetErrorMode(before);
  return isThere;
}

}  // namespace

CString getAppText(const char* option, int app) {
  return getOption(optionOf(option, app));
}
bool isAppOption(const char* option, int app, DWORD value) {
  return isOption(optionOf(option, app), value);
}
bool isTextRecognition(int app) {
  return app == 2 && getAppText("BUNDLED_APP#_DIRNAME", app) != "IMGDESK";
}

// ---- what there is ------------------------------------------------------------------------------------------

CompanionApps::CompanionApps(CTSATabDlg& centre) : languageName(getText(IDS_OWN_LANGUAGE)), centre_(centre) {
  if (!LocateInstallCD()) log("First CD not found");
  if (!isOption("IDO_BUNDLED_APPS")) return;
  std::array<bool, kCount> skips;
  skips.fill(true);
  for (int app = 0; app < kCount; ++app) {
    if (!isAppOption("APP#", app)) continue;
    const Place place = CheckBundledApp(app);
    const bool isOnCD = SearchDirectory(getAppText("BUNDLED_APP#_DIRNAME", app));
    log(("App" + std::to_string(app) + "onCD").c_str(), isOnCD);
    anyAppOnCD |= isOnCD;
    anyAppPreloaded |= place.appPreloaded();
    isOffered[app] = isOnCD || place.appPreloaded();
    skips[app] = !isOffered[app] || needsNoDialog(app, place);
  }
  log("app0Skip, app1Skip, app2Skip, app3Skip, app4Skip, app5Skip (#1)");
  for (const bool skip : skips) shared().spy.OutputData(int{skip});
  skipDialog = !centre.asksAtInstallation || std::all_of(skips.begin(), skips.end() - 1, std::identity());
  log("skipDialog=", skipDialog);
}

/// On the drive that Windows is on, everybody could put a disc's programs.
bool CompanionApps::LocateInstallCD() {
  const CString mark = getOption("IDO_CD1_FILENAME");
  char windows[MAX_PATH] = "", roots[4 * 26 + 1] = "";
  GetWindowsDirectoryA(windows, sizeof windows);
  if (GetLogicalDriveStringsA(sizeof roots, roots) >= sizeof roots) return false;
  for (const char* root = roots; *root; root += std::strlen(root) + 1) {
    const bool isFloppy = *root == 'A' || *root == 'B';
    if (isFloppy || toupper(*root) == toupper(*windows) || !isOnDrive(root + mark)) continue;
    cdRootPath = root;
    return true;
  }
  return false;
}

bool CompanionApps::SearchDirectory(const CString& name) const {
  return !cdRootPath.IsEmpty() && isOnDrive(cdRootPath + name);
}

CompanionApps::Place CompanionApps::CheckBundledApp(int app) const {
  const bool hasOneChinese = app == 2 && getAppText("BUNDLED_APP#_DIRNAME", app) == "OCR" &&
                             isOption("IDO_USE_BUNDLED_APP2_DIRECTORY_FOR_CHINESE");
  const bool isChinese =
      isSame(languageName, IDS_TRADITIONAL_CHINESE) || isSame(languageName, IDS_SIMPLIFIED_CHINESE);
  const CString folder = hasOneChinese && isChinese ? getText(IDS_CHINESE) : languageName;
  Place place{centre_.GetPreloadCustomValue(getOption("IDO_SECTIONNAME"), getAppText("APP#KEYNAME", app)),
              SearchDirectory(getAppText("BUNDLED_APP#_PATH", app) + folder)};
  if (place.preloadAppPath == getOption("IDO_DEFAULTSTRING") || place.preloadAppPath == "Default" ||
      place.preloadAppPath == "0")
    place.preloadAppPath.Empty();
  return place;
}

bool CompanionApps::isExcluded(int app) const {
  const bool hasJapanese = app == 0 || app == 5 || !isAppOption("APP#_JAPANESE", app, 0);
  return (!hasJapanese && isSame(languageName, IDS_JAPANESE)) ||
         (app == 2 && isAppOption("APP#_KOREAN", app, 0) && isSame(languageName, IDS_KOREAN));
}

bool CompanionApps::needsNoDialog(int app, const Place& place) const {
  if (app == 0 || app == 5) return place.isKnown();
  if (isExcluded(app)) return true;
  if (!isAppOption("APP#_COMBO_SHOW_ALL_TIME", app)) return place.isKnown();
  const bool isAskedAnyway =
      app == 1 && !isOption("IDO_BUNDLED_APPS_DIALOGS_FOR_PRELOAD", 0) && !isOption("IDO_FOURINONE");
  return place.appPreloaded() && !isAskedAnyway;
}

void CompanionApps::decline(int app) {
  isOffered[static_cast<size_t>(app)] = false;
  isDeclined_[static_cast<size_t>(app)] = true;
}

std::vector<int> CompanionApps::getMissing() const {
  std::vector<int> missing;
  if (!isOption("IDO_BUNDLED_APPS")) return missing;
  const bool isUnknown = cdRootPath.IsEmpty() && !anyAppPreloaded;
  for (int app = 0; app < kCount; ++app) {
    const auto index = static_cast<size_t>(app);
    const bool isThere = isUnknown ? isAppOption("APP#", app) && !isDeclined_[index] : isOffered[index];
    if (isThere && !hasRun[index] && !isExcluded(app)) missing.push_back(app);
  }
  return missing;
}

// ---- custom installation ------------------------------------------------------------------------------------

void CompanionApps::ResetInstallAppFlags() {
  constexpr char kValue[] = "InstallSoftwareFlag";
  log("ResetInstallAppFlags()");
  bool isFound = false;
  for (const char* library : {"vrka", "vrkb"}) {
    const CString key = getOption("IDO_OEM_INKJET_IDENT") + "\\CustomInstall\\" + library;
    log("SubKey ==");
    log(key);
    Data chosen;
    guard(
        [&] { isFound = RegistryKey(key.GetString(), false, HKEY_LOCAL_MACHINE).getValue(kValue, chosen); });
    if (!isFound) continue;
    centre_.DeleteAnyRegKey(key, kValue);
    const DWORD choice = chosen.size() > 0 ? static_cast<BYTE>(chosen.data()[0]) : 0;
    // What is not there cannot be chosen.
    for (int app = 2; app <= 4; ++app)
      if (isAppOption("INS_ADVANCED_APP#", app - 1) && !(choice >> app & 1)) decline(app);
    if (isOption("IDO_INS_ADVANCED_APP4")) docInstall = choice & 0x20;
    break;
  }
  log("bKeyFound ==", isFound);
  for (int app = 1; app <= 4; ++app)
    log(("app" + std::to_string(app) + "Install ==").c_str(), isOffered[app]);
  log("docInstall ==", docInstall);
}

// ---- installation -------------------------------------------------------------------------------------------

void CompanionApps::InstallBundledApps(CWnd* wizard) {
  log("InstallBundledApps()");
  if (docInstall)
    PubFiles(centre_, cdRootPath, languageName).CopyPubFiles(getOption("IDO_USERGUIDE_NAME_XP"), true);
  if (!skipDialog || (!anyAppOnCD && !anyAppPreloaded)) return;
  CompanionInstaller installer(centre_, *this, wizard);
  if (!installer.AreAppsInstalled()) installer.InstallBundledApplications();
}

void CompanionApps::InstallFaxApplications(CWnd* wizard) {
  log("InstallFaxApplications()");
  CompanionInstaller installer(centre_, *this, wizard);
  for (const int app : {1, 3})
    if (!isExcluded(app) && isAppOption("APP#", app) && isOffered[app]) installer.InstallApp(app);
}

}  // namespace kiv
