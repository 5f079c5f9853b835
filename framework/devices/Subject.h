#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/base/CriticalSection.h"
#include "framework/base/Data.h"

namespace kiv {

class Observer;

/// Delivers what arrives by itself (replies, alerts, devices found, scan data) to its observers, in the order
/// in which they attached and on the thread that notifies. No lock is held during an update, so that
/// observers may attach, detach and notify in theirs.
///
/// Subject and observer often belong to different modules. All that they need lies in the two objects, and
/// the virtual operations keep their order.
class Subject {
public:
  Subject() = default;
  virtual ~Subject() = default;
  Subject(const Subject&) = delete;
  Subject& operator=(const Subject&) = delete;

  /// One that attaches twice gets every update twice.
  virtual void attach(Observer& observer);
  virtual void detach(Observer& observer);

  // What an event means is between the subject and its observers. An observer that attaches during a delivery
  // gets nothing of it, one that is detached nothing more. One that raises something ends the delivery for
  // those after it; the caller does not notice.
  virtual void notify(int event, const std::string& text);
  virtual void notify(int event, Data& data);
  virtual void notify(const std::string& text);
  /// The observers see the same buffer one after the other: what one consumes, the next one misses.
  virtual void notify(Data& data);

private:
  friend class Observer;

  // An observer in its update. The thread that updates it holds `running` all the time: for whoever wants to
  // wait, the end of the update is the moment when the lock can be had, and for the updating thread itself it
  // can always be had.
  struct Update {
    explicit Update(const Observer& updated) : observer(&updated) {}

    const Observer* observer;  // may be gone when the update is over: only to be compared
    CriticalSection running;
  };
  class UpdateScope;

  void notifyAll(const std::function<void(Observer&)>& update);
  /// Detaches the observer for good and waits until no other thread is updating it from here.
  void dismiss(const Observer& observer);

  CriticalSection lock_;
  std::vector<Observer*> observers_ GUARDED_BY(lock_);
  std::vector<std::shared_ptr<Update>> updates_ GUARDED_BY(lock_);
};

}  // namespace kiv
