/*
 * Switches local printers off when the computer goes to sleep, runs low on battery or shuts down.
 * A thread of its own owns a hidden window, whose procedure recognizes these messages and has the
 * client enumerate the local printers, with a callback that sends the command to each. The thread
 * runs only when a setting turns it on. Its end is a handshake between the stop request and
 * window_.
 */
#include "monitor/PowerManager.h"

#include <winuser.h>

#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "monitor/Monitor.h"

namespace kiv {
namespace {

constexpr BYTE kPowerOff[] = {0xA5, 0x00, 0x05, 0x40, 0xE0, 0x83, 0x00, 0x02};

// Called back by enumPrinters() for a printer. It goes through the host on its own, inside the
// call that enumerates.
int powerOffPrinter(LONG, DWORD handle) {
  TraceScope trace(category::kPrintMonitor,
                   [=] { return StringBuilder("PowerManager::powerOffPrinter() handle=") << handle; });
  return trace.result(monitor().throughHost([&](KivClient& client) {
    // A printer that did not open is not closed either.
    if (int code = client.openPrinter(DWORD{handle})) return code;
    BYTE reply[64] = {};
    LONG length = 0;
    int code =
        client.exchangeNpaPrinter(DWORD{handle}, static_cast<const BYTE*>(kPowerOff), LONG{sizeof kPowerOff},
                                  static_cast<BYTE*>(reply), LONG{sizeof reply}, &length);
    // The result of the exchange is kept and answered, whatever closing does.
    client.closePrinter(DWORD{handle});
    return code;
  }));
}

// WM_ENDSESSION counts only with a nonzero wParam, as the end may still be called off. With
// ENDSESSION_LOGOFF in lParam just the user leaves, and the printers stay on.
bool isPowerGoing(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_POWERBROADCAST)
    return wParam == PBT_APMSUSPEND || wParam == PBT_APMSTANDBY || wParam == PBT_APMBATTERYLOW;
  return message == WM_ENDSESSION && wParam && !(lParam & ENDSESSION_LOGOFF);
}

LRESULT CALLBACK onMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  // Done before the message is answered, since Windows may suspend or end the process afterwards.
  if (isPowerGoing(message, wParam, lParam)) guard(PowerManager::powerOffLocalPrinters);
  if (message == WM_POWERBROADCAST || message == WM_ENDSESSION) return 0;
  // Ends the message loop in run(). WM_CLOSE leads here, because DefWindowProcA destroys the
  // window on it.
  if (message == WM_DESTROY) PostQuitMessage(0);
  return DefWindowProcA(window, message, wParam, lParam);
}

int fail(const char* operation) {
  // Taken first, as logging may change the last error.
  int code = static_cast<int>(GetLastError());
  log(category::kPrintMonitor, kLogDetail, [&] {
    return StringBuilder("PowerManager::initializeWindow().") << operation << " failed with rc=" << code;
  });
  log(category::kPrintMonitor, kLogDetail,
      [&] { return StringBuilder("PowerManager::winMain() rc=") << code; });
  return code;
}

}  // namespace

// The local id in the class name keeps the windows of different products apart. Without the
// setting the default 0 applies, and neither thread nor window is made.
PowerManager::PowerManager() : className_("Power Management Window " + Localize::getInstance().getLocalId()) {
  DWORD enabled = 0;
  LocalizedSettings().getLongDefault("Settings\\", "EnablePowerManagement", enabled, 0, kProductKey);
  if (!enabled) return;
  guard([this] {
    thread_ = std::make_unique<Thread>([this](ThreadRun& thread) { return run(thread); });
    thread_->start();
  });
}

PowerManager::~PowerManager() {
  // The request must come before window_ is read. run() stores window_ first and then looks for
  // the request, so at least one side sees the other and the window gets its WM_CLOSE.
  if (thread_) thread_->requestStop();
  if (HWND window = window_) SendMessageA(window, WM_CLOSE, 0, 0);
}

DWORD PowerManager::run(ThreadRun& thread) {
  WNDCLASSA windowClass = {};
  windowClass.lpfnWndProc = onMessage;
  windowClass.cbWndExtra = 4;
  windowClass.hInstance = monitor().getModule();
  windowClass.hCursor = LoadCursorA(nullptr, IDC_ARROW);
  windowClass.hbrBackground = reinterpret_cast<HBRUSH>(static_cast<ULONG_PTR>(COLOR_WINDOW + 1));
  windowClass.lpszClassName = className_.c_str();
  if (!RegisterClassA(&windowClass)) return static_cast<DWORD>(fail("RegisterClass"));
  // A hidden top-level window and not a message-only one, because those get no broadcasts such as
  // WM_POWERBROADCAST.
  HWND window = CreateWindowExA(0, className_.c_str(), className_.c_str(), WS_OVERLAPPEDWINDOW, CW_USEDEFAULT,
                                0, CW_USEDEFAULT, 0, nullptr, nullptr, monitor().getModule(), nullptr);
  if (!window) return static_cast<DWORD>(fail("CreateWindow"));
  window_ = window;
  ShowWindow(window, SW_HIDE);
  UpdateWindow(window);
  // An end that came before there was a window has found none to close.
  if (thread.isStopping()) PostMessageA(window, WM_CLOSE, 0, 0);
  // GetMessageA answers 0 for WM_QUIT and -1 for an error, and both end the loop.
  for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) DispatchMessageA(&message);
  window_ = nullptr;
  UnregisterClassA(className_.c_str(), monitor().getModule());
  return 0;
}

void PowerManager::powerOffLocalPrinters() {
  TraceScope trace(category::kPrintMonitor, "PowerManager::powerOffLocalPrinters()");
  monitor().throughHost(
      [](KivClient& client) { return client.enumPrinters("LOCAL_TRANSPORT", "", &powerOffPrinter); });
}

}  // namespace kiv
