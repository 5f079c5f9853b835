// The exports: three ways to get a table, by the version of Windows, and the commands for user interfaces that cannot
// send them through the spooler.

#include <winsplp.h>

#include "framework/base/OsVersion.h"
#include "framework/log/BasicLogger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"
#include "monitor/Entries.h"
#include "monitor/ModuleVersion.h"
#include "monitor/PowerManager.h"
#include "monitor/XcvCommands.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_ATTACH) {
    DisableThreadLibraryCalls(module);
    kiv::monitor().setModule(module);
  } else if (reason == DLL_PROCESS_DETACH) {
    // Their threads run in this module.
    kiv::PowerManager::destroyInstance();
    kiv::TrueEndOfJob::getInstance().stop();
  }
  return TRUE;
}

namespace kiv {
namespace {

using Xcv = Entries<XcvFamily>;
using Nt = Entries<NtFamily>;
using Win9x = Entries<Win9xFamily>;

// ---- the same for all families ----

BOOL WINAPI readPort(HANDLE, LPBYTE, DWORD, LPDWORD read) {
  log(category::kPrintMonitor, kLogDetail, "readPort()");
  if (read) *read = 0;
  return FALSE;
}
BOOL WINAPI getPrinterDataFromPort(HANDLE, DWORD, LPWSTR, LPWSTR, DWORD, LPWSTR, DWORD, LPDWORD) {
  SetLastError(ERROR_INVALID_PARAMETER);
  return FALSE;
}
BOOL WINAPI setPortTimeOuts(HANDLE, COMMTIMEOUTS*, DWORD) {
  log(category::kPrintMonitor, kLogDetail, "setPortTimeOuts()");
  return TRUE;
}

// ---- Windows 2000 and later: ports are added and deleted by commands ----

BOOL WINAPI xcvOpenPort(HANDLE, LPCWSTR, DWORD grantedAccess, LPHANDLE handle) {
  BOOL answer = FALSE;
  guard([&] { answer = openXcv(grantedAccess, handle); });
  return answer;
}
DWORD WINAPI xcvDataPort(HANDLE handle, LPCWSTR command, LPBYTE input, DWORD inputSize, LPBYTE output,
                         DWORD outputSize, LPDWORD needed) {
  DWORD unused = 0;
  return static_cast<DWORD>(guard([&] {
    return static_cast<int>(runXcvCommand(handle, toWideText(command),
                                          {input, inputSize, output, outputSize, needed ? needed : &unused}));
  }));
}
BOOL WINAPI xcvClosePort(HANDLE handle) {
  BOOL answer = FALSE;
  guard([&] { answer = closeXcv(handle); });
  return answer;
}

MONITOR2 xcvTable = {
    sizeof(MONITOR2),
    [](HANDLE, LPWSTR, DWORD level, LPBYTE ports, DWORD size, LPDWORD needed, LPDWORD returned) {
      return Xcv::enumPorts(level, ports, size, needed, returned);
    },
    [](HANDLE, LPWSTR port, LPHANDLE handle) { return Xcv::openPort(port, handle); },
    [](HANDLE, HANDLE otherMonitor, LPWSTR port, LPWSTR printer, LPHANDLE handle, MONITOR2* table) {
      return Xcv::openPortEx(otherMonitor, port, printer, handle, table);
    },
    Xcv::startDocPort,
    Xcv::writePort,
    readPort,
    Xcv::endDocPort,
    Xcv::closePort,
    nullptr,
    nullptr,
    nullptr,
    nullptr,
    getPrinterDataFromPort,
    nullptr,
    xcvOpenPort,
    xcvDataPort,
    xcvClosePort,
    [](HANDLE) {},
    [](HANDLE, DWORD, LPCWSTR, BIDI_REQUEST_CONTAINER*, BIDI_RESPONSE_CONTAINER** response) -> DWORD {
      log(category::kPrintMonitor, kLogDetail, "sendRcvBidiDataFromPort");
      if (response) *response = nullptr;
      return ERROR_SUCCESS;
    },
};

// ---- Windows NT 4.0: dialogs ----

MONITOREX ntTable = {
    sizeof(MONITOR),
    {
        [](LPWSTR, DWORD level, LPBYTE ports, DWORD size, LPDWORD needed, LPDWORD returned) {
          return Nt::enumPorts(level, ports, size, needed, returned);
        },
        Nt::openPort,
        [](LPWSTR port, LPWSTR printer, LPHANDLE handle, MONITOR* table) {
          return Nt::openPortEx(nullptr, port, printer, handle, table);
        },
        Nt::startDocPort,
        Nt::writePort,
        readPort,
        Nt::endDocPort,
        Nt::closePort,
        Nt::addPort,
        Nt::addPortEx,
        Nt::configurePort,
        Nt::deletePort,
        getPrinterDataFromPort,
        setPortTimeOuts,
    },
};

/// Whatever fails, the spooler gets its table: the ports of others must go on working.
int start(const char* family) {
  return guard([&] {
    monitor().initialize();
    log(category::kPrintMonitor, kLogDetail, [] { return getModuleVersion(monitor().getModule()); });
    log(category::kPrintMonitor, kLogDetail, [&] { return std::string(family); });
  });
}

/// Has the spooler read its list of ports anew.
void refreshPorts() {
  std::vector<BYTE> ports;
  DWORD needed = 0, count = 0;
  for (DWORD level : {1, 2})
    while (!EnumPortsA(nullptr, level, ports.data(), static_cast<DWORD>(ports.size()), &needed, &count) &&
           GetLastError() == ERROR_INSUFFICIENT_BUFFER && needed > ports.size())
      ports.resize(needed + 5);
}

/// Gives the network printer at an address a port without any dialog.
int installSilently(const std::string& address, const std::string& name) {
  TraceScope trace(category::kPrintMonitor, [&] {
    return StringBuilder("PrintMonitor::Nt9xSilentInstall Portname=") << name << " Address=" << address;
  });
  if (address.find('<') != address.npos || name.find('<') != name.npos)
    return trace.result(ERROR_INVALID_PARAMETER);
  std::string properties;
  setStringProperty(properties, property::kSilentInstall, address);
  if (int code = addNamedPort(properties, name)) return trace.result(code);
  int code = nameSelectedDevice(name);
  // While the value is there, the spooler's own way to add a port asks nobody.
  LocalizedSettings settings;
  settings.setLong("Settings\\", "SilentInstall", 1, kProductKey);
  std::string monitorName = monitor().getMonitorName();
  AddPortA(nullptr, nullptr, monitorName.data());
  settings.deleteValue("Settings\\", "SilentInstall", kProductKey);
  refreshPorts();
  return trace.result(code);
}

}  // namespace

extern "C" {

__declspec(dllexport) int Initialize() {
  guard([] { monitor().initialize(); });
  return 1;
}

__declspec(dllexport) BOOL Uninitialize() {
  guard([] { monitor().uninitialize(); });
  return TRUE;
}

__declspec(dllexport) MONITOR2* WINAPI InitializePrintMonitor2(MONITORINIT*, LPHANDLE) {
  start("InitializePrintMonitor() - XCV");
  const OsVersion& version = OsVersion::getInstance();
  // Windows 2000 knows the table without its last member, and takes no longer one.
  if (version.getMajorVersion() == 5 && version.getMinorVersion() == 0)
    xcvTable.cbSize = offsetof(MONITOR2, pfnSendRecvBidiDataFromPort);
  return &xcvTable;
}

__declspec(dllexport) MONITOREX* WINAPI InitializePrintMonitor(LPWSTR) {
  start("InitializePrintMonitor() - WinNT");
  return &ntTable;
}

__declspec(dllexport) BOOL WINAPI InitializeMonitorEx(LPSTR, MONITOR9X* table) {
  if (start("InitializeMonitorEx() - Win9x") != ERROR_SUCCESS) return TRUE;
  *table = {
      [](LPSTR, DWORD level, LPBYTE ports, DWORD size, LPDWORD needed, LPDWORD returned) {
        return Win9x::enumPorts(level, ports, size, needed, returned);
      },
      Win9x::openPort,
      [](LPSTR port, LPSTR printer, LPHANDLE handle, MONITOR9X* other) {
        return Win9x::openPortEx(nullptr, port, printer, handle, other);
      },
      Win9x::startDocPort,
      Win9x::writePort,
      readPort,
      Win9x::endDocPort,
      Win9x::closePort,
      Win9x::addPort,
      Win9x::configurePort,
      Win9x::deletePort,
      nullptr,
      setPortTimeOuts,
  };
  return TRUE;
}

__declspec(dllexport) int Nt9xSilentInstall(const char* address, const char* portName) {
  return guard([&] { return installSilently(toText(address), toText(portName)); });
}

__declspec(dllexport) BOOL WINAPI
    xcvOpenPortExport(HANDLE monitorHandle, LPCWSTR object, DWORD grantedAccess, LPHANDLE handle) {
  return xcvOpenPort(monitorHandle, object, grantedAccess, handle);
}
__declspec(dllexport) DWORD WINAPI
    xcvDataPortExport(HANDLE handle, LPCWSTR command, LPBYTE input, DWORD inputSize, LPBYTE output,
                      DWORD outputSize, LPDWORD needed) {
  return xcvDataPort(handle, command, input, inputSize, output, outputSize, needed);
}
__declspec(dllexport) BOOL WINAPI xcvClosePortExport(HANDLE handle) {
  return xcvClosePort(handle);
}

}  // extern "C"

}  // namespace kiv
