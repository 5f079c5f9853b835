#include "client/ClientLifetime.h"

#include "client/COMServers.h"
#include "client/Clients.h"
#include "client/EventHandlers.h"
#include "client/PeerToPeerLoaderClient.h"
#include "client/PrintBuffers.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Brand.h"
#include "framework/settings/Localize.h"

namespace kiv {
namespace {

CriticalSection lifetimeLock;  // guards the count, and is held while the library starts and ends
int starts = 0;

void logProgram(const char* text) {
  log(category::kComClient, kLogDetail, [&] { return StringBuilder(text) << getProgramPath(); });
}

void build() {
  Localize::createInstance(ClientLifetime::getModule());
  BasicLogger::createInstance();
  logProgram("ComClient loaded by ");
  ServerGuids::getInstance();
  PeerToPeerLoaderClient::getInstance();
  PrintBuffers::getInstance();
}

/// What still sends or receives goes first, while there are connections; the connections before the rest.
constexpr void (*kTearDown[])() = {
    PrintBuffers::destroyInstance,
    AsyncDataHandler::destroyInstance,
    NotificationHandler::destroyInstance,
    ReportHandler::destroyInstance,
    AlertHandler::destroyInstance,
    // Comes back for a connection that has started a computer's system.
    PeerToPeerLoaderClient::destroyInstance,
    [] { COMServers::getInstance().stopAll(); },
    ServerGuids::destroyInstance,
    [] { Clients::getInstance().clear(); },
    [] { logProgram("ComClient is unloaded by "); },
    BasicLogger::destroyInstance,
    Localize::destroyInstance,
};

int tearDown() {
  int result = ERROR_SUCCESS;
  for (auto step : kTearDown)
    if (int code = guard(step); result == ERROR_SUCCESS) result = code;
  return result;
}

}  // namespace

const char* getProgramPath() {
  static const std::string path = getModulePath(nullptr);
  return path.c_str();
}

int ClientLifetime::start() {
  CriticalSectionLock lock(lifetimeLock);
  if (starts == 0)
    if (int code = guard(build)) return code;
  ++starts;
  return ERROR_SUCCESS;
}

int ClientLifetime::end() {
  CriticalSectionLock lock(lifetimeLock);
  if (starts == 0 || --starts > 0) return ERROR_SUCCESS;
  // The sinks are taken back from the hosts, which the caller's apartment may not allow.
  int code = ERROR_SUCCESS;
  return guard([&] {
    Thread worker([&](ThreadRun&) -> DWORD {
      ComInitialize apartment;
      code = tearDown();
      return 0;
    });
    worker.startAndWait();
    return code;
  });
}

}  // namespace kiv
