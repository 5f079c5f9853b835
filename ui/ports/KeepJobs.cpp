/*
 * Runs the controls for keeping jobs and their timeout inside a port dialog. The dialog binds them
 * with exchange(), fills them with show(), passes on clicks, and at the end calls takeTimeout()
 * before saveTimeout(), which writes what the former has read. Two flags mirror the boxes, so the
 * answers need no window.
 */
#include "ui/ports/KeepJobs.h"

#include <cstdlib>

#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "ui/ports/Messages.h"
#include "ui/ports/UtilRuZi.h"

namespace kiv {
namespace {

constexpr char kTimeout[] = "TeojTimeout";
constexpr DWORD kNoTimeout = 0xFFFFFFFF;
constexpr int kMostMinutes = 9999, kMostDigits = 4;

}  // namespace

void KeepJobs::exchange(CDataExchange* exchange) {
  // Without the box keepBox_ stays unbound, show() returns early and isOn_ stays false, which
  // turns taking and saving into successes that do nothing.
  if (!exchange->m_pDlgWnd->GetDlgItem(IDC_KEEP_JOBS)) return;
  DDX_Control(exchange, IDC_KEEP_JOBS, keepBox_);
  DDX_Control(exchange, IDC_HAS_TIMEOUT, timeoutBox_);
  DDX_Control(exchange, IDC_MINUTES, field_);
  DDX_Control(exchange, IDC_MINUTES_ARROWS, arrows_);
}

void KeepJobs::show(bool isOn) {
  if (!keepBox_.m_hWnd) return;
  field_.SetLimitText(kMostDigits);
  arrows_.SetRange(1, kMostMinutes);
  LocalizedSettings().getLong(kPortSettings, kTimeout, minutes_, kSharedKey);

  isOn_ = isOn;
  hasTimeout_ = false;
  keepBox_.SetCheck(isOn ? BST_CHECKED : BST_UNCHECKED);
  timeoutBox_.SetCheck(BST_UNCHECKED);
  timeoutBox_.EnableWindow(FALSE);
  enableMinutes(FALSE);
  field_.SetWindowText("");
  if (isOn) open();
}

void KeepJobs::open() {
  timeoutBox_.EnableWindow();
  if (minutes_ != kNoTimeout) {
    timeoutBox_.SetCheck(BST_CHECKED);
    hasTimeout_ = true;
  }
  // With 15 stored, the box is checked and the field shows 15. Text typed before keeping was
  // switched off and on again is replaced by minutes_.
  field_.SetWindowText(minutes_ == kNoTimeout ? "" : std::to_string(minutes_).c_str());
  enableMinutes(timeoutBox_.GetCheck() == BST_CHECKED);
}

void KeepJobs::enableMinutes(BOOL enable) {
  field_.EnableWindow(enable);
  arrows_.EnableWindow(enable);
}

void KeepJobs::toggle() {
  isOn_ = !isOn_;
  if (isOn_) return open();
  timeoutBox_.EnableWindow(FALSE);
  enableMinutes(FALSE);
}

void KeepJobs::toggleTimeout() {
  hasTimeout_ = !hasTimeout_;
  enableMinutes(hasTimeout_);
}

bool KeepJobs::takeTimeout() {
  if (!isOn_ || !hasTimeout_) return true;
  CString text;
  field_.GetWindowText(text);
  // An empty field or one without leading digits gives 0, the value refused below.
  minutes_ = static_cast<DWORD>(std::atoi(text));
  if (minutes_ != 0) return true;
  log(category::kPortMonitorUI, kLogDetail, [&] {
    return StringBuilder(" Error while valdating TEOJ Timeout Value, TEOJ Timeout = ") << minutes_;
  });
  showMessage(*field_.GetParent(), IDS_INVALID_TIMEOUT, IDS_ERROR, MB_ICONERROR);
  askAgain(field_);
  return false;
}

int KeepJobs::saveTimeout() const {
  if (!isOn_) return ERROR_SUCCESS;
  bool isSaved =
      LocalizedSettings().setLong(kPortSettings, kTimeout, hasTimeout_ ? minutes_ : kNoTimeout, kSharedKey);
  return isSaved ? ERROR_SUCCESS : static_cast<int>(GetLastError());
}

}  // namespace kiv
