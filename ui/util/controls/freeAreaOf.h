#pragma once
#include <afxwin.h>

namespace kiv {

/// Where windows can lie, without the desktop's panels: on the monitor that has this one.
inline CRect freeAreaOf(const CWnd* window) {
  MONITORINFO monitor{};
  monitor.cbSize = sizeof monitor;
  GetMonitorInfoA(MonitorFromWindow(window->GetSafeHwnd(), MONITOR_DEFAULTTONEAREST), &monitor);
  return monitor.rcWork;
}

}  // namespace kiv
