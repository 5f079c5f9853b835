#include <atomic>

#include "bce/AlertDesk.h"
#include "bce/Session.h"
#include "framework/base/Guarded.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"

namespace kiv::bce {
namespace {

HMODULE ownModule = nullptr;

CriticalSection registrationLock;  // guards the next two, and is held while a session begins and ends
int registrations = 0;
HMODULE ownReference = nullptr;  // a program may free the library, and get alerts all the same

Guarded<std::shared_ptr<Session>> current;
std::atomic<KivClient*> lookedAt = nullptr;  // until the session is gone

void end(Session* session) {
  delete session;
  lookedAt = nullptr;
  lookedAt.notify_all();
}

std::shared_ptr<Session> begin(const std::string& host) {
  // A call that is still running may hold the one before.
  while (KivClient* old = lookedAt) lookedAt.wait(old);
  std::shared_ptr<Session> session(new Session(ownModule, host), end);
  lookedAt = &session->client;
  return session;
}

void keepLibrary() {
  if (!GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, reinterpret_cast<LPCSTR>(&keepLibrary),
                          &ownReference))
    throwLastError("BceRegisterApp() GetModuleHandleEx");
}

template <LogText Text>
void logDetail(Text text) {
  log(category::kLegacyClient, kLogDetail, text);
}

}  // namespace

void setModule(HMODULE module) {
  ownModule = module;
}

BOOL initialize() {
  guard([] { Localize::createInstance(ownModule); });
  restartAlertIds();
  return TRUE;
}

BOOL uninitialize() {
  return TRUE;
}

std::shared_ptr<Session> getSession() {
  return current.get();
}

KivClient* lookAtClient() {
  return lookedAt;
}

WORD registerApp(Reserved) {
  guard([] {
    CriticalSectionLock lock(registrationLock);
    if (registrations == 0) {
      BasicLogger::createInstance();
      auto session = begin("");
      keepLibrary();
      current.set(session);
    }
    ++registrations;
    logDetail([] { return StringBuilder("BceRegisterApp() initializeCount=") << registrations; });
  });
  return 1;
}

WORD registerWithRpcServer(const char* server, Reserved) {
  WORD answer = 1;
  guard([&] {
    CriticalSectionLock lock(registrationLock);
    if (registrations == 0) {
      auto session = begin(server ? server : "");
      if (session->client.checkHost() != ERROR_SUCCESS) {
        answer = static_cast<WORD>(kNoServer);
        return;
      }
      BasicLogger::createInstance();
      keepLibrary();
      current.set(session);
    }
    ++registrations;
    logDetail([&] {
      return StringBuilder("BceRegisterWithRpcServer() initializeCount=")
             << registrations << " serverName=" << server;
    });
  });
  return answer;
}

/// More of these than registrations change nothing: a program that was told 1 for a failed registration will undo it.
void unregisterApp(Reserved) {
  guard([] {
    CriticalSectionLock lock(registrationLock);
    if (registrations == 0) return;
    --registrations;
    logDetail([] { return StringBuilder("BceUnregisterApp() initializeCount=") << registrations; });
    if (registrations > 0) return;
    current.set(nullptr);
    BasicLogger::destroyInstance();  // callbacks have used it until now
    FreeLibrary(std::exchange(ownReference, nullptr));
  });
}

/// Nobody has ever asked for it.
void setClientName(const char*) {
  logDetail("BceSetClientName was called");
}

}  // namespace kiv::bce
