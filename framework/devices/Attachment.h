#pragma once
#include "framework/devices/Observer.h"
#include "framework/devices/Subject.h"

namespace kiv {

/// An observer's place at a subject for the length of a scope. At its end no thread is in an update any more,
/// so the observer may go: see Observer::leave, also for the locks that must not be held then.
class Attachment {
public:
  Attachment(Observer& observer, Subject& subject) : observer_(observer), subject_(subject) {
    observer.attachTo(subject);
  }
  ~Attachment() { observer_.leave(subject_); }
  Attachment(const Attachment&) = delete;
  Attachment& operator=(const Attachment&) = delete;

private:
  Observer& observer_;
  Subject& subject_;
};

}  // namespace kiv
