#include "platform/threads/ExitProcess.h"

#include <unistd.h>

#include <atomic>
#include <cstdio>

#include "platform/include/winbase.h"
#include "platform/threads/Coverage.h"
#include "platform/threads/ExitCode.h"

extern "C" void __lsan_do_leak_check() __attribute__((weak));  // there in a build for the address sanitizer

static std::atomic<void (*)()> lastAct = nullptr;

void platform::setLastAct(void (*act)()) {
  lastAct = act;
}

void WINAPI ExitProcess(UINT exitCode) {
  static std::atomic<bool> isEnding = false;
  while (isEnding.exchange(true)) pause();  // another thread does it

  fcloseall();  // flushes without locks: fflush would wait for a thread that sits reading its input
  platform::writeCoverage();
  if (__lsan_do_leak_check) __lsan_do_leak_check();
  if (auto* act = lastAct.load()) act();
  platform::reportExitCode(exitCode);
  _exit(static_cast<int>(exitCode));
}
