#include <cstring>

#include "platform/include/winspool.h"
#include "platform/laws/LastError.h"
#include "platform/laws/Root.h"
#include "platform/spooler/PrintKey.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

bool isEmpty(LPCSTR text) {
  return !text || !*text;
}

std::string keyOf(LPCSTR monitor) {
  return std::string("Monitors\\") + monitor;
}

// What both calls refuse alike; 0 when there is nothing to refuse.
DWORD refusal(LPCSTR server, LPCSTR environment, LPCSTR monitor) {
  if (!isEmpty(server)) return RPC_S_SERVER_UNAVAILABLE;
  if (!isEmpty(environment) && foldCase(std::string_view(environment)) != "w32x86")
    return ERROR_INVALID_ENVIRONMENT;
  if (isEmpty(monitor) || std::strchr(monitor, '\\')) return ERROR_INVALID_PARAMETER;
  return isAdministrator() ? ERROR_SUCCESS : ERROR_ACCESS_DENIED;
}

LONG record(const std::string& monitor, const char* library) {
  HKEY key;
  LONG code = RegCreateKeyExA(HKEY_LOCAL_MACHINE, printPath(monitor).c_str(), 0, nullptr,
                              REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS, nullptr, &key, nullptr);
  if (code != ERROR_SUCCESS) return code;
  code = RegSetValueExA(key, "Driver", 0, REG_SZ, reinterpret_cast<const BYTE*>(library),
                        static_cast<DWORD>(std::strlen(library) + 1));
  RegCloseKey(key);
  return code;
}

}  // namespace

BOOL WINAPI AddMonitorA(LPSTR server, DWORD level, LPBYTE information) {
  if (level != 2) return fail(ERROR_INVALID_LEVEL);
  if (!information) return fail(ERROR_INVALID_PARAMETER);
  auto& monitor = *reinterpret_cast<const MONITOR_INFO_2A*>(information);
  if (DWORD code = refusal(server, monitor.pEnvironment, monitor.pName)) return fail(code);
  if (isEmpty(monitor.pDLLName)) return fail(ERROR_INVALID_PARAMETER);

  // A key without a library is what a process left that was killed in the middle of this.
  std::string key = keyOf(monitor.pName);
  if (!PrintKey(key).text("Driver").empty()) return fail(ERROR_PRINT_MONITOR_ALREADY_INSTALLED);
  HMODULE library = LoadLibraryA(monitor.pDLLName);
  if (!library) return FALSE;
  FreeLibrary(library);
  LONG code = record(key, monitor.pDLLName);
  return code == ERROR_SUCCESS ? TRUE : fail(code);
}

BOOL WINAPI DeleteMonitorA(LPSTR server, LPSTR environment, LPSTR monitor) {
  if (DWORD code = refusal(server, environment, monitor)) return fail(code);
  LONG code = RegDeleteKeyA(HKEY_LOCAL_MACHINE, printPath(keyOf(monitor)).c_str());
  if (code == ERROR_SUCCESS) return TRUE;
  return fail(code == ERROR_FILE_NOT_FOUND ? ERROR_UNKNOWN_PRINT_MONITOR : code);
}
