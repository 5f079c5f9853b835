#include "host/ClientConnection.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "host/EventClients.h"

namespace kiv {

ClientConnection::ClientConnection() {
  EventClients::add(outbox_);
}

void ClientConnection::end() {
  std::vector<Registration> registrations;
  std::vector<Use> opens;
  {
    CriticalSectionLock lock(lock_);
    registrations.swap(registrations_);
    opens.swap(opens_);
  }
  outbox_->close();
  EventClients::remove(outbox_);
  for (const Registration& registration : registrations)
    registration.giveBack(registration.clientId, registration.handle);
  for (const Use& open : opens) open.giveBack(open.clientId, open.handle);
}

LONG ClientConnection::getId(LONG* clientId, const char* computer) {
  LONG code = KivSystem::getInstance().call<api::KivGetClientId>(clientId, computer);
  if (code == ERROR_SUCCESS) outbox_->addClient(*clientId);
  return code;
}

void ClientConnection::noteOpened(const Use& open) {
  CriticalSectionLock lock(lock_);
  opens_.push_back(open);
}

void ClientConnection::noteClosed(const Use& open) {
  std::vector<DWORD> deliveries;
  {
    CriticalSectionLock lock(lock_);
    auto found = std::ranges::find(opens_, open);
    if (found != opens_.end()) opens_.erase(found);
    if (std::ranges::find(opens_, open) != opens_.end()) return;
    // Under the lock: who opens the device at this moment registers for it only later.
    for (const Registration& registration : registrations_)
      if (registration.clientId == open.clientId && registration.handle == open.handle &&
          !registration.outlivesClose)
        deliveries.push_back(outbox_->leave(registration.kind, open.clientId, open.handle));
  }
  for (DWORD delivery : deliveries) outbox_->waitFor(delivery);
}

void ClientConnection::noteListening(const Registration& registration, IUnknown* sink, bool keepsEarlier) {
  outbox_->listen(registration.kind, registration.clientId, registration.handle, sink, keepsEarlier);
  CriticalSectionLock lock(lock_);
  if (std::ranges::find(registrations_, registration) == registrations_.end())
    registrations_.push_back(registration);
}

void ClientConnection::noteLeft(const Registration& registration) {
  {
    CriticalSectionLock lock(lock_);
    std::erase(registrations_, registration);
  }
  outbox_->waitFor(outbox_->leave(registration.kind, registration.clientId, registration.handle));
}

}  // namespace kiv
