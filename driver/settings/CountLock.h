#pragma once
#include <optional>
#include <string>

#include "framework/base/Exception.h"
#include "framework/threads/MutexLock.h"

namespace kiv {

/// Held for a scope by whoever counts what printers have done. A printer's documents end one after the other, so it
/// only matters for programs that draw on the same one at once. Therefore no document waits for it for long, and each
/// one counts also without. It is not open to everybody: a stranger could keep it.
class CountLock {
public:
  explicit CountLock(const std::string& name) {
    constexpr DWORD kPatience = 2000;
    guard([&] {
      mutex_.emplace(false, name);
      lock_.emplace(*mutex_, kPatience);
    });
  }

private:
  std::optional<Mutex> mutex_;
  std::optional<MutexLock> lock_;
};

}  // namespace kiv
