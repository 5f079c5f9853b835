#pragma once
#include "framework/base/CriticalSection.h"

namespace kiv {

/// A count that its users share. It deletes nothing: the owner decides what 0 means.
class RefCounted {
public:
  virtual ~RefCounted() = default;

  /// Both answer the new count; 0 stays 0.
  int addRef();
  int releaseRef();
  int getRefCount() const { return count_; }

private:
  std::atomic<int> count_ = 0;  // changed under lock_
  CriticalSection lock_;
};

}  // namespace kiv
