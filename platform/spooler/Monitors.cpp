/*
 * Installs and removes print monitors. Both calls let refusal check the arguments and the caller's
 * rights, then ask the spooler to do the work. Only when that answers RPC_S_SERVER_UNAVAILABLE do
 * they change the registry themselves, where a monitor is a key below "Monitors" whose value
 * "Driver" names its library.
 */
#include <cstring>

#include "platform/base/LastError.h"
#include "platform/base/Root.h"
#include "platform/include/winspool.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/Spooler.h"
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
  // A backslash would make a path of the name: "A\B" would lead to a key B within A, not to one
  // directly below "Monitors".
  if (isEmpty(monitor) || std::strchr(monitor, '\\')) return ERROR_INVALID_PARAMETER;
  return isAdministrator() ? ERROR_SUCCESS : ERROR_ACCESS_DENIED;
}

}  // namespace

BOOL WINAPI AddMonitorA(LPSTR server, DWORD level, LPBYTE information) {
  if (level != 2) return fail(ERROR_INVALID_LEVEL);
  if (!information) return fail(ERROR_INVALID_PARAMETER);
  auto& monitor = *reinterpret_cast<const MONITOR_INFO_2A*>(information);
  if (DWORD code = refusal(server, monitor.pEnvironment, monitor.pName)) return fail(code);
  if (isEmpty(monitor.pDLLName)) return fail(ERROR_INVALID_PARAMETER);

  if (SpoolerCall call(SpoolerRequest::kAddMonitor, std::string_view(monitor.pName),
                       std::string_view(monitor.pDLLName));
      call.code() != RPC_S_SERVER_UNAVAILABLE)
    return call.code() ? fail(call.code()) : TRUE;

  // A key without a library is what a process left that was killed in the middle of this.
  std::string key = printPath(keyOf(monitor.pName));
  if (!MachineKey(key).text("Driver").empty()) return fail(ERROR_PRINT_MONITOR_ALREADY_INSTALLED);
  // Loaded only to see whether it can be. If not, the error of LoadLibraryA stays for the caller,
  // and nothing has been written yet.
  HMODULE library = LoadLibraryA(monitor.pDLLName);
  if (!library) return FALSE;
  FreeLibrary(library);
  DWORD code = MachineKey::create(key).set("Driver", monitor.pDLLName).code();
  return code ? fail(code) : TRUE;
}

BOOL WINAPI DeleteMonitorA(LPSTR server, LPSTR environment, LPSTR monitor) {
  if (DWORD code = refusal(server, environment, monitor)) return fail(code);
  DWORD code = SpoolerCall(SpoolerRequest::kDeleteMonitor, std::string_view(monitor)).code();
  if (code == RPC_S_SERVER_UNAVAILABLE) code = deleteMachineKey(printPath(keyOf(monitor)));
  // Covers both ways: the code may come from the spooler or from deleting the key here.
  if (code == ERROR_FILE_NOT_FOUND) code = ERROR_UNKNOWN_PRINT_MONITOR;
  return code ? fail(code) : TRUE;
}
