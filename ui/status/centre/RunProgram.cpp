#include "ui/status/centre/RunProgram.h"

namespace kiv {

std::optional<int> serveMessages() {
  std::optional<int> quit;
  for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
    if (message.message == WM_QUIT) {
      quit = static_cast<int>(message.wParam);
      continue;
    }
    if (AfxGetThread()->PreTranslateMessage(&message)) continue;
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
  return quit;
}

Handle startProgramToWaitFor(std::string commandLine) {
  STARTUPINFOA startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION started{};
  if (commandLine.empty() ||
      !CreateProcessA(nullptr, commandLine.data(), nullptr, nullptr, FALSE,
                      NORMAL_PRIORITY_CLASS | DETACHED_PROCESS, nullptr, nullptr, &startup, &started))
    return {};
  CloseHandle(started.hThread);
  return Handle(started.hProcess);
}

std::optional<DWORD> RunProgram(const CTSATabDlg& centre, std::string commandLine) {
  const Handle program = startProgramToWaitFor(std::move(commandLine));
  if (!program) return {};
  const HANDLE ended = program.get();
  while (MsgWaitForMultipleObjects(1, &ended, FALSE, INFINITE, QS_ALLINPUT) != WAIT_OBJECT_0) {
    if (const auto quit = serveMessages()) {
      PostQuitMessage(*quit);  // whoever waits outside hears of it, too
      return {};
    }
    if (centre.hasEnded()) return {};
  }
  DWORD answer = 0;
  GetExitCodeProcess(ended, &answer);
  return answer;
}

}  // namespace kiv
