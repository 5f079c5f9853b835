// What the host does for the installation. It also works in a library that nobody has started.

#include <winspool.h>

#include "core/calls/System.h"
#include "core/device/Transports.h"
#include "framework/base/OsVersion.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "framework/settings/RegistryKey.h"
#include "framework/threads/Application.h"

namespace kiv {
namespace {

/// The settings with which the product is delivered lie in the system directory: vr__.loc.
int importSettings() {
  constexpr DWORD kPatience = 15000;
  char folder[MAX_PATH + 1];
  if (GetSystemDirectoryA(folder, sizeof folder) == 0) throwLastError("no system directory");
  const Localize& product = Localize::getInstance();
  RegistryKey::secured(product.getBrandKey()).flush();
  Application editor("regedit /s /i " + std::string(folder) + "\\" + product.getLocalId() + ".loc");
  editor.launch();
  if (!editor.waitForExit(kPatience)) return ERROR_TIMEOUT;
  DWORD code;
  return editor.getExitCode(code) && code == 0 ? ERROR_SUCCESS : ERROR_INTERNAL_ERROR;
}

}  // namespace

LONG System::KivInstall() {
  Localize::createInstance(module_);
  int code = guard(importSettings);
  Transports::getInstance().installRegisteredTransports();
  return code;
}

// The log's settings go with the others, and a line would create them again.
LONG System::KivUninstall() {
  log(category::kServer, kLogDetail, "KivUninstall()");
  BasicLogger::disable();
  Localize::createInstance(module_);
  Transports::getInstance().uninstallRegisteredTransports();
  LocalizedSettings().deleteProductKeys();
  return ERROR_SUCCESS;
}

LONG System::KivAddMonitor() {
  Localize::createInstance(module_);
  const Localize& product = Localize::getInstance();
  std::string library = product.getLocalId() + "zivo.dll", name = product.getPrintMonitorName();
  std::string environment = "W32X86";
  MONITOR_INFO_2A monitor{name.data(), OsVersion::getInstance().isWin9x() ? environment.data() : nullptr,
                          library.data()};
  bool isAdded = AddMonitorA(nullptr, 2, reinterpret_cast<BYTE*>(&monitor));
  DWORD code = isAdded ? ERROR_SUCCESS : GetLastError();
  if (!isAdded && code != ERROR_PRINT_MONITOR_ALREADY_INSTALLED && code != ERROR_ALREADY_EXISTS) {
    log(category::kServer, kLogError,
        [&] { return StringBuilder("error installing Print Monitor code=") << code; });
    return code;
  }
  log(category::kCOMServer, kLogDetail, "Print Monitor installed successfully");
  return code;
}

LONG System::KivAddTransport(const char* fileName) {
  Localize::createInstance(module_);
  int code = Transports::getInstance().addTransport(fileName);
  return code == ERROR_SUCCESS ? Transports::getInstance().installTransport(fileName) : code;
}

LONG System::KivRemoveTransport(const char* transport) {
  Localize::createInstance(module_);
  return Transports::getInstance().removeTransport(transport);
}

}  // namespace kiv
