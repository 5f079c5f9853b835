/*
 * Implements mutexes that a thread can take repeatedly, with a list of the owned ones that
 * abandonMutexes() searches when a thread ends. A wait gets the half within the process first,
 * then a named mutex's lock among processes; release() gives them back in the opposite order.
 */
#include "platform/sync/Mutex.h"

#include <algorithm>
#include <utility>

#include "platform/base/Immortal.h"
#include "platform/sync/Named.h"

namespace platform {

Mutex::Place& Mutex::owned() {
  return immortal<Place>();
}

Mutex::Mutex(std::unique_ptr<NamedFile> file)
    : processes_(file ? std::make_unique<ProcessLock>(std::move(file)) : nullptr) {}

Mutex::~Mutex() {
  auto lock = lockWaits();
  if (owner_) free();
}

DWORD Mutex::wait(const Deadline& deadline) {
  DWORD result = Waitable::wait(deadline);
  // At a depth of 2 or more the thread had the mutex before, so its process already holds the
  // other half.
  if (!processes_ || result == WAIT_TIMEOUT || depth_ > 1) return result;
  result = processes_->take(deadline);
  // Without the other half the thread must not keep this one, or the threads waiting here would be
  // stuck behind it.
  if (result == WAIT_TIMEOUT) {
    auto lock = lockWaits();
    free();
    serveWaiters();
  }
  return result;
}

DWORD Mutex::take(DWORD threadId) {
  if (depth_++ == 0) owned().splice(owned().end(), place_);
  owner_ = threadId;
  return std::exchange(abandoned_, false) ? WAIT_ABANDONED : WAIT_OBJECT_0;
}

void Mutex::free() {
  owner_ = depth_ = 0;
  place_.splice(place_.end(), owned(), std::ranges::find(owned(), this));
}

bool Mutex::release(DWORD threadId) {
  auto lock = lockWaits();
  if (owner_ != threadId) return false;
  if (depth_ > 1) return --depth_, true;
  // The process's half goes first: if another thread here could already own the mutex, this call
  // might drop the lock that thread relies on.
  if (processes_) {
    lock.unlock();  // only this thread can release it, so it is still the owner afterwards
    processes_->release();
    lock.lock();
  }
  free();
  serveWaiters();
  return true;
}

void abandonMutexes(DWORD threadId) {
  auto lock = lockWaits();
  for (;;) {
    // free() takes the mutex off the list, so the search starts anew until none of this thread's
    // is left.
    auto found = std::ranges::find(Mutex::owned(), threadId, &Mutex::owner_);
    if (found == Mutex::owned().end()) return;
    Mutex& mutex = **found;
    if (mutex.processes_) mutex.processes_->abandon();
    mutex.free();
    // Set before the waiters are served, so that the next taker is the one to hear of it.
    mutex.abandoned_ = true;
    mutex.serveWaiters();
  }
}

}  // namespace platform

using namespace platform;

HANDLE WINAPI CreateMutexA(LPSECURITY_ATTRIBUTES security, BOOL initialOwner, LPCSTR name) {
  auto make = [&](std::unique_ptr<NamedFile> file) {
    // Asked before the file is moved away. A named mutex that was already there is not taken.
    bool owned = initialOwner && (!file || file->isNew());
    auto mutex = std::make_shared<Mutex>(std::move(file));
    if (owned) mutex->wait(Deadline(0));
    return mutex;
  };
  return name && *name ? createNamed(name, Kind::kMutex, security, make) : publish(make(nullptr));
}

BOOL WINAPI ReleaseMutex(HANDLE handle) {
  auto mutex = find<Mutex>(handle);
  if (!mutex) return FALSE;
  return mutex->release(GetCurrentThreadId()) ? TRUE : fail(ERROR_NOT_OWNER);
}
