#pragma once
#include <concepts>
#include <utility>

#include "framework/base/CriticalSection.h"

namespace kiv {

/// A value that several threads use, with a lock of its own that is only held for a copy or one step.
template <class Value>
class Guarded {
public:
  Guarded() = default;
  explicit Guarded(Value value) : value_(std::move(value)) {}

  Value get() const {
    CriticalSectionLock lock(lock_);
    return value_;
  }
  void set(Value value) {
    CriticalSectionLock lock(lock_);
    std::swap(value_, value);  // the old one goes after the lock
  }
  /// Answers what the step answers. It must call nobody who might take another lock.
  template <std::invocable<Value&> Step>
  auto change(Step step) {
    CriticalSectionLock lock(lock_);
    return step(value_);
  }

private:
  mutable CriticalSection lock_;
  Value value_;
};

}  // namespace kiv
