#include "ui/status/centre/CTSATabDlg.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "ui/status/centre/Cartridges.h"
#include "ui/status/centre/StatusTexts.h"
#include "ui/status/centre/Topics.h"
#include "ui/status/maintenance/SmallDialogs.h"
#include "ui/status/pages/MainWindow.h"
#include "ui/status/resources/pages.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {
namespace {

CTSATabDlg* newest = nullptr;

/// The windows' objects go in this order, whatever they still have to do with each other.
constexpr WindowKind kEndOrder[] = {
    kSupplies,
    kCleaning,
    kCalibration,
    kInstallWizard,
    kTankVerification,
    kTankInstallation,
    kCartridges,
    kAlignment,
    kPrintQuality,
    kMainWindow,
    kInkReorder,
    kRegistrationReminder,
    kRegistration,
    kParticipationReminder,
    kParticipationWizard,
    kParticipationChoice,
    kInstallNote,
    kPrinterAlert,
    kPrinterChooser,
    kPageDialog,
    kInstallDialog,
};

void logRequest(int code, const void* data, int first, int second) {
  constexpr const char* kNames[] = {"",
                                    "CBGetStatus",
                                    "CBSendFile",
                                    "CBSendBytes",
                                    "CBSendAlignment",
                                    "CBInstallCarts",
                                    "CBNotifyTSAClosed",
                                    "CBOpenSession",
                                    "CBCloseSession",
                                    "CBCancelJob",
                                    "CBResumeJob",
                                    "CBResetChangeCount"};
  CSpy& spy = shared().spy;
  spy.OutputData(kNames[code]);
  if (!data) return;
  spy.OutputData(code);
  switch (code) {
    case CBGetStatus:
      spy.OutputData(static_cast<const STATUSINFO*>(data));
      break;
    case CBSendFile:
      spy.OutputData(static_cast<const char*>(data));
      break;
    case CBSendBytes:
      spy.OutputData(static_cast<const BYTE*>(data), first);
      break;
    case CBSendAlignment:
      spy.OutputData(static_cast<const ALIGNINFO*>(data));
      break;
    case CBInstallCarts:
    case CBResetChangeCount:
      spy.OutputData(static_cast<const INKINFO*>(data));
      break;
  }
  spy.OutputData(first);
  spy.OutputData(second);
}

}  // namespace

CTSATabDlg& CTSATabDlg::begin() {
  const auto centre = std::make_shared<CTSATabDlg>();
  newest = centre.get();
  centre->self_ = centre;
  return *centre;
}

CTSATabDlg* CTSATabDlg::current() {
  return newest;
}

// ---- what the host wants ------------------------------------------------------------------------------------

int CTSATabDlg::Init(const char* printer, int topic, const STATUSINFO* status, const PORTINFO* port,
                     TSACallback* callback) {
  if (!library_) {
    end();
    return 0;
  }
  callback_ = callback;
  printer_ = printer;
  CopyPortInfo(port);
  return InitAgain(topic, status);
}

int CTSATabDlg::InitAgain(int topic, const STATUSINFO* status) {
  asksAtInstallation = true;
  CopyStatusInfo(status);
  LoadPrinterSettings(printer_);
  int result = 0;
  guard([&] { result = openTopic(*this, topic); });
  ShutDown(kNoWindow);  // unless it has left a window open
  return result;
}

void CTSATabDlg::OnUpdate(int topic, STATUSINFO* status) {
  MainWindow* window = mainWindow();
  if (window && status && status->lpInk) correctCartridges(*status->lpInk);
  CopyStatusInfo(status);
  if (CentreWindow* wizard = find(kCartridges)) wizard->showRecords();
  if (!window) return;
  window->showRecords();
  // A message box may have been open meanwhile, and somebody has closed the window.
  if (topic != kOnlyStatus && mainWindow()) showTopic(*this, topic);
}

int CTSATabDlg::ChoosePrinter(const char* printers) {
  INT_PTR choice = 0;
  if (library_ && !*printers)
    QnlMessageBox(nullptr, getText(IDS_NO_PRINTER), getText(IDS_MAIN_TITLE), MB_OK);
  else if (library_ && !run(std::make_unique<CPrinterChooserDlg>(*this, printers), &choice))
    choice = -1;  // nobody has chosen
  end();
  return static_cast<int>(choice);
}

// ---- the printer --------------------------------------------------------------------------------------------

CString CTSATabDlg::title() const {
  return printer_ + " " + getPortText(port.iPortType);
}

int CTSATabDlg::DoCallback(int code, void* data, int first, int second) {
  if (!callback_ || hasEnded_) return 0;
  shared().spy.OutputData("TSA DoCallback");
  // A status is worth reading when the host has filled it.
  if (code != CBGetStatus) logRequest(code, data, first, second);
  const int result = callback_(code, data, first, second);
  if (code == CBGetStatus) logRequest(code, data, first, second);
  return result;
}

BOOL CTSATabDlg::CheckPrinterReady() {
  if (isOpen(kPrinterAlert)) return FALSE;
  const bool mayBeSilent =
      port.iPortType == PORTINFO::kParallel || port.iPortType == PORTINFO::kOtherParallel;
  if (mayBeSilent && !stored.isBidirectional) return TRUE;
  DoCallback(CBGetStatus, &m_InfoStruct);
  return CheckPrinterState();
}

bool CTSATabDlg::CheckPrinterState() {
  if (mayBeReady()) return !hasEnded_;
  run(std::make_unique<CPrinterStateAlertDlg>(*this));
  return false;
}

void CTSATabDlg::CartChangePathDetermination() {
  m_bPromptNewCart1 = ink.iChangedCartCount1 == 1;
  m_bPromptNewCart2 = ink.iChangedCartCount2 == 1;
  m_bPromptAlignmentCart1 = ink.iCart1AlignRequired == 1;
  m_bPromptAlignmentCart2 = ink.iCart2AlignRequired == 1;
  m_bPromptInstallAlignment = m_bPromptAlignmentCart1 || m_bPromptAlignmentCart2;
}

// ---- windows ------------------------------------------------------------------------------------------------

bool CTSATabDlg::isOpen(int kind) const {
  return windows_[kind] && windows_[kind]->window().m_hWnd;
}

bool CTSATabDlg::bringUp(int kind) const {
  if (!isOpen(kind)) return false;
  CWnd& window = windows_[kind]->window();
  if (window.IsIconic()) window.ShowWindow(SW_RESTORE);
  window.BringWindowToTop();
  return true;
}

bool CTSATabDlg::isAnyOpenBut(std::initializer_list<int> kinds) const {
  for (int kind = kNoWindow; kind < kKinds; ++kind)
    if (isOpen(kind) && std::find(kinds.begin(), kinds.end(), kind) == kinds.end()) return true;
  return false;
}

MainWindow* CTSATabDlg::mainWindow() const {
  return static_cast<MainWindow*>(find(kMainWindow));
}

CentreWindow* CTSATabDlg::keep(std::unique_ptr<CentreWindow> window) {
  if (bringUp(window->kind) || hasEnded_) return nullptr;
  discardClosed();
  return (windows_[window->kind] = std::move(window)).get();
}

bool CTSATabDlg::open(std::unique_ptr<CentreWindow> window) {
  CentreWindow* opened = keep(std::move(window));
  return opened && opened->show() && !hasEnded_;
}

bool CTSATabDlg::run(std::unique_ptr<CentreWindow> window, INT_PTR* result) {
  CentreWindow* opened = keep(std::move(window));
  if (!opened) return !hasEnded_;
  const INT_PTR choice = opened->run();
  if (result) *result = choice;
  return !hasEnded_;
}

void CTSATabDlg::discardClosed() {
  for (int kind = kNoWindow; kind < kKinds; ++kind)
    if (windows_[kind] && !isOpen(kind)) discardLater(std::move(windows_[kind]));
}

void CTSATabDlg::ShutDown(int kind) {
  if (hasEnded_ || !callback_) return;
  discardClosed();
  if (isAnyOpenBut({kind})) return;
  newest = nullptr;  // so that the host may begin a new one at once
  DoCallback(CBNotifyTSAClosed);
  end();
  shared().spy.OutputData("Shuting down TSA");
}

void CTSATabDlg::end() {
  if (hasEnded_) return;
  hasEnded_ = true;
  if (newest == this) newest = nullptr;
  // A modal one may belong to one of the others, and its loop would run on without it.
  for (const bool modal : {true, false})
    for (WindowKind kind : kEndOrder)
      if (windows_[kind] && windows_[kind]->isModal() == modal) windows_[kind]->end(IDCANCEL);
  for (WindowKind kind : kEndOrder)
    if (windows_[kind]) discardLater(std::move(windows_[kind]));
  discardLater(std::move(self_));
}

}  // namespace kiv
