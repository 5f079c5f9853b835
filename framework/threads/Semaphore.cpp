#include "framework/threads/Semaphore.h"

#include <optional>

#include "framework/base/Exception.h"
#include "framework/base/SharedAccess.h"

namespace kiv {

Semaphore::Semaphore(LONG initialCount, LONG maximumCount, const std::string& name, bool everyone)
    : count_(initialCount) {
  std::optional<SharedAccess> access;
  if (everyone) access.emplace("Semaphore()", SourcePlace::here());
  handle_ = Handle(CreateSemaphoreA(access ? access->get() : nullptr, initialCount, maximumCount,
                                    name.empty() ? nullptr : name.c_str()));
  if (!handle_) throwLastError("Semaphore::createSemaphore() failed");
}

bool Semaphore::acquire(DWORD milliseconds) {
  switch (WaitForSingleObject(handle_.get(), milliseconds)) {
    case WAIT_OBJECT_0:
      --count_;
      return true;
    case WAIT_TIMEOUT:
      return false;
    default:
      throwLastError("Semaphore::acquire() WaitForSingleObject() failed");
  }
}

void Semaphore::release(LONG count, LONG* previous) {
  ++count_;
  if (!ReleaseSemaphore(handle_.get(), count, previous))
    throwLastError("Semaphore::release() ReleaseSemaphore failed");
}

}  // namespace kiv
