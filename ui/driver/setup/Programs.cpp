#include "ui/driver/setup/Programs.h"

#include <windows.h>

#include "framework/base/Handle.h"
#include "ui/util/services/serveWindows.h"

namespace kiv {

static Handle launch(std::string commandLine) {
  STARTUPINFOA startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION started;
  if (!CreateProcessA(nullptr, commandLine.data(), nullptr, nullptr, FALSE, DETACHED_PROCESS, nullptr,
                      nullptr, &startup, &started))
    return {};
  CloseHandle(started.hThread);
  return Handle(started.hProcess);
}

bool runProgram(const std::string& commandLine) {
  const Handle process = launch(commandLine);
  if (!process) return false;
  constexpr DWORD kPatience = 120'000;  // nobody's printer waits for ever for a program that hangs
  // What comes next must not run beside this program, even when ours is to end.
  if (!serveWindows(kPatience, process.get())) WaitForSingleObject(process.get(), kPatience);
  return true;
}

}  // namespace kiv
