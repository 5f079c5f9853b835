#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "host/KivSystem.h"
#include "host/Outbox.h"

namespace kiv {

/// What one client has got through his connection, so that the rest can be given back in the end: the job of a
/// client that was killed would otherwise keep its owner, and nobody could print until the host is started anew.
/// Any number of threads may call at once.
class ClientConnection {
public:
  /// Within the client's call, which tells his account.
  ClientConnection();
  /// Takes everything back, in the order in which nobody waits for the client: his outbox is closed, which lets a scan
  /// go on that waits for him; then he is unregistered from each device; then it is closed, and with it his jobs end.
  /// The end of half a document waits for its printer, so each device has a thread of its own: the others are free at
  /// once.
  void end();

  LONG getId(LONG* clientId, const char* computer);
  /// Whether the id was given to this connection, and not to another one.
  bool owns(LONG clientId) { return outbox_->isFor(clientId); }

  template <class OpenCall, class CloseCall>
  LONG open(LONG clientId, DWORD handle) {
    LONG code = KivSystem::getInstance().open<OpenCall>(clientId, handle);
    if (code == ERROR_SUCCESS) noteOpened({clientId, handle, closeDevice<CloseCall>});
    return code;
  }
  /// With the client's last close he hears no more of the device, but for a panel's coming and going.
  template <class CloseCall>
  LONG close(LONG clientId, DWORD handle) {
    LONG code = closeDevice<CloseCall>(clientId, handle);
    if (code == ERROR_SUCCESS) noteClosed({clientId, handle, closeDevice<CloseCall>});
    return code;
  }

  // A document or a scan runs from its start to its end, or to the client's last close.

  /// Makes the call that starts it, and answers its code.
  LONG startJob(LONG clientId, DWORD handle, const std::function<LONG()>& start);
  void noteJobEnded(LONG clientId, DWORD handle);
  /// Whether any client has one, or had until just now: the answer to its end may still be on its way, or the next one.
  static bool areJobsRunning();

  /// Before the library is asked to register the client: it can report the first event at once. See Outbox::listen.
  template <class UnregisterCall>
  void listen(EventKind kind, LONG clientId, DWORD handle, IUnknown* sink, bool keepsEarlier = false) {
    noteListening({{clientId, handle, unregister<UnregisterCall>}, kind, kIsOfPanel<UnregisterCall>}, sink,
                  keepsEarlier);
  }
  /// When this returns nothing more of that kind leaves the host.
  template <class UnregisterCall>
  LONG leave(EventKind kind, LONG clientId, DWORD handle) {
    LONG code = unregister<UnregisterCall>(clientId, handle);
    noteLeft({{clientId, handle, unregister<UnregisterCall>}, kind, kIsOfPanel<UnregisterCall>});
    return code;
  }

private:
  /// What a call of the library takes back.
  struct Use {
    LONG clientId;
    DWORD handle;
    LONG (*giveBack)(LONG clientId, DWORD handle);

    bool operator==(const Use&) const = default;
  };
  struct Registration : Use {
    EventKind kind;
    bool outlivesClose;

    bool operator==(const Registration&) const = default;
  };
  template <class UnregisterCall>
  static constexpr bool kIsOfPanel = std::is_same_v<UnregisterCall, api::KivUnregisterForNotificationsHid>;

  template <class CloseCall>
  static LONG closeDevice(LONG clientId, DWORD handle) {
    return KivSystem::getInstance().close<CloseCall>(clientId, handle);
  }
  template <class UnregisterCall>
  static LONG unregister(LONG clientId, DWORD handle) {
    return KivSystem::getInstance().call<UnregisterCall>(clientId, handle);
  }

  void noteOpened(const Use& open);
  void noteClosed(const Use& open);
  void noteListening(const Registration& registration, IUnknown* sink, bool keepsEarlier);
  void noteLeft(const Registration& registration);

  const std::shared_ptr<Outbox> outbox_ = std::make_shared<Outbox>(ClientAccount::ofCaller());
  CriticalSection lock_;
  std::vector<Use> opens_ GUARDED_BY(lock_);
  class Job;
  std::map<std::pair<LONG, DWORD>, std::shared_ptr<Job>> jobs_ GUARDED_BY(lock_);  // by client and device
  std::vector<Registration> registrations_ GUARDED_BY(lock_);
};

}  // namespace kiv
