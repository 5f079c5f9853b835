#pragma once
#include <map>
#include <memory>

#include "bce/Bce.h"
#include "client/loader/KivClient.h"

namespace kiv::bce {

/// What the program has open, from its first registration to its last unregistration.
struct Session {
  Session(HMODULE module, const std::string& host) : client(module, host, false) {}

  struct Opens {
    int captures = 0;
    int forJobs = 0;  // those that job notifications hold
  };
  // Guards the opens, and is held while the printer hears of a change, so that it hears of the last one last. A
  // callback must never take it: the client library may be waiting for that callback.
  CriticalSection opensLock;
  std::map<Device, Opens> opens;

  KivClient client;  // the last member, for it goes first: its end waits for callbacks
};

/// For the length of a call: a session that ends meanwhile goes with its last call. Null without a registration.
std::shared_ptr<Session> getSession();

/// For callbacks, which may only look. If one were the last to hold the session, it would wait for itself. Null when
/// there is no session.
KivClient* lookAtClient();

/// The library's own; comes first of all.
void setModule(HMODULE module);

}  // namespace kiv::bce
