/*
 * Runs blocking calls of the scan core behind a disabled main window, and tells of a failure
 * afterwards.
 */
#include "ui/scan/RunScanCore.h"

#include "ui/scan/CProgressDlg.h"
#include "ui/scan/CScanTestApp.h"

namespace kiv {

void forgetInput() {
  MSG message;
  for (auto [first, last] : {std::pair{WM_MOUSEFIRST, WM_MOUSELAST}, {WM_KEYFIRST, WM_KEYLAST}})
    while (PeekMessageA(&message, nullptr, first, last, PM_REMOVE)) {
    }
}

MainWindowDisabled::MainWindowDisabled()
    : window_(*theApp().m_pMainWnd), focus_(::GetFocus()), wasEnabled_(window_.IsWindowEnabled()) {
  ::SetFocus(nullptr);
  window_.EnableWindow(FALSE);
}

MainWindowDisabled::~MainWindowDisabled() {
  // A nested object found the window disabled already and leaves enabling it to the outer one.
  if (!wasEnabled_) return;
  // While the window is still disabled, or the waiting clicks would reach it.
  forgetInput();
  window_.EnableWindow();
  ::SetFocus(focus_);
}

bool runScanCore(ResultsOf table, const std::function<int()>& work) {
  int result;
  {
    const MainWindowDisabled disabled;
    result = work();
    CProgressDlg::CloseAll();
  }
  if (result) ShowScanCoreResult(result, table);
  return result == 0;
}

}  // namespace kiv
