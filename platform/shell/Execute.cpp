#include <string>

#include "platform/include/shellapi.h"
#include "platform/include/winreg.h"

namespace {

std::string findRegistered(const std::string& name) {
  const std::string key = "Software\\Microsoft\\Windows\\CurrentVersion\\App Paths\\" + name;
  HKEY handle;
  if (RegOpenKeyExA(HKEY_LOCAL_MACHINE, key.c_str(), 0, KEY_READ, &handle) != ERROR_SUCCESS) return name;
  char path[MAX_PATH + 1] = "";
  DWORD size = MAX_PATH;
  RegQueryValueExA(handle, nullptr, nullptr, nullptr, reinterpret_cast<BYTE*>(path), &size);
  RegCloseKey(handle);
  return *path ? path : name;
}

}  // namespace

HINSTANCE WINAPI ShellExecuteA(HWND, LPCSTR, LPCSTR file, LPCSTR arguments, LPCSTR directory, int) {
  std::string command = "\"" + findRegistered(file ? file : "") + "\"";
  if (arguments) command += std::string(" ") + arguments;
  STARTUPINFOA start{};
  start.cb = sizeof start;
  PROCESS_INFORMATION process;
  constexpr UINT_PTR kStarted = 33;
  if (!CreateProcessA(nullptr, command.data(), nullptr, nullptr, FALSE, DETACHED_PROCESS, nullptr, directory,
                      &start, &process))
    return reinterpret_cast<HINSTANCE>(UINT_PTR{GetLastError()});
  CloseHandle(process.hThread);
  CloseHandle(process.hProcess);
  return reinterpret_cast<HINSTANCE>(kStarted);
}
