// Where topics of help files are shown: winhlp32.exe, which takes the command, the topic and the file.

#include <string>

#include "platform/base/LastError.h"
#include "platform/include/shellapi.h"
#include "platform/include/winuser.h"

using namespace platform;

namespace {

/// 0 when the table does not have the control, or says that it has no topic.
ULONG_PTR topicOf(HWND control, const DWORD* table) {
  constexpr auto kNone = static_cast<DWORD>(-1);
  const auto id = static_cast<DWORD>(GetDlgCtrlID(control));
  while (table[0] && table[0] != id) table += 2;
  return table[0] && table[1] != kNone ? table[1] : 0;
}

}  // namespace

BOOL WINAPI WinHelpA(HWND window, LPCSTR file, UINT command, ULONG_PTR data) {
  if (!file) return fail(ERROR_INVALID_PARAMETER);
  if (command == HELP_WM_HELP || command == HELP_CONTEXTMENU) {
    data = topicOf(window, reinterpret_cast<const DWORD*>(data));
    if (!data) return fail(ERROR_NOT_FOUND);
  }
  const std::string arguments = std::to_string(command) + ' ' + std::to_string(data) + ' ' + file;
  char program[MAX_PATH];
  GetWindowsDirectoryA(program, sizeof program);
  const HINSTANCE started = ShellExecuteA(window, nullptr, (std::string(program) + "\\winhlp32.exe").c_str(),
                                          arguments.c_str(), nullptr, SW_SHOWNORMAL);
  return reinterpret_cast<ULONG_PTR>(started) > 32;
}
