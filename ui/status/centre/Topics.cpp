#include "ui/status/centre/Topics.h"

#include <algorithm>

#include "ui/status/dialogs/CInkReorderDlg.h"
#include "ui/status/dialogs/CSuppliesContactDlg.h"
#include "ui/status/dialogs/CZunoParticipate.h"
#include "ui/status/dialogs/CZunoReminderDlg.h"
#include "ui/status/dialogs/CZunoWizardSheet.h"
#include "ui/status/dialogs/TankSheets.h"
#include "ui/status/maintenance/CCartVerificationSheet.h"
#include "ui/status/maintenance/CCleanAndTestCartSheet.h"
#include "ui/status/maintenance/SmallDialogs.h"
#include "ui/status/pages/MainWindow.h"
#include "ui/status/resources/help.h"
#include "ui/status/wizard/InstallTopics.h"
#include "ui/util/links/CGUIUrlLink.h"
#include "ui/util/services/Help.h"
#include "ui/util/services/StatusTopic.h"
#include "ui/util/services/startProgram.h"

namespace kiv {
namespace {

using Action = int (*)(CTSATabDlg& centre, int topic);

// ---- the main window ----------------------------------------------------------------------------------------

template <MainWindow::Page page>
int openAt(CTSATabDlg& centre, int) {
  return centre.open(std::make_unique<MainWindow>(centre, page));
}
template <MainWindow::Page page>
int turnTo(CTSATabDlg& centre, int) {
  centre.mainWindow()->ShowPage(page);
  return 1;
}

/// The features, with one of their lists open.
int openList(CTSATabDlg& centre, int topic) {
  return centre.open(std::make_unique<MainWindow>(centre, MainWindow::kFeatures, topic - 105));
}

// ---- other windows ------------------------------------------------------------------------------------------

/// Beside the others; a main window waits for its end.
template <class Window>
int show(CTSATabDlg& centre, int = 0) {
  auto window = std::make_unique<Window>(centre);
  return centre.mainWindow() ? centre.run(std::move(window)) : centre.open(std::move(window));
}

/// On the page where it belongs.
template <Action action>
int onInkPage(CTSATabDlg& centre, int topic) {
  centre.mainWindow()->ShowPage(MainWindow::kInk);
  return action(centre, topic);
}

void openSession(CTSATabDlg& centre) {
  centre.DoCallback(CBOpenSession);
}

/// For pages that are printed from it.
template <class Window>
int runInSession(CTSATabDlg& centre, int) {
  openSession(centre);
  centre.run(std::make_unique<Window>(centre));
  return 1;
}

/// A printer that is busy or needs somebody cannot be looked after.
template <class Wizard>
int lookAfter(CTSATabDlg& centre, int) {
  centre.DoCallback(CBGetStatus, &centre.m_InfoStruct);
  const int status = centre.m_InfoStruct.iStatus;
  if ((status == STATUSINFO::kPrinting || status == STATUSINFO::kNeedsHelp) && !centre.CheckPrinterState())
    return 0;
  openSession(centre);
  return centre.open(std::make_unique<Wizard>(centre));
}

int printCalibration(CTSATabDlg& centre, int topic) {
  runInSession<CCalibrationPageDlg>(centre, topic);
  return 0;
}

int endAlignment(CTSATabDlg& centre, int) {
  if (CentreWindow* wizard = centre.find(kAlignment)) wizard->end(IDOK);
  return 1;
}

// ---- cartridges and tanks -----------------------------------------------------------------------------------

using Sheet = CCartVerificationSheet;

/// Products that only install cartridges print nothing then.
void openSessionToPrint(CTSATabDlg& centre) {
  if (isOption("IDO_PRINTER_CART_INSTALL_ONLY", 0)) openSession(centre);
}

int installInk(CTSATabDlg& centre, int) {
  if (centre.hasTanks()) return show<CTankInstallSheet>(centre);
  openSessionToPrint(centre);
  return centre.open(std::make_unique<Sheet>(centre, Sheet::kChange));
}

int verifyInk(CTSATabDlg& centre, int) {
  MainWindow* window = centre.mainWindow();
  if (!centre.CheckPrinterReady()) return window ? 0 : openAt<MainWindow::kHome>(centre, 0);
  if (window) window->ShowPage(MainWindow::kInk);
  if (centre.hasTanks()) return show<CTankVerificationSheet>(centre);
  openSessionToPrint(centre);
  return centre.run(std::make_unique<Sheet>(centre, Sheet::kInstall));
}

/// The host has seen which one was changed.
int changeOne(CTSATabDlg& centre, int) {
  openSession(centre);
  auto sheet = std::make_unique<Sheet>(centre, Sheet::kChangeOne);
  return centre.mainWindow() ? centre.open(std::move(sheet)) : centre.run(std::move(sheet));
}

int installCartridges(CTSATabDlg& centre, int) {
  if (!centre.CheckPrinterReady()) return 0;
  openSessionToPrint(centre);
  auto sheet = std::make_unique<Sheet>(centre, Sheet::kInstall);
  if (!centre.mainWindow()) return centre.run(std::move(sheet));
  centre.mainWindow()->ShowPage(MainWindow::kInk);
  return centre.open(std::move(sheet));
}

int changeCartridges(CTSATabDlg& centre, int) {
  openSessionToPrint(centre);
  if (MainWindow* window = centre.mainWindow()) window->ShowPage(MainWindow::kInk);
  return centre.run(std::make_unique<Sheet>(centre, Sheet::kChange));
}

/// The wizard goes on where it was left, at step 6 to 9.
int goOnWithCartridges(CTSATabDlg& centre, int topic) {
  return centre.run(std::make_unique<Sheet>(centre, Sheet::kChange, topic - 400));
}

// ---- registration, and the counting of use ------------------------------------------------------------------

bool hasParticipation() {
  return isOption("IDO_ZUNO_GUI_SUPPORTED");
}

template <class Window>
int openForParticipation(CTSATabDlg& centre, int) {
  return hasParticipation() && show<Window>(centre);
}

int openRegistration(CTSATabDlg& centre, int topic) {
  return (hasParticipation() ? show<CRegistrationDlg> : openInstallPage)(centre, topic);
}

int openReminder(CTSATabDlg& centre, int topic) {
  const auto title = topic == 650 ? CZunoReminderDlg::kOwnTitle : CZunoReminderDlg::kPrinterName;
  return hasParticipation() && centre.open(std::make_unique<CZunoReminderDlg>(centre, title));
}

int openParticipation(CTSATabDlg& centre, int topic) {
  if (centre.mainWindow() && topic == 651)
    shared().spy.OutputData(centre.isOpen(kParticipationWizard)
                                ? "CTSATabDlg::OnUpdate...ZunoWizard already open"
                                : "CTSATabDlg::OnUpdate...ZunoWizard not already open");
  const auto page = topic == 652 ? CZunoWizardSheet::kThankYou : CZunoWizardSheet::kWelcome;
  return hasParticipation() && centre.open(std::make_unique<CZunoWizardSheet>(centre, page));
}

// ---- ordering ink -------------------------------------------------------------------------------------------

/// False when no program for it is installed, or not any more.
bool startOrderProgram(CTSATabDlg& centre) {
  const CString program = centre.CheckOrderInkApp();
  return !program.IsEmpty() && startProgram(program.GetString()) == ERROR_SUCCESS;
}

int orderInk(CTSATabDlg& centre, int) {
  return startOrderProgram(centre) || show<CInkReorderDlg>(centre);
}

int orderInkOnline(CTSATabDlg& centre, int) {
  if (!startOrderProgram(centre)) CInkReorderDlg(centre).OrderOnline();
  return 1;
}

// ---- what leaves no window ----------------------------------------------------------------------------------

template <int result>
int answer(CTSATabDlg&, int) {
  return result;
}

int showContents(CTSATabDlg&, int) {
  WinHelpA(nullptr, getHelpFile(), HELP_CONTEXT, IDH_CONTENTS);
  return 0;
}

int showCountedHelp(CTSATabDlg& centre, int) {
  ZunoWinHelp(nullptr, getHelpFile(), HELP_CONTEXT, IDH_SAVING_INK, centre.serialNumber());
  return 0;
}

int showPrivacy(CTSATabDlg&, int) {
  CGUIUrlLink().FollowLink(getOption("IDO_PRIVACY_SUBURL"), TRUE);
  return 1;
}

// ---- the table ----------------------------------------------------------------------------------------------

constexpr auto kHome = MainWindow::kHome, kFeatures = MainWindow::kFeatures, kInk = MainWindow::kInk,
               kTroubleshooting = MainWindow::kTroubleshooting, kContact = MainWindow::kContact,
               kAdvanced = MainWindow::kAdvanced;

const struct Row {
  std::initializer_list<int> topics;
  Action open;  // without a main window
  Action show;  // with one
  // When this one is open it only comes up: nothing begins anew, and no busy printer is in the way.
  WindowKind window = kNoWindow;
} kTopics[] = {
    {{StatusTopic::kHome, 302}, openAt<kHome>, turnTo<kHome>},
    {{101}, openAt<kFeatures>, turnTo<kFeatures>},
    {{106, 107, 108}, openList, turnTo<kHome>},
    {{StatusTopic::kTroubleshooting, 224, 225, 301}, openAt<kTroubleshooting>, turnTo<kTroubleshooting>},
    {{103}, openAt<kInk>, turnTo<kInk>},
    {{104}, openAt<kContact>, turnTo<kContact>},
    {{105, 223}, openAt<kAdvanced>, turnTo<kAdvanced>},

    {{201, 202, 219}, showContents, showContents},
    {{204, 207, 210}, showContents, turnTo<kInk>},
    {{218}, showCountedHelp, showCountedHelp},
    {{StatusTopic::kSupplies, 205, 208, 211, 213, 215, 217, 220, 303},
     show<CSuppliesContactDlg>,
     onInkPage<show<CSuppliesContactDlg>>},
    {{206, 209, 212}, installInk, onInkPage<installInk>, kCartridges},
    {{216, 221}, verifyInk, verifyInk, kCartridges},
    {{214}, answer<1>, answer<1>},
    {{222}, answer<0>, answer<0>},

    {{StatusTopic::kAlignment},
     lookAfter<CAlignWizardSheet>,
     onInkPage<lookAfter<CAlignWizardSheet>>,
     kAlignment},
    {{StatusTopic::kCleaning},
     lookAfter<CCleanAndTestCartSheet>,
     onInkPage<lookAfter<CCleanAndTestCartSheet>>,
     kCleaning},
    {{StatusTopic::kCalibration}, printCalibration, printCalibration, kCalibration},
    {{307}, openAt<kHome>, onInkPage<endAlignment>},
    {{StatusTopic::kPrintQuality},
     runInSession<CPrintQualityDlg>,
     runInSession<CPrintQualityDlg>,
     kPrintQuality},
    {{313, 314, 315, 316}, changeOne, changeOne, kCartridges},
    {{400}, installPrinter, turnTo<kHome>},
    {{401}, installRest, turnTo<kHome>},
    {{402, 403, 417, 418, 419}, showInstalledProgram, turnTo<kHome>},
    {{410, 412, 413, 414, 415, 416}, openInstallPage, turnTo<kHome>},
    {{411}, askForFax, turnTo<kHome>},
    {{420, 421}, installPrograms, turnTo<kHome>},
    {{430, 431}, showFaxError, turnTo<kHome>},
    {{404}, installCartridges, installCartridges, kCartridges},
    {{405}, changeCartridges, changeCartridges, kCartridges},
    {{406, 407, 408, 409}, goOnWithCartridges, turnTo<kHome>, kCartridges},

    {{500}, answer<1>, turnTo<kHome>},
    {{600}, openRegistration, turnTo<kHome>},
    {{601}, openForParticipation<CRegistrationReminderDlg>, turnTo<kHome>},
    {{649, 650}, openReminder, turnTo<kHome>},
    {{651, 652}, openParticipation, openParticipation},
    {{653}, openForParticipation<CZunoParticipate>, turnTo<kHome>},
    {{StatusTopic::kInkOrder}, orderInk, orderInk},
    {{701}, orderInkOnline, orderInkOnline},
    {{800}, showPrivacy, showPrivacy},
};

const Row& find(int topic) {
  for (const Row& row : kTopics)
    if (std::ranges::find(row.topics, topic) != row.topics.end()) return row;
  return kTopics[0];
}

}  // namespace

int openTopic(CTSATabDlg& centre, int topic) {
  const Row& row = find(topic);
  return centre.bringUp(row.window) ? 0 : row.open(centre, topic);
}

void showTopic(CTSATabDlg& centre, int topic) {
  const Row& row = find(topic);
  if (!centre.bringUp(row.window)) row.show(centre, topic);
}

}  // namespace kiv
