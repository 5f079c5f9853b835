/*
 * Starts and ends the plug-in by way of one TransportLifetime, which gets the function that builds
 * and the list of those that destroy. The order of that list matters, since what stands later in
 * it is still used by what stands earlier.
 */
#include "transports/zez1/Zez1Main.h"

#include "framework/log/Logger.h"
#include "protocols/properties/PersistenceStore.h"
#include "transports/common/TransportLifetime.h"
#include "transports/ip/IpLibrary.h"
#include "transports/zez1/connections/Zez1ConnectionFactories.h"
#include "transports/zez1/connections/Zez1ConnectionManager.h"
#include "transports/zez1/connections/Zez1VisitorManager.h"
#include "transports/zez1/search/Zez1Configurer.h"
#include "transports/zez1/search/Zez1Discoverer.h"

namespace kiv {
namespace {

void build() {
  // Called for its effect only; the answer is not used.
  Zez1Configurer::isAutoConfigureEnabled();  // and people find the setting
}

// The connections go first: their threads use everything else.
TransportLifetime lifetime(build,
                           {Zez1ConnectionManager::destroyInstance, Zez1VisitorManager::destroyInstance,
                            Zez1Discoverer::destroyInstance, Zez1ConnectionFactories::destroyInstance,
                            PersistenceStore::destroyInstance, IpLibrary::destroyInstance});

}  // namespace

int Zez1Main::start(HMODULE module) {
  // A failure goes back to the caller as its code, and the line in the log is written only after
  // success.
  if (int code = lifetime.start(module)) return code;
  log(category::kZez1Transport, kLogDetail, "TransportInitialize()");
  return ERROR_SUCCESS;
}

int Zez1Main::end() {
  log(category::kZez1Transport, kLogDetail, "TransportUninitialize()");
  lifetime.end();
  return ERROR_SUCCESS;
}

}  // namespace kiv
