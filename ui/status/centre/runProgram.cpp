/*
 * Starts another process and keeps this thread's messages flowing until it ends, so that the
 * windows go on painting and reacting. Each wake of the wait means either that the process is over
 * or that messages have come; in the second case the queue is emptied and the centre is asked
 * whether it has ended.
 */
#include "ui/status/centre/runProgram.h"

#include "framework/base/Handle.h"

namespace kiv {

/// False when the thread is to end: whoever waits outside hears of it, too.
static bool serveMessages() {
  for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
    if (message.message == WM_QUIT) {
      // PeekMessage has already taken WM_QUIT out of the queue, so it is posted again with the
      // same exit code for the outer loop.
      PostQuitMessage(static_cast<int>(message.wParam));
      return false;
    }
    if (AfxGetThread()->PreTranslateMessage(&message)) continue;
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
  return true;
}

std::optional<DWORD> runProgram(const CTSATabDlg& centre, std::string commandLine) {
  STARTUPINFOA startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION started{};
  if (commandLine.empty() ||
      !CreateProcessA(nullptr, commandLine.data(), nullptr, nullptr, FALSE,
                      NORMAL_PRIORITY_CLASS | DETACHED_PROCESS, nullptr, nullptr, &startup, &started))
    return {};
  CloseHandle(started.hThread);
  const Handle program(started.hProcess);
  const HANDLE ended = started.hProcess;
  // WAIT_OBJECT_0 is the process; waiting messages answer WAIT_OBJECT_0 + 1.
  while (MsgWaitForMultipleObjects(1, &ended, FALSE, INFINITE, QS_ALLINPUT) != WAIT_OBJECT_0)
    if (!serveMessages() || centre.hasEnded()) return {};
  DWORD answer = 0;
  GetExitCodeProcess(ended, &answer);
  return answer;
}

}  // namespace kiv
