#include "platform/sync/Mutex.h"

#include <algorithm>
#include <utility>

#include "platform/laws/Immortal.h"

namespace platform {

Mutex::Place& Mutex::owned() {
  return immortal<Place>();
}

Mutex::~Mutex() {
  auto lock = lockWaits();
  if (owner_) free();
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
  if (--depth_ > 0) return true;
  free();
  serveWaiters();
  return true;
}

void abandonMutexes(DWORD threadId) {
  auto lock = lockWaits();
  for (;;) {
    auto found = std::ranges::find(Mutex::owned(), threadId, &Mutex::owner_);
    if (found == Mutex::owned().end()) return;
    Mutex& mutex = **found;
    mutex.free();
    mutex.abandoned_ = true;
    mutex.serveWaiters();
  }
}

}  // namespace platform

using namespace platform;

HANDLE WINAPI CreateMutexA(LPSECURITY_ATTRIBUTES, BOOL initialOwner, LPCSTR name) {
  if (name && *name) return fail<HANDLE>(ERROR_NOT_SUPPORTED);
  auto mutex = std::make_shared<Mutex>();
  if (initialOwner) {
    auto lock = lockWaits();
    mutex->take(GetCurrentThreadId());
  }
  return publish(std::move(mutex));
}

BOOL WINAPI ReleaseMutex(HANDLE handle) {
  auto mutex = find<Mutex>(handle);
  if (!mutex) return FALSE;
  return mutex->release(GetCurrentThreadId()) ? TRUE : fail(ERROR_NOT_OWNER);
}
