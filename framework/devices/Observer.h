#pragma once
#include <string>
#include <vector>

#include "framework/base/CriticalSection.h"
#include "framework/base/Data.h"

namespace kiv {

class Subject;

/// Gets what its subjects deliver, on their threads; overrides the updates that it wants. It must be off all
/// lists before it is destroyed, and nobody sees to that by itself:
///
/// - One that lives on a stack, like a task that listens for a reply, calls leave as its last step, on every
///   way out. An update may have begun just before.
/// - A long-lived one only detaches: its update may sit in a client's callback that waits for this very end.
///   So whoever comes out last deletes it.
class Observer {
public:
  Observer() = default;
  virtual ~Observer() = default;
  Observer(const Observer&) = delete;
  Observer& operator=(const Observer&) = delete;

  virtual void update(int event, const std::string& text);
  virtual void update(int event, Data& data);
  virtual void update(const std::string& text);
  virtual void update(Data& data);

  void attachTo(Subject& subject);
  /// Does nothing for a subject that it is not attached to. May be called within an update, and never waits.
  void detachFrom(Subject& subject);
  void detachFromAll();
  /// Detaches and waits until no other thread is in an update from that subject. The caller holds no lock
  /// that the update takes.
  void leave(Subject& subject);

private:
  /// Detaches from subjects that were taken off the list; they come back when that fails.
  void detach(const std::vector<Subject*>& subjects, const char* failure);

  CriticalSection lock_;  // guards the list; never held while a subject is called
  std::vector<Subject*> subjects_ GUARDED_BY(lock_);
};

}  // namespace kiv
