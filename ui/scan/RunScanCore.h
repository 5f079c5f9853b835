#pragma once
#include <afxwin.h>

#include <functional>

#include "ui/scan/ShowScanCoreResult.h"

namespace kiv {

/// What people have clicked and typed, and what this thread has not looked at yet, counts for nothing.
void forgetInput();

/// Nobody can use the main window meanwhile: neither with the mouse nor, by the control that has the focus, with the
/// keyboard. Nor does what people try there count afterwards.
class MainWindowDisabled {
public:
  MainWindowDisabled();
  ~MainWindowDisabled();
  MainWindowDisabled(const MainWindowDisabled&) = delete;

private:
  CWnd& window_;
  const HWND focus_;
  const bool wasEnabled_;  // one of these may lie in another
};

/// Lets the scan core work, which answers a result, with the main window disabled. Whether all went well; when not, the
/// person has read what happened.
bool runScanCore(ResultsOf table, const std::function<int()>& work);

}  // namespace kiv
