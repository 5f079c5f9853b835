/*
 * Gives a program the console calls on top of its Linux standard input, which counts as a console
 * only while it is a terminal. A program without one can borrow the terminal of its parent with
 * AttachConsole(), which puts it in place of standard input and output. From then on
 * ReadConsoleA() watches the parent, too, and reports the end of input when that is gone.
 */
#include <fcntl.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <string>

#include "platform/base/Object.h"
#include "platform/include/wincon.h"
#include "platform/sockets/Conversation.h"

using namespace platform;

namespace {

// Holds nothing: its handle only stands for descriptor 0, which the calls use directly.
struct StandardInput : Object {};

// The process whose terminal this one has borrowed. Ctrl-C ends only that one, and what is typed then is the shell's.
std::atomic<int> lender = -1;

bool isTerminal(HANDLE handle) {
  return find<StandardInput>(handle) && isatty(STDIN_FILENO);
}

}  // namespace

BOOL WINAPI AttachConsole(DWORD process) {
  if (process != ATTACH_PARENT_PROCESS) return fail(ERROR_NOT_SUPPORTED);
  // Refused to a process that has a terminal already, or that does not lead a session of its own.
  if (isatty(STDIN_FILENO) || getsid(0) != getpid()) return fail(ERROR_ACCESS_DENIED);
  pid_t starter = getppid();
  std::string input = "/proc/" + std::to_string(starter) + "/fd/0";
  // Looked at before it is opened: a pipe would gain a writer.
  char name[64] = "";
  bool isDevice =
      readlink(input.c_str(), name, sizeof name - 1) > 0 && std::string_view(name).starts_with("/dev/");
  // O_NOCTTY keeps the terminal from becoming the controlling one of this session.
  Descriptor terminal(isDevice ? open(input.c_str(), O_RDWR | O_NOCTTY | O_CLOEXEC) : -1);
  if (!terminal || !isatty(terminal)) return fail(ERROR_INVALID_HANDLE);
  lender = static_cast<int>(syscall(SYS_pidfd_open, starter, 0));
  for (int standard : {STDIN_FILENO, STDOUT_FILENO}) dup2(terminal, standard);
  return TRUE;
}

HANDLE WINAPI GetStdHandle(DWORD which) {
  if (which != STD_INPUT_HANDLE) return fail(ERROR_NOT_SUPPORTED, INVALID_HANDLE_VALUE);
  static const HANDLE input = publish(std::make_shared<StandardInput>());
  return input;
}

BOOL WINAPI GetConsoleMode(HANDLE console, LPDWORD mode) {
  if (!isTerminal(console)) return fail(ERROR_INVALID_HANDLE);
  *mode = ENABLE_LINE_INPUT;
  return TRUE;
}

BOOL WINAPI ReadConsoleA(HANDLE console, LPVOID buffer, DWORD size, LPDWORD done, LPVOID) {
  *done = 0;
  if (!isTerminal(console)) return fail(ERROR_INVALID_HANDLE);
  // A pidfd becomes readable when its process ends. The call then succeeds with 0 bytes, which
  // callers take for the end of input, and leaves what is typed to others.
  if (lender >= 0 && waitForInput({lender, STDIN_FILENO}) == 0) return TRUE;
  ssize_t count;
  while ((count = read(STDIN_FILENO, buffer, size)) < 0)
    if (errno != EINTR) return fail(codeOfErrno(errno));
  *done = static_cast<DWORD>(count);
  return TRUE;
}
