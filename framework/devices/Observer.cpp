/*
 * Keeps the observer's own list of subjects in step with the list that each subject keeps.
 * Attaching enters the subject first; detaching takes the entry off here, then calls the subject
 * without holding the lock. The four updates do nothing until they are overridden.
 */
#include "framework/devices/Observer.h"

#include <algorithm>
#include <utility>

#include "framework/base/Exception.h"
#include "framework/devices/Subject.h"
#include "framework/log/Logger.h"

namespace kiv {

void Observer::update(int, const std::string&) {}
void Observer::update(int, Data&) {}
void Observer::update(const std::string&) {}
void Observer::update(Data&) {}

void Observer::attachTo(Subject& subject) {
  subject.attach(*this);
  CriticalSectionLock lock(lock_);
  subjects_.push_back(&subject);
}

void Observer::detachFrom(Subject& subject) {
  {
    CriticalSectionLock lock(lock_);
    auto found = std::ranges::find(subjects_, &subject);
    if (found == subjects_.end()) return;
    subjects_.erase(found);
  }
  detach({&subject}, "Exception in Observer::detachFrom()");
}

void Observer::detachFromAll() {
  std::vector<Subject*> subjects;
  {
    CriticalSectionLock lock(lock_);
    subjects.swap(subjects_);
  }
  detach(subjects, "Exception in Observer::detachFromAll()");
}

void Observer::detach(const std::vector<Subject*>& subjects, const char* failure) {
  try {
    for (Subject* subject : subjects) subject->detach(*this);
  } catch (const Win32Exception&) {
    {
      CriticalSectionLock lock(lock_);
      // All of them come back, even those already detached; Subject::detach ignores one that it
      // doesn't find.
      subjects_.insert(subjects_.begin(), subjects.begin(), subjects.end());
    }
    log(category::kServer, kLogDetail, [&] { return failure; });
  }
}

void Observer::leave(Subject& subject) {
  // Dismiss comes last because it's the part that waits, and it also strikes entries left at the
  // subject by repeated attaches.
  detachFrom(subject);
  subject.dismiss(*this);
}

}  // namespace kiv
