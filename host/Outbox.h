#pragma once
#include <deque>
#include <map>
#include <memory>
#include <optional>

#include "api/IKiv.h"
#include "framework/base/Guarded.h"
#include "framework/libraries/ComInitialize.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"
#include "host/ClientAccount.h"

namespace kiv {

enum class EventKind { ALERT, NOTIFICATION, SCAN_DATA, REPORT };

/// Something that happened at a device, on its way to a client.
struct OutgoingEvent {
  EventKind kind;
  LONG clientId;
  DWORD handle;
  std::optional<std::string> bytes;
  // A notification's category and id, or the kind and the value of scan data.
  LONG type = 0;
  LONG value = 0;

  /// Whether it is a part of what lies on a scanner's glass, and not just how the scan goes.
  bool isPicture() const;
};

/// What waits to be told to one client's process, and the thread that tells it: all kinds of events in the order
/// in which they came. So a device's thread only leaves a copy here, whatever the client does.
///
/// A client whose call lasts for 10 s is called stopped, until it returns; perhaps somebody has halted his program.
/// Nobody cuts the call off or waits for it, not even the end of the host. What comes meanwhile:
///
///   scan data for the owner of the scan   waits here up to 4 MB, and then the scanner waits
///   scan data for other listeners         is left out until the next scan
///   all else                              the last 1000 wait
///
/// What an account scans is its own: clients of others never get the picture, only how the scan goes.
///
/// Any thread may call. The thread may outlive all other users, so it has the outbox with it.
class Outbox : public std::enable_shared_from_this<Outbox> {
public:
  /// For a client's process that works for this account.
  explicit Outbox(ClientAccount account) : account_(std::move(account)) {}
  const ClientAccount& getAccount() const { return account_; }

  // The ids that the process was given. Some programs take a new one for each document, and none is given back.

  void addClient(LONG clientId);
  bool isFor(LONG clientId);

  // A client has one sink for a kind of event, whatever the number of his devices.

  /// Takes a reference on the sink. It replaces an earlier one, or is only taken when there is none.
  void listen(EventKind kind, LONG clientId, DWORD handle, IUnknown* sink, bool keepsEarlier);
  struct Left {
    DWORD call = 0;            // the one that is on its way with such an event, or 0
    ComPointer<IEvents> sink;  // with the client's last device; to be let go without a lock
  };
  /// Drops what waits.
  Left leave(EventKind kind, LONG clientId, DWORD handle);
  /// Until that call is through, but not longer than 10 s. Then no such event leaves any more.
  void waitFor(DWORD call);

  /// Returns at once. What nobody listens for is dropped.
  void post(OutgoingEvent event);
  struct Scan {
    DWORD number = 0;  // each has its own; 0 is none
    LONG owner = 0;
    ClientAccount account;  // the owner's
  };
  /// May wait, as said above.
  void postScanData(OutgoingEvent event, const Scan& scan);

  /// Drops everything and takes no more; whoever waits here goes on.
  void close();

private:
  struct Listener {
    ComPointer<IEvents> sink;
    std::map<DWORD, DWORD> devices;  // by handle, with the scan that is left out
  };
  using Listeners = std::map<std::pair<EventKind, LONG>, Listener>;

  /// Null when nobody listens for it any more.
  Listener* find(const OutgoingEvent& event) NEEDS_LOCK(lock_);
  void add(OutgoingEvent event) NEEDS_LOCK(lock_);
  /// Drops events from the queue, and the present one before its next attempt.
  template <class Condition>
  void drop(Condition isDropped) NEEDS_LOCK(lock_);
  void dropOldest() NEEDS_LOCK(lock_);
  void noteTaken(const OutgoingEvent& event) NEEDS_LOCK(lock_);
  void forget(const OutgoingEvent& event, const IEvents* sink);

  bool isStopped() const NEEDS_LOCK(lock_) { return isCalling_ && getTimeToStop() == 0; }
  DWORD getTimeToStop() const NEEDS_LOCK(lock_);
  /// For the log: whether the client has stopped since the last look.
  bool hasJustStopped() NEEDS_LOCK(lock_);
  static void logStop(LONG clientId);
  /// Set at the next change of what others wait for here.
  std::shared_ptr<Event> getChange() NEEDS_LOCK(lock_);
  void noteChange() NEEDS_LOCK(lock_);

  DWORD run(ThreadRun& run);
  bool take(OutgoingEvent& event);
  void deliver(const OutgoingEvent& event, ThreadRun& run);
  ComPointer<IEvents> beginCall(const OutgoingEvent& event);
  /// False when nothing is to be done any more.
  bool endCall(const OutgoingEvent& event);

  const ClientAccount account_;
  Guarded<std::vector<LONG>> clients_;  // in their order
  Event added_{false};
  CriticalSection lock_;  // never held while a client is called, or a sink let go
  bool isClosed_ GUARDED_BY(lock_) = false;
  Listeners listeners_ GUARDED_BY(lock_);
  std::deque<OutgoingEvent> events_ GUARDED_BY(lock_);
  size_t scanBytes_ GUARDED_BY(lock_) = 0;                    // in the queue
  size_t scanEvents_ GUARDED_BY(lock_) = 0;                   // the same
  const OutgoingEvent* current_ GUARDED_BY(lock_) = nullptr;  // null once it is dropped
  bool isCalling_ GUARDED_BY(lock_) = false;
  DWORD callBegan_ GUARDED_BY(lock_) = 0;
  DWORD callNumber_ GUARDED_BY(lock_) = 0;
  bool isStopNoted_ GUARDED_BY(lock_) = false;
  std::shared_ptr<Event> change_ GUARDED_BY(lock_);
  std::unique_ptr<Thread> thread_ GUARDED_BY(lock_);  // from the first event on
};

}  // namespace kiv
