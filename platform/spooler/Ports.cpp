#include <cstring>

#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/Records.h"

using namespace platform;

BOOL WINAPI EnumPortsA(LPSTR, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed, LPDWORD returned) {
  if (!needed || !returned) return fail(ERROR_INVALID_PARAMETER);
  *needed = *returned = 0;
  if (level != 1 && level != 2) return fail(ERROR_INVALID_LEVEL);
  SpoolerCall call(SpoolerRequest::kPorts);
  if (call.code()) return fail(call.code());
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

BOOL WINAPI AddPortA(LPSTR, HWND, LPSTR monitor) {
  if (!monitor) return fail(ERROR_INVALID_PARAMETER);
  DWORD code = SpoolerCall(SpoolerRequest::kAddPort, std::string_view(monitor)).code();
  return code ? fail(code) : TRUE;
}

BOOL WINAPI XcvDataW(HANDLE handle, LPCWSTR command, LPBYTE input, DWORD inputSize, LPBYTE output,
                     DWORD outputSize, LPDWORD outputNeeded, LPDWORD status) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  if (!printer->xcv) return fail(ERROR_INVALID_HANDLE);
  if (!command || !status || !outputNeeded || (inputSize && !input) || (outputSize && !output))
    return fail(ERROR_INVALID_PARAMETER);
  std::u16string_view name = command;
  std::string_view nameBytes(reinterpret_cast<const char*>(name.data()), name.size() * sizeof(WCHAR));
  std::lock_guard lock(printer->one);
  DWORD code = printer->xcv->say(Message(
      nameBytes, std::string_view(reinterpret_cast<char*>(input), input ? inputSize : 0), outputSize));
  if (code) return fail(code);
  MessageReader answer = printer->xcv->answer();
  *status = answer.number();
  *outputNeeded = answer.number();
  answer.bytes().copy(reinterpret_cast<char*>(output), outputSize);
  return TRUE;
}
