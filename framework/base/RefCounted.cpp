#include "framework/base/RefCounted.h"

namespace kiv {

int RefCounted::addRef() {
  CriticalSectionLock hold(lock_);
  return ++count_;
}

int RefCounted::releaseRef() {
  CriticalSectionLock hold(lock_);
  return count_ == 0 ? 0 : --count_;
}

}  // namespace kiv
