/*
 * Windows process calls on top of Child. Both CreateProcess functions refuse what they cannot
 * honour, then share create, which finds the program, starts it and publishes a handle each for
 * the process and its main thread. A thread from letRun waits for the child and ends both objects,
 * so waiting on a handle needs no system call for the child itself. WinExec goes through
 * CreateProcessA and keeps no handles.
 */
#include <unistd.h>

#include <algorithm>
#include <system_error>

#include "platform/base/Root.h"
#include "platform/include/processthreadsapi.h"
#include "platform/security/Accounts.h"
#include "platform/text/CodePage.h"
#include "platform/threads/Background.h"
#include "platform/threads/Thread.h"

namespace platform {
namespace {

class Process : public Execution {};

std::unique_ptr<Child> startProgram(const Command& command, bool detached,
                                    std::vector<std::string> variables) {
  // Without DETACHED_PROCESS the child keeps the streams of this process, for the other fields of
  // Surroundings stay at their defaults.
  return detached ? startInBackground(command, std::move(variables))
                  : std::make_unique<Child>(command.file, command.words,
                                            Child::Surroundings{std::move(variables)});
}

BOOL create(std::string_view commandLine, DWORD flags, std::vector<std::string> variables,
            PROCESS_INFORMATION& information) {
  Command command = findProgram(commandLine, root());
  if (command.file.empty()) return fail(ERROR_FILE_NOT_FOUND);
  try {
    auto child = startProgram(command, flags & DETACHED_PROCESS, std::move(variables));
    // Read now, because the child is moved away below.
    DWORD id = child->id();
    auto process = std::make_shared<Process>();
    auto mainThread = std::make_shared<Thread>();
    // The lambda holds its own references, so both objects last until the end even when the caller
    // closes the handles at once. The thread ends first: who sees the process ended finds its
    // thread ended too.
    letRun(std::move(child), [=](DWORD code) {
      mainThread->end(code);
      process->end(code);
    });
    // In Linux the main thread has the id of its process, hence the same number twice.
    information = {publish(process), publish(mainThread), id, id};
    return TRUE;
  } catch (const std::system_error& failure) {
    // Gets here when the program cannot be run, but also when no thread can be made to wait for
    // it.
    return fail(codeOfErrno(failure.code().value()));
  }
}

/// Of an environment block, as Linux has them.
std::vector<std::string> readVariables(const WCHAR* block) {
  // Each text ends with a zero, and an empty one ends the block: in "A=1", "B=2", "" the pointer
  // moves by 4 twice and stops. A null block gives no variables.
  std::vector<std::string> variables;
  for (; block && *block; block += std::u16string_view(block).size() + 1)
    variables.push_back(fromUtf16(block));
  return variables;
}

}  // namespace
}  // namespace platform

using namespace platform;

BOOL WINAPI CreateProcessA(LPCSTR application, LPSTR commandLine, LPSECURITY_ATTRIBUTES,
                           LPSECURITY_ATTRIBUTES, BOOL inheritHandles, DWORD flags, LPVOID environment,
                           LPCSTR directory, LPSTARTUPINFOA, LPPROCESS_INFORMATION information) {
  if (!commandLine || !information) return fail(ERROR_INVALID_PARAMETER);
  // Refused rather than ignored, so that no caller takes a request for fulfilled.
  if (application || inheritHandles || environment || directory) return fail(ERROR_NOT_SUPPORTED);
  return create(commandLine, flags, {}, *information);
}

BOOL WINAPI CreateProcessAsUserW(HANDLE token, LPCWSTR application, LPWSTR commandLine, LPSECURITY_ATTRIBUTES,
                                 LPSECURITY_ATTRIBUTES, BOOL inheritHandles, DWORD flags, LPVOID environment,
                                 LPCWSTR directory, LPSTARTUPINFOW, LPPROCESS_INFORMATION information) {
  if (!commandLine || !information) return fail(ERROR_INVALID_PARAMETER);
  // The block is read as UTF-16, so one without the flag for that cannot be taken.
  if (application || inheritHandles || directory || (environment && !(flags & CREATE_UNICODE_ENVIRONMENT)))
    return fail(ERROR_NOT_SUPPORTED);
  if (!find<Token>(token)) return FALSE;
  return create(fromUtf16(commandLine), flags, readVariables(static_cast<const WCHAR*>(environment)),
                *information);
}

// Results above 31 mean success, so errors are capped there: 2 stays 2, 193 becomes 31. A null
// line counts as an empty one, for which no program is found.
UINT WINAPI WinExec(LPCSTR commandLine, UINT) {
  constexpr UINT kLastFailure = 31;
  STARTUPINFOA startup{};
  PROCESS_INFORMATION started;
  std::string line = commandLine ? commandLine : "";
  if (!CreateProcessA(nullptr, line.data(), nullptr, nullptr, FALSE, DETACHED_PROCESS, nullptr, nullptr,
                      &startup, &started))
    return std::min<UINT>(GetLastError(), kLastFailure);
  // Closing them does not stop the program; the thread from letRun still collects its end.
  CloseHandle(started.hThread);
  CloseHandle(started.hProcess);
  return kLastFailure + 1;
}

BOOL WINAPI GetExitCodeProcess(HANDLE process, LPDWORD exitCode) {
  // The handle of this process is a constant and was never published, so it is answered without a
  // search.
  if (process != GetCurrentProcess()) return getExitCode(find<Process>(process), exitCode);
  *exitCode = STILL_ACTIVE;
  return TRUE;
}

// The product asks for the normal priority only; others would change nothing.
BOOL WINAPI SetPriorityClass(HANDLE process, DWORD) {
  return process == GetCurrentProcess() || find<Process>(process);
}

HANDLE WINAPI GetCurrentProcess() {
  return reinterpret_cast<HANDLE>(static_cast<LONG_PTR>(-1));
}

DWORD WINAPI GetCurrentProcessId() {
  return static_cast<DWORD>(getpid());
}
