/*
 * Builds the installation wizard from its topic and the printer's options, and runs it from the
 * first page shown to the end. The constructor settles which pages there are, because later steps
 * find a page by its index. When the window opens, the sheet marks the installation as running,
 * does the work that comes before the first page, and then chooses that page. The pages come back
 * to it for installing programs, for the names of missing ones and for the exit, which finishes
 * the work before the mutex and the window go.
 */
#include "ui/status/wizard/CInstallBackendWizardSheet.h"

#include <algorithm>

#include "driver/settings/Alignment.h"
#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"
#include "ui/status/resources/installation.h"
#include "ui/status/wizard/CompanionInstaller.h"
#include "ui/status/wizard/PubFiles.h"
#include "ui/status/wizard/WizardEnd.h"
#include "ui/status/wizard/pages/AlignmentEntry.h"
#include "ui/status/wizard/pages/CSelectLanguage.h"
#include "ui/status/wizard/pages/InstallPages.h"
#include "ui/util/registry/PrinterKeys.h"

namespace kiv {
namespace {

/// Who may not write there does without it.
void write(const RegistryPlace& place, const char* name, DWORD value) {
  guard([&] { RegistryKey(place.path.GetString(), true, place.root).setValue(name, value); });
}

// Each of these topics opens on a page of its own, of a wizard that has them all; the last two need none.
constexpr int kPageTopics[] = {410, 412, 413, 414, 415, 416, 420, 421};

// It is special only without IDO_ZUNO_GUI_SUPPORTED; with that option the topic goes through begin
// like an ordinary installation.
constexpr int kRegistrationTopic = 600;

}  // namespace

BEGIN_MESSAGE_MAP(CInstallBackendWizardSheet, InstallWizard)
  ON_WM_SYSCOMMAND()
  ON_WM_DESTROY()
END_MESSAGE_MAP()

CInstallBackendWizardSheet::CInstallBackendWizardSheet(CTSATabDlg& centre, int topic, Visibility visibility)
    : InstallWizard(centre),
      apps(centre),
      topic_(topic),
      visibility_(visibility),
      twoStepInstall_(isOption("IDO_VORN_2STEP_INSTALLWIZARD_OPTION")) {
  // This has to come before addPages, which reads skipDialog to decide about the language page.
  skipDialog = apps.skipDialog;
  hasPrograms = apps.anyAppOnCD || apps.anyAppPreloaded;
  registrationWizard = topic == kRegistrationTopic && !isOption("IDO_ZUNO_GUI_SUPPORTED");
  if (isOption("IDO_AIO_FAMILY")) write(GetAIOKey("AIO"), "RestartBmgr", 0);
  addPages();
}

/// The object may go when the next wizard is there already.
void CInstallBackendWizardSheet::OnDestroy() {
  // Cleared here and not in exit, so the mark in the registry goes however the window is
  // destroyed.
  noteRunning(false);
  Default();
}

void CInstallBackendWizardSheet::noteRunning(bool isRunning) {
  write(GetOSKey(centre.printer(), "TSA"), "Install Running", isRunning);
}

// ---- pages ----------------------------------------------------------------------------------------------------

void CInstallBackendWizardSheet::add(std::unique_ptr<CPropertyPage> page) {
  // AddPage keeps just the pointer, so pages_ must own the page for as long as the sheet uses it.
  // Moving the unique_ptr leaves the page where it is.
  AddPage(page.get());
  pages_.push_back(std::move(page));
}

// The order is what getPageOfTopic and begin count on: start 0, alignment 1, languages 2 if added,
// then CInstallBackendPage4, the registration or connection page, CAreYouSure without the Zuno
// option, and the end. An installation in two steps closes with the congratulations right after
// alignment or languages.
void CInstallBackendWizardSheet::addPages() {
  const bool hasAllPages = std::ranges::find(kPageTopics, topic_) != std::end(kPageTopics);
  add(std::make_unique<CInstallBackendPage1>());
  add(makeAlignmentPage());
  languagePageAdded = hasAllPages || (isOption("IDO_BUNDLED_APPS") && !skipDialog);
  if (languagePageAdded) add(std::make_unique<CSelectLanguage>(apps, hasAllPages));
  if (twoStepInstall_) return add(std::make_unique<CInstallBackendCongratsPage>());
  add(std::make_unique<CInstallBackendPage4>());
  if (isOption("IDO_ZUNO_GUI_SUPPORTED")) {
    add(std::make_unique<CInstallBackendPage5Connect>());
  } else {
    add(std::make_unique<CInstallBackendPage5>());
    add(std::make_unique<CAreYouSure>());
  }
  add(std::make_unique<CInstallBackendPage3>());
}

// The order of the tests decides. Automatic alignment wins over whatever is inserted, and tanks
// are settled before cartridge numbers are read. A missing cartridge comes before a photo one, so
// a photo cartridge beside an empty place gets the page for a single cartridge.
std::unique_ptr<CPropertyPage> CInstallBackendWizardSheet::makeAlignmentPage() const {
  const INKINFO& ink = centre.ink;
  const auto isAny = [&](auto isKind) { return isKind(ink.iLogCartID1) || isKind(ink.iLogCartID2); };
  if (isOption("IDO_SUPPORT_AUTOALIGNMENT")) return std::make_unique<CInstallBackendAutoAlignPage2>();
  if (ink.InkStyle == INKINFO::kTanks) return std::make_unique<CInstallBackendPage2>();
  if (ink.InkStyle == INKINFO::kOneCartridge || isAny([](DWORD id) { return id == kNoCartridge; }))
    return std::make_unique<CInstallBackendSingleCartPage2>();
  if (isAny([](DWORD id) { return getCartridge(id) == Cartridge::kPhoto; }))
    return std::make_unique<CInstallBackendPhotoCartPage2>(centre.align);
  return std::make_unique<CInstallBackendCartPage2>();
}

// ---- the beginning --------------------------------------------------------------------------------------------

bool CInstallBackendWizardSheet::show() {
  return Create(nullptr, visibility_ == kShown ? WS_VISIBLE : 0);
}

BOOL CInstallBackendWizardSheet::OnInitDialog() {
  const BOOL result = InstallWizard::OnInitDialog();
  SetWindowText(getText(IDS_INSTALL_TITLE));
  announce();
  apps.ResetInstallAppFlags();
  const Work work(*this);
  // Programs may be installed in begin, and the centre can have ended by the time it returns; then
  // no page is shown.
  if (const int page = begin(); !centre.hasEnded()) ShowPageNumber(page);
  return result;
}

void CInstallBackendWizardSheet::announce() {
  noteRunning(true);
  CSpy& spy = shared().spy;
  const CString name = getOption("IDO_INSTALL_MUTEX");
  spy.OutputData(name);
  // FALSE means that the mutex is not owned: it serves by existing under its name while the handle
  // is open. CreateMutexA also succeeds when the name exists already.
  mutex_ = Handle(CreateMutexA(nullptr, FALSE, name));
  if (mutex_) {
    spy.OutputData("CreateMutex succeeded!");
  } else {
    spy.OutputData("CreateMutex failed!");
    spy.OutputData(GetLastError());
  }
}

// Counts from 0 with the language page in place, which these topics always have. The last page is
// 6, or 5 where the connection page replaces two others. Topics 420 and 421 are not in the table
// and give 0.
int CInstallBackendWizardSheet::getPageOfTopic() const {
  constexpr std::pair<int, int> kPages[] = {{416, 1}, {410, 2}, {413, 3}, {415, 4}, {414, 5}};
  if (topic_ == 412) return isOption("IDO_ZUNO_GUI_SUPPORTED") ? 5 : 6;
  const auto* row = std::ranges::find(kPages, topic_, &std::pair<int, int>::first);
  return row == std::end(kPages) ? 0 : row->second;
}

// Returns the index of the first page to show. Topics with a page of their own, and the
// registration wizard, leave before any file is copied or program installed.
int CInstallBackendWizardSheet::begin() {
  if (std::ranges::find(kPageTopics, topic_) != std::end(kPageTopics)) return getPageOfTopic();
  // Aims at CInstallBackendPage5, which stands at 3, or at 4 when the language page is in front of
  // it.
  if (registrationWizard) return kAfterAlignment + 1 + languagePageAdded;
  copyFiles();
  const bool hasNothingToAlign = centre.isOnNetwork() || centre.port.iPortType == PORTINFO::kUnknown ||
                                 isOption("IDO_SPECIFY_CARTRIDGE_INFO") || twoStepInstall_;
  // With something to align, the wizard starts on its first page and installs no programs here.
  // Otherwise they are installed at once, before a page shows.
  if (!hasNothingToAlign) return 0;
  if (isOption("IDO_BUNDLED_APPS")) apps.InstallBundledApps(this);
  LaunchInstallHelperSharing();
  // Only the first of two steps still begins at 0; the others skip the alignment.
  return twoStepInstall_ && !centre.isSecondInstallationStep ? 0 : kAfterAlignment;
}

void CInstallBackendWizardSheet::copyFiles() {
  PubFiles files(centre, apps.cdRootPath, apps.languageName);
  if (twoStepInstall_) {
    const CString preloadKey =
        centre.isSecondInstallationStep ? getOption("IDO_PLC_KEYNAME_TELEINIFILEPATH") : CString();
    files.CopyPubFiles(getOption("IDO_PHONENUMBER_INIFILE_NAME"), false, preloadKey);
    files.CopyZunoXmlFile();
  }
  if (isOption("IDO_INSTALL_OWN_USERGUIDE")) {
    shared().spy.OutputData("User Guide install feature is ON");
    files.CopyOwnUserGuide();
    files.CreateUserGuideShortcut();
  }
}

// ---- the work and the end -------------------------------------------------------------------------------------

bool CInstallBackendWizardSheet::AreAppsInstalled() {
  // A new CompanionInstaller is made for every call, so nothing can be kept in it from one call to
  // the next.
  return CompanionInstaller(centre, apps, this).AreAppsInstalled();
}
void CInstallBackendWizardSheet::InstallBundledApplications() {
  CompanionInstaller(centre, apps, this).InstallBundledApplications();
}

/// Who has opened it on its last page knows himself what is installed.
CString CInstallBackendWizardSheet::getMissingPrograms() const {
  constexpr int kLastPageTopic = 412;
  CString names;
  if (registrationWizard || topic_ == kLastPageTopic) return names;
  // Programs 0 and 2 missing give the strings 9013 and 9015, with a comma between them.
  for (const int app : apps.getMissing())
    names += (names.IsEmpty() ? "" : ", ") + getText(IDS_PROGRAM_NAMES + static_cast<UINT>(app));
  return names;
}

/// Only its pages end it.
void CInstallBackendWizardSheet::OnSysCommand(UINT command, LPARAM) {
  // Windows uses the low four bits of the command itself, so they are masked off: 0xF063 counts as
  // SC_CLOSE, 0xF060, too. Moving and the like go on to Default.
  if ((command & 0xFFF0) != SC_CLOSE) Default();
}

void CInstallBackendWizardSheet::exit(const WizardEnd& end) {
  const Work work(*this);  // it may wait for a program
  // The mutex stays until this is done, so the installation still shows as running during its last
  // work. The window closes last, and OnDestroy then clears the mark in the registry.
  finishInstallation(centre, *this, end);
  shared().spy.OutputData("Closing the Mutex");
  mutex_.close();
  close();
}

}  // namespace kiv
