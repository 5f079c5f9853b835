/*
 * Delivers notifications to a snapshot of the attached observers and keeps track of the updates in
 * progress. Each update is entered in updates_ with its own lock held by the delivering thread.
 * When an observer leaves, dismiss collects its entries and takes their locks one by one, which
 * lasts until those updates are over.
 */
#include "framework/devices/Subject.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "framework/devices/Observer.h"

namespace kiv {

/// Notes an update for its length, if the observer is still attached.
class Subject::UpdateScope {
public:
  UpdateScope(Subject& subject, Observer& observer) : subject_(subject) {
    CriticalSectionLock lock(subject.lock_);
    if (std::ranges::count(subject.observers_, &observer) == 0) return;
    update_ = std::make_shared<Update>(observer);
    subject.updates_.push_back(update_);
    // Entered while lock_ is still held: otherwise dismiss could find the entry, get the free lock
    // at once and return before the update.
    update_->running.enter();
  }
  ~UpdateScope() {
    if (!update_) return;
    {
      CriticalSectionLock lock(subject_.lock_);
      std::erase(subject_.updates_, update_);
    }
    // The shared pointer keeps this lock alive for waiters though the entry is off the list.
    update_->running.leave();
  }

  explicit operator bool() const { return update_ != nullptr; }

private:
  Subject& subject_;
  std::shared_ptr<Update> update_;
};

void Subject::attach(Observer& observer) {
  CriticalSectionLock lock(lock_);
  observers_.push_back(&observer);
}

void Subject::detach(Observer& observer) {
  CriticalSectionLock lock(lock_);
  auto found = std::ranges::find(observers_, &observer);
  if (found != observers_.end()) observers_.erase(found);
}

void Subject::notify(int event, const std::string& text) {
  notifyAll([&](Observer& observer) { observer.update(event, text); });
}

void Subject::notify(int event, Data& data) {
  notifyAll([&](Observer& observer) { observer.update(event, data); });
}

void Subject::notify(const std::string& text) {
  notifyAll([&](Observer& observer) { observer.update(text); });
}

void Subject::notify(Data& data) {
  notifyAll([&](Observer& observer) { observer.update(data); });
}

void Subject::notifyAll(const std::function<void(Observer&)>& update) {
  guard([&] {
    std::vector<Observer*> attached;
    {
      CriticalSectionLock lock(lock_);
      attached = observers_;
    }
    for (Observer* observer : attached) {
      UpdateScope scope(*this, *observer);
      if (scope) update(*observer);
    }
  });
}

void Subject::dismiss(const Observer& observer) {
  std::vector<std::shared_ptr<Update>> running;
  {
    CriticalSectionLock lock(lock_);
    std::erase(observers_, &observer);
    std::ranges::copy_if(updates_, std::back_inserter(running),
                         [&](auto& update) { return update->observer == &observer; });
  }
  // Each lock is taken and released at once. A critical section lets its owner in again, so an
  // observer that leaves within its own update doesn't wait for itself.
  for (auto& update : running) CriticalSectionLock wait(update->running);
}

}  // namespace kiv
