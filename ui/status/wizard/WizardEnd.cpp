/*
 * Does what remains when the wizard closes, whether on its last page or before it: desktop icons,
 * the first start of the product's programs, and the dates for later reminders. On the last page
 * the choices handed over in WizardEnd decide; when somebody leaves early, the maker's preload
 * file can still forbid single steps. Session and window are closed before any program starts.
 * Reminders are noted only after an early end.
 */
#include "ui/status/wizard/WizardEnd.h"

#include "ui/status/resources/resource.h"
#include "ui/status/wizard/LaunchProgram.h"
#include "ui/status/wizard/ProgramPlaces.h"
#include "ui/util/registry/CRegistry.h"
#include "ui/util/services/CDataRetriever.h"
#include "ui/util/shell/ShortcutCreation.h"

namespace kiv {
namespace {

CString inSystemFolder(const CString& path) {
  char system[MAX_PATH];
  GetSystemDirectoryA(system, sizeof system);
  return CString(system) + "\\" + path;
}

void log(const char* what, const CString& text) {
  shared().spy.OutputData(what);
  shared().spy.OutputData(text);
}

/// What the preload file says of a switch.
enum Wish { kNotSaid, kNo, kYes };
// Keeps silence apart from a refusal. Callers compare with kNo, so a switch that is not mentioned
// lets the step happen. Whatever is neither empty, the default text nor "1" is a no.
Wish readWish(CTSATabDlg& centre, const char* keyOption) {
  const CString value = centre.GetPreloadCustomValue(getOption("IDO_PLC_SECTION_NAME"), getOption(keyOption));
  if (value.IsEmpty() || value == getOption("IDO_DEFAULTSTRING")) return kNotSaid;
  return value == "1" ? kYes : kNo;
}

// ---- icons on the desktop -------------------------------------------------------------------------------------

void placeIcon(const CString& program, UINT name) {
  log("create desktop icon", program);
  ShortcutCreation().CreateShortcut(program, " ", getText(name), " ", 0, false, false,
                                    ShortcutCreation::kDesktop);
}

/// With the icon of that number in a library of the product.
void placeStatusIcon(const CString& folder, const CString& program, const CString& arguments,
                     const CString& icons, int icon) {
  ShortcutCreation().CreateShortcut(inSystemFolder(folder + program), arguments, getText(IDS_STATUS_SHORTCUT),
                                    inSystemFolder(folder + icons), icon, true, false,
                                    ShortcutCreation::kDesktop);
}

void CreateStatusProgramShortcut() {
  // Program and arguments have to come from the same family of Windows, so both hang on this one
  // answer.
  const bool isNt = CRegistry::GetOSPlatform() == CRegistry::kNtFamily;
  placeStatusIcon(
      getOption("IDO_TSA_EXECUTABLENAME_PATH"),
      getOption(isNt ? "IDO_TSA_EXECUTABLENAME_NT" : "IDO_TSA_EXECUTABLENAME_9X"),
      getOption(isNt ? "IDO_TSA_EXECUTABLENAME_NT_ARGUMENTS" : "IDO_TSA_EXECUTABLENAME_9X_ARGUMENTS"),
      getOption("IDO_ASSOCIATE_ICON_DLL_NAME"), 0);
}

void PlaceDesktopIcons(bool hasAllInOne, bool hasLaunchpad) {
  // The options choose the kind of icon before anybody looks at what is installed: a product with
  // Launchpad support whose Launchpad is missing gets no icon, not that of another program.
  if (isOption("IDO_SUPPORT_LAUNCHPAD")) {
    if (hasLaunchpad) placeIcon(GetLaunchpadExePath(), IDS_LAUNCHPAD_SHORTCUT);
  } else if (isOption("IDO_AIO_FAMILY")) {
    if (hasAllInOne) placeIcon(GetAIOExePath(), IDS_ALL_IN_ONE_SHORTCUT);
  } else {
    CreateStatusProgramShortcut();
  }
}

// ---- programs and reminders -----------------------------------------------------------------------------------

void startAllInOne(CTSATabDlg& centre, CWnd& wizard, const WizardEnd& end) {
  const CString program = GetAIOExePath();
  // With this option the program is started for its search, and launchesApp is not asked. The
  // preload file can forbid it even on the last page, which is also the only case in which the
  // wizard waits for its end.
  if (isOption("IDO_LAUNCH_MFDH_APPSEARCH")) {
    if (readWish(centre, "IDO_PRELOAD_KEY_LAUNCHAIO_APPSEARCH") != kNo)
      LaunchProgram(program + getOption("IDO_MFDH_APPSEARCH_PARAM"), end.isLastPage, &wizard);
  } else if (end.isLastPage ? end.launchesApp : readWish(centre, "IDO_PRELOAD_KEY_LAUNCHAIO") != kNo) {
    LaunchProgram(program, false);
  }
}

void startPrograms(CTSATabDlg& centre, CWnd& wizard, const WizardEnd& end) {
  const bool hasLaunchpad = VerifyLaunchpadExistence(), hasAllInOne = VerifyAIOExistence();
  if (!hasLaunchpad && !hasAllInOne) return;
  // The name of the preload switch depends on the product: only one with both Launchpad and
  // all-in-one support uses the first.
  const char* iconKey = isOption("IDO_SUPPORT_LAUNCHPAD") && isOption("IDO_AIO_FAMILY")
                            ? "IDO_PRELOAD_KEY_DESKTOPICON1"
                            : "IDO_PRELOAD_KEY_DESKTOPICON2";
  // placesIcon is needed in both cases; the preload file can only take the icon away after an
  // early end, never add one.
  if (end.placesIcon && (end.isLastPage || readWish(centre, iconKey) != kNo))
    PlaceDesktopIcons(hasAllInOne, hasLaunchpad);
  if (hasAllInOne) startAllInOne(centre, wizard, end);
  const bool wantsLaunchpad =
      end.isLastPage ? end.launchesApp : readWish(centre, "IDO_PRELOAD_KEY_LAUNCHTHELAUNCHPAD") != kNo;
  if (hasLaunchpad && isOption("IDO_SUPPORT_LAUNCHPAD") && wantsLaunchpad)
    LaunchProgram(GetLaunchpadExePath(), false);
}

/// Who left early is reminded some days after this one, unless he does not want it.
void noteDay(CTSATabDlg& centre, const char* reminderOption, const char* dayOption) {
  const CString day = getOption(dayOption);
  // The flag is kept for each printer. At 0 the stored day is deleted, so that none from an
  // earlier installation remains; any other value stores today's date.
  if (centre.GetRegFlag(getOption(reminderOption), centre.printer()) == 0)
    centre.DeleteRegValue(day, centre.printer());
  else
    centre.SetSystemDateValue(day, centre.printer());
}

}  // namespace

WizardEnd WizardEnd::early() {
  // In an installation of two steps, leaving early neither places an icon nor asks for a start
  // through these fields; in one of a single step it does both.
  const bool isOneStep = !isOption("IDO_VORN_2STEP_INSTALLWIZARD_OPTION");
  return {.placesIcon = isOneStep, .launchesApp = isOneStep, .isLastPage = false};
}

void CreateTwoStepDesktopShortcut() {
  const bool isNt5 = CRegistry::GetOSVer() >= CRegistry::kWin2000;
  // Before Windows 2000 the folder is empty, and the program and its icons are looked for directly
  // in the system folder.
  placeStatusIcon(isNt5 ? getOption("IDO_TSA_EXECUTABLENAME_WIN2000_PATH") : CString(),
                  getOption("IDO_TSA_EXECUTABLENAME"), getOption("IDO_DESKTOPICON_EXECUTABLENAME_ARGUMENTS"),
                  getOption("IDO_TSA_RESDLL"), 1);
}

void finishInstallation(CTSATabDlg& centre, CWnd& wizard, const WizardEnd& end) {
  CSpy& spy = shared().spy;
  spy.OutputData("CInstallBackendWizardSheet::ExitInstallBackendWizard()");
  // The braces after the first pair take over its type, a text and a bool; passed to Format, the
  // bool becomes an int, as %d needs.
  for (auto [text, value] : {std::pair("bPlaceIcon:%d", end.placesIcon),
                             {"bLaunchApp:%d", end.launchesApp},
                             {"bLastPage:%d", end.isLastPage}}) {
    CString line;
    line.Format(text, value);
    spy.OutputData(line);
  }
  centre.DoCallback(CBCloseSession);
  wizard.ShowWindow(SW_HIDE);
  // Does not look at placesIcon: in two steps this icon is made however the wizard ends.
  if (isOption("IDO_VORN_2STEP_INSTALLWIZARD_OPTION")) CreateTwoStepDesktopShortcut();
  startPrograms(centre, wizard, end);
  // Whoever came to the last page gets no reminder date, and his participation level is not
  // touched.
  if (end.isLastPage) return;
  noteDay(centre, "IDO_SHOWREGISTRATIONREMINDER_KEYNAME", "IDO_REGISTRATIONINSTALLTIME_KEYNAME");
  // Without this support both the second reminder and the participation level are left as they
  // are.
  if (!isOption("IDO_ZUNO_GUI_SUPPORTED")) return;
  noteDay(centre, "IDO_SHOWZUNOREMINDER_KEYNAME", "IDO_ZUNOINSTALLTIME_KEYNAME");
  CDataRetriever().SetParticipationLevel(0);
}

}  // namespace kiv
