#include "ui/driver/setup/Programs.h"

#include <windows.h>
#include <winuser.h>

#include "framework/base/Handle.h"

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

bool startProgram(const std::string& commandLine) {
  return static_cast<bool>(launch(commandLine));
}

bool runProgram(const std::string& commandLine) {
  const Handle process = launch(commandLine);
  if (!process) return false;
  const HANDLE handle = process.get();
  while (MsgWaitForMultipleObjects(1, &handle, FALSE, INFINITE, QS_ALLINPUT) == WAIT_OBJECT_0 + 1)
    for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
      TranslateMessage(&message);
      DispatchMessageA(&message);
    }
  return true;
}

}  // namespace kiv
