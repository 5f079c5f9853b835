/*
 * Lists, adds, configures and deletes ports, and carries commands to a monitor. The spooler itself
 * gives the list and has the first try at adding a port. Dialogs come from a library that
 * callUserInterface loads for a single call. Its name is found by findUserInterface, which opens
 * the monitor or port with OpenPrinterA and asks it for "MonitorUI" through XcvDataW, as any
 * program could.
 */
#include <cstring>

#include "platform/include/winsplp.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/Records.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

/// The library with the dialogs of a monitor, or of a port's. Empty with the last error when there is none.
std::string findUserInterface(std::string object) {
  HANDLE monitor;
  if (!OpenPrinterA(object.data(), &monitor, nullptr)) return {};
  WCHAR name[MAX_PATH] = {};
  DWORD needed, status;
  // The array starts as zeros and its last character is not offered, so the name has an end even
  // when the answer fills the room: of 520 bytes 518 are given. A failed call and a code from the
  // other side both end up in status.
  if (!XcvDataW(monitor, u"MonitorUI", nullptr, 0, reinterpret_cast<LPBYTE>(name),
                sizeof name - sizeof name[0], &needed, &status))
    status = GetLastError();
  // Closing may change the last error, so that is set from status only afterwards.
  ClosePrinter(monitor);
  return status ? fail<std::string>(status) : fromUtf16(name);
}

template <class Call>
BOOL callUserInterface(const std::string& object, Call call) {
  std::string name = findUserInterface(object);
  HMODULE library = name.empty() ? nullptr : LoadLibraryA(name.c_str());
  if (!library) return FALSE;
  auto initialize =
      reinterpret_cast<InitializePrintMonitorUIFunction>(GetProcAddress(library, "InitializePrintMonitorUI"));
  MONITORUI* dialogs = initialize ? initialize() : nullptr;
  BOOL answer = dialogs && call(*dialogs);
  // Taken before FreeLibrary, which may replace the error that the dialog has left.
  DWORD error = GetLastError();
  FreeLibrary(library);
  return answer ? TRUE : fail(error);
}

/// As the dialogs want it: null stays null.
struct WideText {
  explicit WideText(LPCSTR text) : isNull(!text), text(toUtf16(text ? text : "")) {}
  // The pointer belongs to this object. As a temporary among a call's arguments it lives until the
  // dialog function returns.
  operator LPCWSTR() const { return isNull ? nullptr : text.c_str(); }

  const bool isNull;
  const std::u16string text;
};

}  // namespace

BOOL WINAPI EnumPortsA(LPSTR, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed, LPDWORD returned) {
  if (!needed || !returned) return fail(ERROR_INVALID_PARAMETER);
  *needed = *returned = 0;
  if (level != 1 && level != 2) return fail(ERROR_INVALID_LEVEL);
  SpoolerCall call(SpoolerRequest::kPorts);
  if (call.code()) return fail(call.code());
  // One pass over the answer fills both kinds of record; the level only picks which of them is
  // delivered.
  Records<PORT_INFO_1A> names;
  Records<PORT_INFO_2A> descriptions;
  for (MessageReader ports = call.answer(); !ports.isAtEnd();) {
    auto port = ports.read<PortRecord>();
    names.add();
    names.text(&PORT_INFO_1A::pName, port.name);
    descriptions.add().fPortType = port.type;
    descriptions.text(&PORT_INFO_2A::pPortName, port.name);
    descriptions.text(&PORT_INFO_2A::pMonitorName, port.monitor);
    descriptions.text(&PORT_INFO_2A::pDescription, port.description);
  }
  return level == 1 ? names.deliver(buffer, size, needed, returned)
                    : descriptions.deliver(buffer, size, needed, returned);
}

BOOL WINAPI AddPortA(LPSTR server, HWND window, LPSTR monitor) {
  if (!monitor) return fail(ERROR_INVALID_PARAMETER);
  DWORD code = SpoolerCall(SpoolerRequest::kAddPort, std::string_view(monitor)).code();
  // A dialog needs the caller's window. Without one, ERROR_NOT_SUPPORTED goes back as it is.
  if (code == ERROR_NOT_SUPPORTED && window)
    return callUserInterface(std::string(",XcvMonitor ") + monitor, [&](MONITORUI& dialogs) {
      return dialogs.pfnAddPortUI(WideText(server), window, WideText(monitor), nullptr);
    });
  return code ? fail(code) : TRUE;
}

BOOL WINAPI ConfigurePortA(LPSTR server, HWND window, LPSTR port) {
  if (!port) return fail(ERROR_INVALID_PARAMETER);
  return callUserInterface(std::string(",XcvPort ") + port, [&](MONITORUI& dialogs) {
    return dialogs.pfnConfigurePortUI(WideText(server), window, WideText(port));
  });
}

BOOL WINAPI DeletePortA(LPSTR server, HWND window, LPSTR port) {
  if (!port) return fail(ERROR_INVALID_PARAMETER);
  return callUserInterface(std::string(",XcvPort ") + port, [&](MONITORUI& dialogs) {
    return dialogs.pfnDeletePortUI(WideText(server), window, WideText(port));
  });
}

BOOL WINAPI XcvDataW(HANDLE handle, LPCWSTR command, LPBYTE input, DWORD inputSize, LPBYTE output,
                     DWORD outputSize, LPDWORD outputNeeded, LPDWORD status) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  // Only a handle opened for a monitor's commands has this conversation; that of a plain printer
  // has not.
  if (!printer->xcv) return fail(ERROR_INVALID_HANDLE);
  if (!command || !status || !outputNeeded || (inputSize && !input) || (outputSize && !output))
    return fail(ERROR_INVALID_PARAMETER);
  std::u16string_view name = command;
  // The command travels as UTF-16 bytes without its closing zero: "MonitorUI" takes 18.
  std::string_view nameBytes(reinterpret_cast<const char*>(name.data()), name.size() * sizeof(WCHAR));
  // Held until the answer is copied, so that no other thread's command comes between a question
  // and its answer.
  std::lock_guard lock(printer->one);
  DWORD code = printer->xcv->say(Message(
      nameBytes, std::string_view(reinterpret_cast<char*>(input), input ? inputSize : 0), outputSize));
  if (code) return fail(code);
  // Read in the order in which it was written: status, size needed, bytes. TRUE says only that an
  // answer came; how the command went is in status.
  MessageReader answer = printer->xcv->answer();
  *status = answer.number();
  *outputNeeded = answer.number();
  answer.bytes().copy(reinterpret_cast<char*>(output), outputSize);
  return TRUE;
}
