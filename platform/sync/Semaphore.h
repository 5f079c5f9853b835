#pragma once
#include "platform/sync/NamedObject.h"

namespace platform {

class Semaphore : public Waitable {
public:
  Semaphore(uint32_t count, uint32_t maximum) : count_(count), maximum_(maximum) {}

  /// False when it would pass the maximum.
  virtual bool release(uint32_t count, uint32_t& before);

  bool isSignalled(DWORD) const override { return count_ > 0; }
  DWORD take(DWORD) override;

private:
  uint32_t count_;  // guarded by the wait lock
  const uint32_t maximum_;
};

/// Its count lies in its file: `state` is the count, and `futex` tells how often it was released.
class NamedSemaphore : public NamedObject<Semaphore> {
public:
  /// The counts hold for a new one only.
  NamedSemaphore(std::unique_ptr<NamedFile> file, uint32_t count, uint32_t maximum);

  bool release(uint32_t count, uint32_t& before) override;
  DWORD wait(const Deadline& deadline) override;
};

}  // namespace platform
