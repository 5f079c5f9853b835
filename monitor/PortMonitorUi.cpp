/*
 * Shows the port dialogs by loading their library, calling one function by name and unloading it
 * again. The three entries differ only in their checks and in widening narrow texts.
 */
#include "monitor/PortMonitorUi.h"

#include "framework/log/Logger.h"
#include "monitor/XcvCommands.h"

namespace kiv {
namespace {

// Names also makes up the signature of the dialog function, so each argument must have exactly the
// type that the function takes. A bare nullptr would give the wrong one, hence the cast in
// addPort().
template <class... Names>
BOOL callDialog(const char* function, const std::u16string& server, HWND window, Names... names) {
  log(category::kPrintMonitor, kLogDetail, "loadPortMonitorUI");
  HMODULE library = LoadLibraryA(getUserInterfaceName().c_str());
  if (!library) return FALSE;
  auto dialog = reinterpret_cast<BOOL(WINAPI*)(LPCWSTR, HWND, Names...)>(GetProcAddress(library, function));
  BOOL answer = dialog && dialog(server.c_str(), window, names...);
  // Read at once, because logging and FreeLibrary may change the last error. It is put back at the
  // end for the caller.
  DWORD error = dialog ? GetLastError() : ERROR_PROC_NOT_FOUND;
  log(category::kPrintMonitor, kLogDetail, "unloadPortMonitorUi");
  FreeLibrary(library);
  SetLastError(error);
  return answer;
}

}  // namespace

BOOL PortMonitorUi::addPort(const std::u16string& server, HWND window, const std::u16string& monitorName) {
  TraceScope trace(category::kPrintMonitor, "PrintMonitor::addPort()");
  return callDialog("addPortUi", server, window, monitorName.c_str(), static_cast<LPWSTR*>(nullptr));
}

BOOL PortMonitorUi::configurePort(const std::string& server, HWND window, const std::string& port) {
  TraceScope trace(category::kPrintMonitor, "PrintMonitor::configurePort()");
  // Refused before the library is loaded, so no dialog opens without a port.
  if (port.empty()) {
    log(category::kPrintMonitor, kLogDetail, "configurePort() no portname, rc=FALSE");
    SetLastError(ERROR_INVALID_PARAMETER);
    return FALSE;
  }
  // The widened texts are temporaries that last until the dialog has returned.
  return callDialog("configurePortUi", toWideString(server), window, toWideString(port).c_str());
}

BOOL PortMonitorUi::deletePort(const std::string& server, HWND window, const std::string& port) {
  TraceScope trace(category::kPrintMonitor, [&] { return StringBuilder("deletePort() portName=") << port; });
  return callDialog("deletePortUi", toWideString(server), window, toWideString(port).c_str());
}

}  // namespace kiv
