#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <system_error>
#include <thread>

#include "platform/laws/Root.h"
#include "platform/threads/Child.h"
#include "platform/threads/CommandLine.h"
#include "platform/threads/Thread.h"

namespace platform {
namespace {

class Process : public Execution {};

/// Where programs without a console write: what a fault or a sanitizer says of them should not be lost.
Descriptor openErrorLog() {
  // Everybody may put things in that folder: neither a link nor a pipe that nobody reads will do.
  constexpr int kSafely = O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC;
  Descriptor log(open(runPath("errors.log").c_str(), O_WRONLY | O_CREAT | O_APPEND | kSafely, 0666));
  if (log) fchmod(log, 0666);
  return log;
}

std::unique_ptr<Child> startProgram(const Command& command, bool detached) {
  if (!detached) return std::make_unique<Child>(command.file, command.words, Child::Surroundings{});
  Descriptor nothing(open("/dev/null", O_RDWR | O_CLOEXEC)), errors = openErrorLog();
  return std::make_unique<Child>(
      command.file, command.words,
      Child::Surroundings{
          .input = nothing, .output = nothing, .errors = errors ? errors : nothing, .detached = true});
}

}  // namespace
}  // namespace platform

using namespace platform;

BOOL WINAPI CreateProcessA(LPCSTR application, LPSTR commandLine, LPSECURITY_ATTRIBUTES,
                           LPSECURITY_ATTRIBUTES, BOOL inheritHandles, DWORD flags, LPVOID environment,
                           LPCSTR directory, LPSTARTUPINFOA, LPPROCESS_INFORMATION information) {
  if (!commandLine || !information) return fail(ERROR_INVALID_PARAMETER);
  if (application || inheritHandles || environment || directory) return fail(ERROR_NOT_SUPPORTED);
  Command command = findProgram(commandLine, root());
  if (command.file.empty()) return fail(ERROR_FILE_NOT_FOUND);
  try {
    auto child = startProgram(command, flags & DETACHED_PROCESS);
    DWORD id = child->id();
    auto process = std::make_shared<Process>();
    auto mainThread = std::make_shared<Thread>();
    // Also takes the child's end from Linux when its handles are closed while it runs.
    std::thread([=, child = std::move(child)]() mutable {
      DWORD code = child->exitCode();
      child.reset();  // who sees the end finds nothing left of it
      mainThread->end(code);
      process->end(code);
    }).detach();
    *information = {publish(process), publish(mainThread), id, id};
    return TRUE;
  } catch (const std::system_error& failure) {
    return fail(codeOfErrno(failure.code().value()));
  }
}

BOOL WINAPI GetExitCodeProcess(HANDLE process, LPDWORD exitCode) {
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
