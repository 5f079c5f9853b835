/*
 * Starts a process from a command line and, if asked, waits for its end while dispatching the
 * calling thread's window messages. The exit code is not passed on: true means that the process
 * started.
 */
#include "setup/coinstaller/Process.h"

#include <winuser.h>

#include "framework/base/Handle.h"
#include "setup/coinstaller/Trace.h"

namespace kiv {

bool runApp(const std::string& commandLine, bool wait) {
  TraceFunction function("runApp");
  STARTUPINFOA startup{};
  startup.cb = sizeof startup;
  PROCESS_INFORMATION started{};
  std::string line = commandLine;  // the call may write into it
  if (!CreateProcessA(nullptr, line.data(), nullptr, nullptr, FALSE, DETACHED_PROCESS | NORMAL_PRIORITY_CLASS,
                      nullptr, nullptr, &startup, &started)) {
    trace(kFailure, "Failed to start process <%s> with error %u", commandLine.c_str(), GetLastError());
    return false;
  }
  trace(kLibrary, "Successfully start process %s", commandLine.c_str());
  Handle process(started.hProcess), thread(started.hThread);
  constexpr DWORD kMessagePause = 50;
  // Each timeout of 50 ms empties the message queue and waits again. Any other result, the
  // process's end or a failed wait, leaves the loop.
  while (wait && WaitForSingleObject(process.get(), kMessagePause) == WAIT_TIMEOUT)
    for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) DispatchMessageA(&message);
  return true;
}

}  // namespace kiv
