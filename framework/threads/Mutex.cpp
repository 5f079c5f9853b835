#include "framework/threads/Mutex.h"

#include <optional>

#include "framework/base/SharedAccess.h"

namespace kiv {

Mutex::Mutex(bool initiallyOwned, const std::string& name, bool everyone) : name_(name) {
  std::optional<SharedAccess> access;
  if (everyone) access.emplace("Mutex::Mutex()", SourcePlace());
  handle_ = Handle(
      CreateMutexA(access ? access->get() : nullptr, initiallyOwned, name.empty() ? nullptr : name.c_str()));
  if (!handle_) throwLastError("Mutex::createMutex() CreateMutex failed");
  if (initiallyOwned) {
    owner_ = GetCurrentThreadId();
    count_ = 1;
  }
}

bool Mutex::acquire(DWORD milliseconds) {
  if (milliseconds == 0) return false;
  DWORD result = WaitForSingleObject(handle_.get(), milliseconds);
  if (result == WAIT_FAILED) throwLastError("Mutex::acquire() WaitForSingleObject failed");
  if (result == WAIT_TIMEOUT) return false;
  // An abandoned mutex starts anew: what its dead owner had counted is gone, also when its id was this one.
  DWORD self = GetCurrentThreadId();
  count_ = owner_ == self && result != WAIT_ABANDONED ? count_ + 1 : 1;
  owner_ = self;
  return true;
}

void Mutex::release() {
  if (owner_ != GetCurrentThreadId()) return;
  // The record is cleared first: with the last system release it may already be the next owner's.
  DWORD count = count_.exchange(0);
  owner_ = 0;
  for (; count > 0; --count)
    if (!ReleaseMutex(handle_.get())) throwLastError("Mutex::release() ReleaseMutex failed");
}

}  // namespace kiv
