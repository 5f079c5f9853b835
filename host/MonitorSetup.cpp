#include "host/MonitorSetup.h"

#include <winspool.h>
#include <winuser.h>

#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"
#include "framework/threads/Thread.h"
#include "host/SetupLog.h"

namespace kiv {
namespace {

constexpr DWORD kHangLimit = 5000;

std::string getMonitorName() {
  Localize::createInstance(nullptr);
  return Localize::getInstance().getPrintMonitorName();
}

void removeMonitorKey(const std::string& monitor) {
  guard([&] {
    RegistryKey::recurseDeleteKey("SYSTEM\\CurrentControlSet\\Control\\Print\\Monitors\\" + monitor);
  });
}

/// The monitor's own window holds the spooler back while it is there.
void closePowerWindow() {
  std::string name = "Power Management Window " + Localize::getInstance().getLocalId();
  if (HWND window = FindWindowA(name.c_str(), name.c_str())) SendMessageA(window, WM_CLOSE, 0, 0);
}

}  // namespace

void deleteMonitorNT() {
  guardStep("UninstallPrintMonitor() exception error=", [] {
    std::string monitor = getMonitorName(), environment;
    if (!DeleteMonitorA(nullptr, environment.data(), monitor.data()))
      logCode("DeleteMonitor() error=", static_cast<int>(GetLastError()));
  });
}

void deleteMonitor9x() {
  guardStep("UninstallPrintMonitor9x() exception error=", [] {
    std::string monitor = getMonitorName();
    closePowerWindow();
    Thread deleter([monitor](ThreadRun&) -> DWORD {
      guardStep("deleteMonitor9x() exception error=", [&] {
        std::string name = monitor;
        if (DeleteMonitorA(nullptr, nullptr, name.data())) return;
        logCode("deleteMonitor9x() ::DeleteMonitor() error=", static_cast<int>(GetLastError()));
        removeMonitorKey(monitor);
      });
      return 0;
    });
    deleter.start();
    if (!deleter.stop(kHangLimit)) removeMonitorKey(monitor);
  });
}

}  // namespace kiv
