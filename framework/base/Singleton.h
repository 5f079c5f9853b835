#pragma once
#include <atomic>
#include <concepts>
#include <memory>

#include "framework/base/CriticalSection.h"

namespace kiv {

/// Holds the one T of a module: made when it is first asked for, by one thread, and again after destroy(). What is left
/// when the module goes, goes with it. Most classes derive from SingleInstance; this is for those made in another way:
///
///   instance.get([&] { return new Localize(module); });
template <class T>
class Singleton {
public:
  template <std::invocable Make>
  T& get(Make make) {
    if (T* object = find()) return *object;
    CriticalSectionLock hold(lock_);
    if (!owner_) {
      owner_.reset(make());
      object_ = owner_.get();
    }
    return *owner_;
  }

  /// Null when there is none.
  T* find() const { return object_; }

  /// Nobody may be using it any more. Its destructor runs outside the lock.
  void destroy() {
    std::unique_ptr<T> gone;
    CriticalSectionLock hold(lock_);
    object_ = nullptr;
    gone.swap(owner_);
  }

private:
  CriticalSection lock_;  // guards owner_
  std::unique_ptr<T> owner_;
  std::atomic<T*> object_ = nullptr;
};

}  // namespace kiv
