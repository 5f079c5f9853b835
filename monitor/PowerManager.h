#pragma once
#include <windows.h>

#include <string>

#include "framework/base/SingleInstance.h"
#include "framework/threads/Thread.h"

namespace kiv {

/// Switches the printers of this computer off when it goes to sleep or shuts down, if the setting
/// "EnablePowerManagement" says so. The system tells windows of such things: this one is hidden, and has a thread of
/// its own inside the spooler.
class PowerManager : public SingleInstance<PowerManager> {
public:
  /// Closes the window. Before the module goes.
  using SingleInstance::destroyInstance;

  ~PowerManager();

  static void powerOffLocalPrinters();

private:
  friend SingleInstance;
  PowerManager();
  DWORD run(ThreadRun& thread);

  std::string className_;  // and title
  std::atomic<HWND> window_ = nullptr;
  std::unique_ptr<Thread> thread_;
};

}  // namespace kiv
