#include "core/SystemLifetime.h"

#include "core/BpdPrinter.h"
#include "core/BpdScanJobSettings.h"
#include "core/BpdScanner.h"
#include "core/CpdHid.h"
#include "core/CpdPrinter.h"
#include "core/CpdScanner.h"
#include "core/CpdScannerAsyncDataManager.h"
#include "core/DeviceRecords.h"
#include "core/DeviceRegistry.h"
#include "core/DiscoveryManager.h"
#include "core/FamilyFactory.h"
#include "core/HidNotificationManager.h"
#include "core/HidReportManager.h"
#include "core/PrintJobFlags.h"
#include "core/ScannerAsyncDataClients.h"
#include "core/Transports.h"
#include "framework/BasicLogger.h"
#include "framework/Localize.h"
#include "framework/Logger.h"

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
