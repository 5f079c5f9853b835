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

bool runProgram(const std::string& commandLine) {
  const Handle process = launch(commandLine);
  if (!process) return false;
  constexpr DWORD kPatience = 120'000;  // nobody's printer waits for ever for a program that hangs
  const HANDLE handle = process.get();
  const DWORD begin = GetTickCount();
  for (DWORD passed = 0; passed < kPatience; passed = GetTickCount() - begin) {
    if (MsgWaitForMultipleObjects(1, &handle, FALSE, kPatience - passed, QS_ALLINPUT) != WAIT_OBJECT_0 + 1)
      break;
    for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
      if (message.message == WM_QUIT) return PostQuitMessage(static_cast<int>(message.wParam)), true;
      TranslateMessage(&message);
      DispatchMessageA(&message);
    }
  }
  return true;
}

}  // namespace kiv
