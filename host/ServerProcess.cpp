#include "host/ServerProcess.h"

#include "framework/libraries/ComInitialize.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/threads/Event.h"
#include "host/CoKivFactory.h"
#include "host/HostLifetime.h"

namespace kiv {
namespace {

/// Set from its creation on: a stop that comes while the host is still starting must not be lost.
Event& shutdownEvent() {
  static Event event;
  return event;
}

void check(const char* call, HRESULT result) {
  if (FAILED(result)) throw Win32Exception(call, result, SourcePlace::here());
}

void serve() {
  // Never left again: with it would go the clients' sinks, to which other threads may still be delivering.
  check("CoInitializeEx()", CoInitializeEx(nullptr, COINIT_MULTITHREADED));
  HRESULT security = initializeComSecurity();
  if (FAILED(security))
    log(category::kCOMServer, kLogDetail, [&] {
      return StringBuilder("SetComSecurity() CoInitializeSecurity() hr=")
             << StringBuilder(static_cast<DWORD>(security), 16).str();
    });

  DWORD cookie = 0;
  check("CoRegisterClassObject()",
        CoRegisterClassObject(getServerGuids().serverClass, &CoKivFactory::getInstance(), CLSCTX_SERVER,
                              REGCLS_MULTIPLEUSE | REGCLS_SUSPENDED, &cookie));
  check("CoResumeClassObjects()", CoResumeClassObjects());
  if (!shutdownEvent().wait(INFINITE)) {
    DWORD code = GetLastError();
    log(category::kCOMServer, kLogError, [&] {
      return StringBuilder("shutdownEvent.wait() failed, exiting: ")
             << code << ": " << getSystemMessage(code);
    });
  }
  CoRevokeClassObject(cookie);
}

}  // namespace

ULONG addRefServerProcess() {
  return CoAddRefServerProcess() & 0xFFFF;
}

ULONG releaseServerProcess() {
  ULONG left = CoReleaseServerProcess();
  if (left > 0) return left;
  log(category::kCOMServer, kLogDetail, "Server reference is 0");
  shutdownEvent().set();
  return 0;
}

DWORD serverMain() {
  std::unique_ptr<HostLifetime> lifetime;
  // Whatever cannot be built now is built, or fails, when it is asked for.
  guard([&] { lifetime = std::make_unique<HostLifetime>(); });
  SetPriorityClass(GetCurrentProcess(), HIGH_PRIORITY_CLASS);
  log(category::kCOMServer, kLogDetail, "ServerMain() called");
  try {
    serve();
  } catch (const Exception& failure) {
    log(category::kCOMServer, kLogError, [&] {
      return StringBuilder(failure.getMessage()) << "error=" << static_cast<DWORD>(failure.getCode());
    });
  }
  // For an installation that waits for the host's end.
  guard([] {
    Event finished(Event::Existing(), Localize::getInstance().getLocalId() + " Finished Event");
    finished.set();
  });
  log(category::kCOMServer, kLogDetail, "ServerMain() exiting");
  return 0;
}

}  // namespace kiv
