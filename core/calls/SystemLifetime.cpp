#include "core/calls/SystemLifetime.h"

#include "core/calls/PrintJobFlags.h"
#include "core/calls/ScannerAsyncDataClients.h"
#include "core/device/DeviceRecords.h"
#include "core/device/DiscoveryManager.h"
#include "core/device/Transports.h"
#include "core/handles/DeviceRegistry.h"
#include "core/handles/FamilyFactory.h"
#include "core/panels/CpdHid.h"
#include "core/panels/HidNotificationManager.h"
#include "core/panels/HidReportManager.h"
#include "core/printing/BpdPrinter.h"
#include "core/printing/CpdPrinter.h"
#include "core/scanning/BpdScanJobSettings.h"
#include "core/scanning/BpdScanner.h"
#include "core/scanning/CpdScanner.h"
#include "core/scanning/CpdScannerAsyncDataManager.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"

namespace kiv {
namespace {

CriticalSection lifetimeLock;  // guards the count, and is held while the library is built and torn down
int starts = 0;

void build(HMODULE module) {
  Localize::createInstance(module);
  BasicLogger::createInstance();
  DeviceRecords::getInstance();
  PersistenceStore::getInstance();
  Transports::getInstance();
  Printers::getInstance();
  Scanners::getInstance();
  DiscoveryManager::getInstance();
  PrintJobFlags::getInstance();
  CpdScannerAsyncDataManager::getInstance();
  DeviceFactories::getInstance();
  registerFamilies<CpdPrinter, CpdScanner, CpdHid, BpdPrinter, BpdScanner>();
}

/// The order matters: what receives goes before the transports that deliver, what they use goes after them.
constexpr void (*kTearDown[])() = {
    PrintJobFlags::destroyInstance,
    ScannerAsyncDataClients::destroyInstance,
    CpdScannerAsyncDataManager::destroyInstance,
    HidReportManager::destroyInstance,
    HidNotificationManager::destroyInstance,
    BpdScanJobSettings::destroyInstance,
    DeviceFactories::destroyInstance,
    Transports::destroyInstance,
    Scanners::destroyInstance,
    Printers::destroyInstance,
    Hids::destroyInstance,
    DiscoveryManager::destroyInstance,
    PersistenceStore::destroyInstance,
    DeviceRecords::destroyInstance,
    BasicLogger::destroyInstance,
    Localize::destroyInstance,
};

/// Answers the first failure, but leaves nothing out.
int tearDown() {
  int result = ERROR_SUCCESS;
  for (auto destroy : kTearDown)
    if (int code = guard(destroy); result == ERROR_SUCCESS) result = code;
  return result;
}

void logCount(const char* operation) {
  log(category::kServer, kLogDetail,
      [&] { return StringBuilder(operation) << "() initializeCount=" << starts; });
}

}  // namespace

int SystemLifetime::start(HMODULE module) {
  CriticalSectionLock lock(lifetimeLock);
  if (starts == 0) {
    if (int code = guard([&] { build(module); })) {
      log(category::kServer, kLogError, [&] { return StringBuilder("KivInitialize() failed, rc=") << code; });
      tearDown();
      return code;
    }
  }
  ++starts;
  logCount("KivInitialize");
  return ERROR_SUCCESS;
}

int SystemLifetime::end() {
  CriticalSectionLock lock(lifetimeLock);
  if (starts == 0) return ERROR_SUCCESS;
  --starts;
  logCount("KivUninitialize");
  if (starts > 0) return ERROR_SUCCESS;
  BasicLogger::disable();
  return tearDown();
}

}  // namespace kiv
