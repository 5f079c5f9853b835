#include <unistd.h>

#include <cerrno>

#include "platform/include/wincon.h"
#include "platform/laws/Object.h"

using namespace platform;

namespace {

struct StandardInput : Object {};

bool isTerminal(HANDLE handle) {
  return find<StandardInput>(handle) && isatty(STDIN_FILENO);
}

}  // namespace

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
  ssize_t count;
  while ((count = read(STDIN_FILENO, buffer, size)) < 0)
    if (errno != EINTR) return fail(codeOfErrno(errno));
  *done = static_cast<DWORD>(count);
  return TRUE;
}
