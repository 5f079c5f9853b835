#include "platform/programs/spoolsv/LocalPort.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <string>

#include "platform/base/Descriptor.h"
#include "platform/base/LastError.h"
#include "platform/files/Paths.h"
#include "platform/programs/spoolsv/PortTarget.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/Records.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

std::string portsKey() {
  return printPath("Monitors\\" + std::string(kLocalPort) + "\\Ports");
}

std::vector<std::string> addedPorts() {
  return MachineKey(portsKey()).values();
}

bool isSame(std::string_view one, std::string_view other) {
  return foldCase(one) == foldCase(other);
}

/// A port that is open, with the document that it just gets.
struct LocalPort {
  std::string name;
  std::string printer;
  DWORD job = 0;
  std::unique_ptr<PortTarget> target;
};

LocalPort& at(HANDLE handle) {
  return *static_cast<LocalPort*>(handle);
}

BOOL WINAPI enumPorts(LPWSTR, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed, LPDWORD returned) {
  if (!needed || !returned) return fail(ERROR_INVALID_PARAMETER);
  if (level != 1 && level != 2) return fail(ERROR_INVALID_LEVEL);
  Records<PORT_INFO_1W, WCHAR> names;
  Records<PORT_INFO_2W, WCHAR> descriptions;
  auto add = [&](const std::string& name, const char* description) {
    names.add();
    names.text(&PORT_INFO_1W::pName, toUtf16(name));
    descriptions.add().fPortType = PORT_TYPE_WRITE;
    descriptions.text(&PORT_INFO_2W::pPortName, toUtf16(name));
    descriptions.text(&PORT_INFO_2W::pMonitorName, toUtf16(kLocalPort));
    descriptions.text(&PORT_INFO_2W::pDescription, toUtf16(description));
  };
  for (auto& name : addedPorts()) add(name, SharePort(name) ? "Shared printer" : "File");
  for (auto& printer : usbPorts())
    if (!isAddedPort(printer)) add(printer, "USB printer");
  return level == 1 ? names.deliver(buffer, size, needed, returned)
                    : descriptions.deliver(buffer, size, needed, returned);
}

BOOL WINAPI openPort(LPWSTR name, LPHANDLE handle) {
  if (!name || !handle) return fail(ERROR_INVALID_PARAMETER);
  auto port = std::make_unique<LocalPort>();
  port->name = fromUtf16(name);
  bool isFile = isAddedPort(port->name) && !SharePort(port->name);
  if (!isFile && !isUsbPort(port->name)) return fail(ERROR_UNKNOWN_PORT);
  *handle = port.release();
  return TRUE;
}

BOOL WINAPI startDocPort(HANDLE handle, LPWSTR printer, DWORD job, DWORD, LPBYTE) {
  LocalPort& port = at(handle);
  port.target = isAddedPort(port.name) ? openFileTarget(port.name) : openUsbTarget(port.name);
  port.printer = printer ? fromUtf16(printer) : "";
  port.job = job;
  return port.target != nullptr;
}

BOOL WINAPI writePort(HANDLE handle, LPBYTE buffer, DWORD size, LPDWORD done) {
  if (!at(handle).target) return fail(ERROR_INVALID_HANDLE);
  DWORD code = at(handle).target->write(buffer, size, *done);
  return code ? fail(code) : TRUE;
}

BOOL WINAPI readPort(HANDLE, LPBYTE, DWORD, LPDWORD done) {
  if (done) *done = 0;
  return fail(ERROR_NOT_SUPPORTED);
}

// What has been written is printed, as far as anybody can know here.
BOOL WINAPI endDocPort(HANDLE handle) {
  LocalPort& port = at(handle);
  port.target.reset();
  HANDLE printer;
  if (!OpenPrinterA(port.printer.data(), &printer, nullptr)) return FALSE;
  for (DWORD mark : {JOB_CONTROL_SENT_TO_PRINTER, JOB_CONTROL_LAST_PAGE_EJECTED})
    SetJobA(printer, port.job, 0, nullptr, mark);
  return ClosePrinter(printer);
}

BOOL WINAPI closePort(HANDLE handle) {
  delete &at(handle);
  return TRUE;
}

BOOL WINAPI xcvOpenPort(HANDLE, LPCWSTR, DWORD access, LPHANDLE handle) {
  *handle = new DWORD(access);
  return TRUE;
}

DWORD WINAPI xcvDataPort(HANDLE handle, LPCWSTR command, LPBYTE input, DWORD size, LPBYTE, DWORD,
                         LPDWORD needed) {
  *needed = 0;
  std::u16string_view what = command;
  bool isNew = what == u"AddPort";
  if (!isNew && what != u"DeletePort") return ERROR_INVALID_PARAMETER;
  if (*static_cast<DWORD*>(handle) != SERVER_ACCESS_ADMINISTER) return ERROR_ACCESS_DENIED;
  std::u16string wide(size / sizeof(WCHAR), u'\0');
  std::memcpy(wide.data(), input, wide.size() * sizeof(WCHAR));
  std::string name = fromUtf16(wide.substr(0, wide.find(u'\0')));
  if (name.empty()) return ERROR_INVALID_PARAMETER;
  auto ports = addedPorts();
  auto found = std::ranges::find_if(ports, [&](auto& port) { return isSame(port, name); });
  if (!isNew)
    return found == ports.end() ? ERROR_UNKNOWN_PORT
                                : MachineKey::create(portsKey()).remove(found->c_str()).code();
  if (found != ports.end()) return ERROR_DUP_NAME;
  if (!SharePort(name) && placeOfFilePort(name).empty()) return ERROR_INVALID_NAME;
  return MachineKey::create(portsKey()).set(name.c_str(), "").code();
}

BOOL WINAPI xcvClosePort(HANDLE handle) {
  delete static_cast<DWORD*>(handle);
  return TRUE;
}

}  // namespace

bool isAddedPort(const std::string& name) {
  return std::ranges::any_of(addedPorts(), [&](auto& port) { return isSame(port, name); });
}

MONITOR& localPortMonitor() {
  static MONITOR table{.pfnEnumPorts = enumPorts,
                       .pfnOpenPort = openPort,
                       .pfnOpenPortEx = nullptr,
                       .pfnStartDocPort = startDocPort,
                       .pfnWritePort = writePort,
                       .pfnReadPort = readPort,
                       .pfnEndDocPort = endDocPort,
                       .pfnClosePort = closePort,
                       .pfnAddPort = nullptr,
                       .pfnAddPortEx = nullptr,
                       .pfnConfigurePort = nullptr,
                       .pfnDeletePort = nullptr,
                       .pfnGetPrinterDataFromPort = nullptr,
                       .pfnSetPortTimeOuts = nullptr};
  return table;
}

const MONITOR2& localPortCommands() {
  static const MONITOR2 commands = [] {
    MONITOR2 table{};
    table.pfnXcvOpenPort = xcvOpenPort;
    table.pfnXcvDataPort = xcvDataPort;
    table.pfnXcvClosePort = xcvClosePort;
    return table;
  }();
  return commands;
}

}  // namespace platform
