#include "ui/status/wizard/CompanionInstaller.h"

#include <fileapi.h>
#include <setupapi.h>

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"
#include "ui/status/wizard/Languages.h"
#include "ui/status/wizard/LaunchProgram.h"
#include "ui/status/wizard/ProgramPlaces.h"
#include "ui/status/wizard/pages/InstallDialogs.h"

namespace kiv {
namespace {

template <class... Texts>
void log(const Texts&... texts) {
  (shared().spy.OutputData(static_cast<const char*>(texts)), ...);
}

CString quote(const CString& text) {
  return "\"" + text + "\"";
}

}  // namespace

// ---- command lines ------------------------------------------------------------------------------------------

struct CompanionInstaller::Call {
  int app;
  CString base;    // where the program is on the disc, with a backslash at its end
  CString folder;  // of the language
  CString name = getAppText("BUNDLED_APP#_NAME", app), parameter = getAppText("BUNDLED_APP#_PARAMETER", app);

  bool isInRoot() const { return isAppOption("APP#_IN_ROOT", app); }
  CString program() const { return (isInRoot() ? base : base + folder + "\\") + name; }

  // The forms.

  static Lines plain(const Call& call) { return {call.program() + call.parameter}; }
  static Lines withNumber(const Call& call) {
    return {call.program() + call.parameter + GetLangID(call.folder)};
  }
  static Lines withFolder(const Call& call) {
    return {call.program() + call.parameter + (call.isInRoot() ? call.folder : "")};
  }
  static Lines fax(const Call& call) {
    const bool isMicrosofts = isOption("IDO_SUPPORT_MS_FAX");
    return {call.base + call.name + (isMicrosofts ? " -s -a" : "") + call.parameter + GetLangID(call.folder) +
            (isMicrosofts ? "" : " /z-s")};
  }
  static Lines imageDesk(const Call& call) {
    return {call.base + call.name + call.parameter + GetLangID(call.folder) + " /z-s"};
  }
  static Lines textRecognition(const Call& call);
  static Lines koreanTextRecognition(const Call& call);
};

/// A package of the Windows Installer but for two languages. The backslash before the quotation mark is doubled, as
/// arguments want it.
CompanionInstaller::Lines CompanionInstaller::Call::textRecognition(const Call& call) {
  if (isSame(call.folder, IDS_KOREAN)) return koreanTextRecognition(call);
  if (isSame(call.folder, IDS_CHINESE) && isOption("IDO_USE_BUNDLED_APP2_DIRECTORY_FOR_CHINESE"))
    return {call.base + getOption("IDO_BUNDLED_APP2_DIRECTORY_FOR_CHINESE") + "\\" +
            getOption("IDO_BUNDLED_APP2_NAME_FOR_CHINESE") +
            getOption("IDO_BUNDLED_APP2_PARAMETER_FOR_CHINESE")};
  return {call.base + call.name + " " + quote(call.base + "\\") + " " +
          quote("/qn TRANSFORMS=" + GetTransformLangID(call.folder) +
                ".mst ABBYYUILANG=" + GetOcrUiLanguage(call.folder) + " INSTALLLEVEL=100")};
}

/// Unpacks itself, and is installed from there.
CompanionInstaller::Lines CompanionInstaller::Call::koreanTextRecognition(const Call& call) {
  const CString programs = GetProgramFilesDir(), place = programs + "\\" + getOption("IDO_PRINTER_MODEL");
  if (programs.IsEmpty()) return {CString()};  // else it would be a folder that everybody can make
  return {call.base + getOption("IDO_BUNDLED_APP2_DIRECTORY_FOR_KOREAN") + "\\" +
              getOption("IDO_BUNDLED_APP2_NAME_FOR_KOREAN") + " /T:" + quote(place),
          quote(place + "\\" + getOption("IDO_BUNDLED_APP2_BATNAME_FOR_KOREAN")) + " " + programs.Left(2) +
              " " + quote(place)};
}

CompanionInstaller::Form* const CompanionInstaller::kForms[CompanionApps::kCount][3] = {
    {Call::withNumber, nullptr, nullptr},
    {Call::plain, Call::fax, Call::withFolder},
    {Call::plain, Call::textRecognition, Call::imageDesk},
    {Call::plain, Call::plain, nullptr},
    {Call::plain, Call::plain, Call::plain},
    {Call::plain, nullptr, nullptr},
};

// ---- one program --------------------------------------------------------------------------------------------

int CompanionInstaller::InstallApp(int app) {
  const Kind kind = !isAppOption("BUNDLED_APP#_SPECIALPARAMS", app) ? kSimple
                    : isOption("IDO_AIO_FAMILY")                    ? kSpecialAIO
                                                                    : kSpecialPrinter;
  log("CSelectLanguage::InstallApp" + CString(std::to_string(app).c_str()) + "()");
  const int result = install(app, kind);
  if (app == 1 && result != 0 && isOption("IDO_SUPPORT_MS_FAX") && isOption("IDO_DISPLAY_MSFAX_ERROR"))
    CheckFaxInstallError();
  return result;
}

int CompanionInstaller::install(int app, Kind kind) {
  constexpr const char* kKinds[] = {"Simple", "SpecialAIO", "SpecialPrinter"};
  const CString step = CString(("InstallApp" + std::to_string(app)).c_str()) + kKinds[kind] + "()";
  if (kind != kSimple) log("CSelectLanguage::" + step);
  Form* const form = kForms[app][kind];
  if (!form) return log("!!!!!!Function not implemented!!!!!!!"), 0;

  const CString folder = getFolder(app), record = getAppText("BUNDLED_APP#_DIRNAME", app);
  if (app == 5) WriteLangIDToRegistry(folder, record);
  const CompanionApps::Place place = apps_.CheckBundledApp(app);
  if (place.appPreloaded()) {
    log(step + " 1");
    return launch(app, {place.preloadAppPath});
  }
  constexpr int kNotStarted = -1;
  if (apps_.cdRootPath.IsEmpty()) return kNotStarted;
  const bool isAsked = app == 1 && kind == kSimple && isOption("IDO_FORCE_INSTALL_APP1", 0);
  if (isAsked && !CFaxConfirmation::Ask(centre_)) return apps_.decline(app), 0;
  if (app != 0 && app != 5) WriteLangIDToRegistry(folder, record);
  log(step + " 2");
  return launch(app, form({app, apps_.cdRootPath + getAppText("BUNDLED_APP#_PATH", app), folder}));
}

CString CompanionInstaller::getFolder(int app) const {
  const CString& chosen = choice_.languages[static_cast<size_t>(app)];
  const bool ocrFlag = isTextRecognition(app);
  const CString folder = DisplayNameToFolder(chosen.IsEmpty() ? apps_.languageName : chosen, ocrFlag);
  const bool isChinese = isSame(folder, IDS_TRADITIONAL_CHINESE) || isSame(folder, IDS_SIMPLIFIED_CHINESE);
  return ocrFlag && isChinese && isOption("IDO_USE_BUNDLED_APP2_DIRECTORY_FOR_CHINESE") ? getText(IDS_CHINESE)
                                                                                        : folder;
}

/// One line after the other, as long as they can be started.
int CompanionInstaller::launch(int app, const Lines& lines) {
  constexpr int kHasEnded = 1;
  CInstallApp note;
  note.show(app, centre_);
  int result = 0;
  for (const CString& line : lines)
    if (result = LaunchProgram(line, true, wizard_); result != kHasEnded) return result;
  CompanionApps::hasRun[static_cast<size_t>(app)] = true;
  return result;
}

void CompanionInstaller::CheckFaxInstallError() {
  constexpr DWORD kUnknown = 1;
  log("CSelectLanguage::CheckFaxInstallError()");
  DWORD error = kUnknown;
  guard([&] {
    RegistryKey(getOption("IDO_MSFAXINSTALL_REG_PATH").GetString(), false, HKEY_LOCAL_MACHINE)
        .getValue(getOption("IDO_MSFAXINSTALL_REG_KEY").GetString(), error);
  });
  if (error) centre_.run(std::make_unique<FaxErrorDlg>(centre_, error));
}

// ---- all of them --------------------------------------------------------------------------------------------

bool CompanionInstaller::AreAppsInstalled() const {
  log("CSelectLanguage::AreAppsInstalled()");
  bool areInstalled = true;
  for (int app = 0; app < CompanionApps::kCount; ++app)
    if (isAppOption("APP#", app) && apps_.isOffered[static_cast<size_t>(app)])
      areInstalled &= CompanionApps::hasRun[static_cast<size_t>(app)];
  shared().spy.trace("bAppsInstalled:%d", int{areInstalled});
  return areInstalled;
}

void CompanionInstaller::InstallBundledApplications() {
  log("CSelectLanguage::InstallBundledApplications()");
  WriteLangIDToRegistry(apps_.languageName, getOption("IDO_BUNDLED_APPS_KEYNAME"));
  if (apps_.anyAppPreloaded) {
    log("Apps are Preload");
    InstallAppsInOrder(nullptr);
  } else if (apps_.anyAppOnCD) {
    log("Apps are on CD");
    installFromDiscs();
  }
}

void CompanionInstaller::installFromDiscs() {
  constexpr char kFirst[] = "IDO_CD1_FILENAME", kSecond[] = "IDO_CD2_FILENAME";
  if (IsCDInstalled(getOption(kFirst))) {
    log("Install the apps on CD1");
    InstallAppsInOrder(kFirst);
  }
  if (centre_.hasEnded() || !isOption("IDO_SUPPORT_TWO_CDS")) return;
  bool isWanted = false;
  for (int app = 0; app < CompanionApps::kCount; ++app) isWanted |= isDue(app, kSecond);
  const CString mark = getOption(kSecond);
  if (!isWanted || (!IsCDInstalled(mark) && !askForSecondDisc(mark))) return;
  log("Install the apps on CD2");
  InstallAppsInOrder(kSecond);
}

void CompanionInstaller::InstallAppsInOrder(const char* discOption) {
  const bool isFifthFirst = isOption("IDO_APP5_FIRST");
  for (const int app : isFifthFirst ? std::array{0, 5, 1, 2, 3, 4} : std::array{0, 1, 2, 3, 4, 5}) {
    if (centre_.hasEnded()) return;
    if (isDue(app, discOption)) InstallApp(app);
  }
}

/// Without a disc the computer's own copies are meant.
bool CompanionInstaller::isDue(int app, const char* discOption) const {
  const auto index = static_cast<size_t>(app);
  if (!isAppOption("APP#", app) || apps_.isExcluded(app)) return false;
  if (discOption && getAppText("APP#_CD", app) != getOption(discOption)) return false;
  const bool isForced =
      app == 1 && ((choice_.wantsApp1 && apps_.isOffered[1]) || isOption("IDO_FORCE_INSTALL_APP1"));
  return isForced || (apps_.isOffered[index] && !CompanionApps::hasRun[index]);
}

// ---- discs --------------------------------------------------------------------------------------------------

bool CompanionInstaller::IsCDInstalled(const CString& file) {
  log("CSelectLanguage::IsCDInstalled()");
  if (file != getOption("IDO_CD1_FILENAME") || GetDriveTypeA(apps_.cdRootPath) != DRIVE_CDROM)
    return apps_.SearchDirectory(file);
  log("Drive is CD_ROM DRIVE");
  while (!apps_.SearchDirectory(file)) {
    log(apps_.SearchDirectory("") ? "Incorrect CD in the Drive" : "No CD in the Drive");
    INT_PTR answer = IDCANCEL;
    if (!centre_.run(std::make_unique<CDConfirmation>(centre_), &answer) || answer != IDOK) return false;
  }
  log("Correct CD in the Drive");
  return true;
}

/// Wherever the person says that it is.
bool CompanionInstaller::askForSecondDisc(const CString& file) {
  log("Second CD is not present. Need to prompt for second cd");
  char place[MAX_PATH] = "";
  DWORD needed = 0;
  const UINT answer = SetupPromptForDiskA(
      wizard_ ? wizard_->m_hWnd : nullptr, nullptr, getOption("IDO_CD2_VOLUME"), apps_.cdRootPath, file,
      nullptr, IDF_CHECKFIRST | IDF_NODETAILS | IDF_NOSKIP | IDF_NOBROWSE, place, sizeof place, &needed);
  constexpr const char* kAnswers[] = {"DPROMPT_SUCCESS", "DPROMPT_CANCEL", "DPROMPT_SKIPFILE",
                                      "DPROMPT_BUFFERTOOSMALL", "DPROMPT_OUTOFMEMORY"};
  log("SetupPromptForDisk returned " +
      CString(answer < std::size(kAnswers) ? kAnswers[answer] : "unknown value"));
  if (answer != DPROMPT_SUCCESS || centre_.hasEnded()) return false;
  apps_.cdRootPath = place;
  if (apps_.cdRootPath.Right(1) != "\\") apps_.cdRootPath += "\\";
  log("The new drive letter is: ", apps_.cdRootPath);
  return true;
}

}  // namespace kiv
