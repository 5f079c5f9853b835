#include "transports/zez1/Zez1Main.h"

#include "framework/BasicLogger.h"
#include "framework/Localize.h"
#include "framework/Logger.h"
#include "framework/Setting.h"
#include "transports/ip/IpLibrary.h"
#include "transports/zez1/Zez1ConnectionFactories.h"
#include "transports/zez1/Zez1ConnectionManager.h"
#include "transports/zez1/Zez1DeviceHandles.h"
#include "transports/zez1/Zez1Discoverer.h"
#include "transports/zez1/Zez1VisitorManager.h"

namespace kiv {
namespace {

CriticalSection lifetimeLock;  // guards isStarted, and is held while the objects are made and destroyed
bool isStarted = false;

// The connections go first: their threads use everything else.
void tearDown() {
  for (auto destroy : {Zez1ConnectionManager::destroyInstance, Zez1VisitorManager::destroyInstance,
                       Zez1DeviceHandles::destroyInstance, Zez1Discoverer::destroyInstance,
                       Zez1ConnectionFactories::destroyInstance, IpLibrary::destroyInstance,
                       BasicLogger::destroyInstance, Localize::destroyInstance})
    guard(destroy);
}

}  // namespace

int Zez1Main::start(HMODULE module) {
  CriticalSectionLock lock(lifetimeLock);
  if (!isStarted) {
    const int code = guard([=] {
      Localize::createInstance(module);
      BasicLogger::createInstance();
      readSetting("EnableAutoConfigure", 1, "Zez1\\Settings\\", kSharedKey);  // where people find it
    });
    isStarted = code == ERROR_SUCCESS;
    if (!isStarted) {
      tearDown();
      return code;
    }
  }
  log(category::kZez1Transport, kLogDetail, "TransportInitialize()");
  return ERROR_SUCCESS;
}

int Zez1Main::end() {
  log(category::kZez1Transport, kLogDetail, "TransportUninitialize()");
  CriticalSectionLock lock(lifetimeLock);
  if (std::exchange(isStarted, false)) tearDown();
  return ERROR_SUCCESS;
}

}  // namespace kiv
