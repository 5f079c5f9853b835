#include "platform/threads/ExitProcess.h"

#include <unistd.h>

#include <atomic>
#include <cstdio>

#include "platform/include/winbase.h"
#include "platform/threads/Coverage.h"
#include "platform/threads/ExitCode.h"

// There in a build for the address sanitizer.
extern "C" int __lsan_do_recoverable_leak_check() __attribute__((weak));
extern "C" void __lsan_do_leak_check() __attribute__((weak));

static std::atomic<void (*)()> lastAct = nullptr;

void platform::setLastAct(void (*act)()) {
  lastAct = act;
}

/// Other threads still run, and on a busy machine what one of them has can look lost for a moment. Only what is lost at
/// a second look counts.
static void checkForLeaks() {
  if (!__lsan_do_leak_check || __lsan_do_recoverable_leak_check() == 0) return;
  usleep(200'000);
  __lsan_do_leak_check();
}

void WINAPI ExitProcess(UINT exitCode) {
  static std::atomic<bool> isEnding = false;
  while (isEnding.exchange(true)) pause();  // another thread does it

  fcloseall();  // flushes without locks: fflush would wait for a thread that sits reading its input
  platform::writeCoverage();
  checkForLeaks();
  if (auto* act = lastAct.load()) act();
  platform::reportExitCode(exitCode);
  _exit(static_cast<int>(exitCode));
}
