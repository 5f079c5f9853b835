#include "ui/status/centre/CTSATabDlg.h"

#include "ui/status/resources/resource.h"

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
    kInkReorder,
    kRegistrationReminder,
    kRegistration,
    kParticipationReminder,
    kParticipationWizard,
    kParticipationChoice,
};

}  // namespace

CTSATabDlg::CTSATabDlg() {
  newest = this;
}

CTSATabDlg* CTSATabDlg::current() {
  return newest;
}

int CTSATabDlg::Init(const char*, int, STATUSINFO*, PORTINFO*, TSACallback* callback) {
  callback_ = callback;
  if (!library_) {
    end();
    return 0;
  }
  if (!m_hWnd) Create(IDD_MAIN);
  return 1;
}

int CTSATabDlg::DoCallback(int code, void* data, int first, int second) {
  if (!callback_ || hasEnded_) return 0;
  shared().spy.OutputData("TSA DoCallback");
  return callback_(code, data, first, second);
}

bool CTSATabDlg::isOpen(int kind) const {
  if (kind == kMainWindow) return m_hWnd;
  return isBeingMade_[kind] || (windows_[kind] && windows_[kind]->window().m_hWnd);
}

bool CTSATabDlg::isAnyOpenBut(int kind) const {
  for (int other = kNoWindow; other < kKinds; ++other)
    if (other != kind && isOpen(other)) return true;
  return false;
}

bool CTSATabDlg::open(WindowKind kind, std::unique_ptr<CentreWindow> window, bool isHidden) {
  if (isOpen(kind) || hasEnded_) return false;
  discardClosed();
  CentreWindow& opened = *(windows_[kind] = std::move(window));
  isBeingMade_[kind] = true;
  const bool isShown = opened.show(isHidden);
  isBeingMade_[kind] = false;
  return isShown && !hasEnded_;
}

bool CTSATabDlg::run(WindowKind kind, std::unique_ptr<CentreWindow> window, INT_PTR* result) {
  if (isOpen(kind) || hasEnded_) return !hasEnded_;
  discardClosed();
  CentreWindow& opened = *(windows_[kind] = std::move(window));
  const INT_PTR choice = opened.run();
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
  if (isAnyOpenBut(kind)) return;
  newest = nullptr;  // so that the host may begin a new one at once
  DoCallback(CBNotifyTSAClosed);
  end();
  shared().spy.OutputData("Shuting down TSA");
}

void CTSATabDlg::end() {
  if (hasEnded_) return;
  hasEnded_ = true;
  if (newest == this) newest = nullptr;
  for (WindowKind kind : kEndOrder) {
    if (!windows_[kind]) continue;
    windows_[kind]->end(IDCANCEL);
    discardLater(std::move(windows_[kind]));
  }
  if (m_hWnd) DestroyWindow();
  discardLater(std::shared_ptr<CTSATabDlg>(this));
}

void CTSATabDlg::OnCancel() {
  DestroyWindow();
  ShutDown(kMainWindow);
}

}  // namespace kiv
