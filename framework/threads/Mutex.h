#pragma once
#include <atomic>
#include <string>

#include "framework/base/Handle.h"

namespace kiv {

/// A lock between processes, found by its name; without a name it is this process's own. A process that is
/// killed while it owns the mutex gives it back: the next one simply gets it.
class Mutex {
public:
  /// Shared by all users when `everyone` is set.
  explicit Mutex(bool initiallyOwned, const std::string& name = "", bool everyone = false);

  /// The owner may acquire again. A time of 0 answers false without asking.
  bool acquire(DWORD milliseconds);
  /// Undoes all acquisitions of the calling thread at once; so never nest them. Does nothing for other
  /// threads.
  void release();

  std::string getName() const { return name_; }

private:
  std::string name_;
  Handle handle_;
  // This object's own record; other threads read it to see that they are not the owner.
  std::atomic<DWORD> owner_ = 0;
  std::atomic<DWORD> count_ = 0;
};

}  // namespace kiv
