#pragma once
#include <atomic>
#include <concepts>
#include <functional>
#include <optional>

#include "framework/base/CriticalSection.h"

namespace kiv {

/// Lets so many milliseconds of a search pass, and answers whether it is to go on.
using SearchPause = std::function<bool(DWORD milliseconds)>;
inline bool sleepThrough(DWORD milliseconds) {
  Sleep(milliseconds);
  return true;
}

/// Lets many threads search the network, and no two at once. Whoever waits when a search begins takes its result: it
/// has found all that one of his own would have.
template <class Result>
class SharedSearch {
public:
  template <std::invocable Search>
  Result run(Search search) {
    const size_t before = begun_;
    CriticalSectionLock turn(turn_);
    if (begun_ != before && latest_) return *latest_;
    latest_.reset();  // of one that fails there is none, and who has waited tries for himself
    ++begun_;
    return latest_.emplace(search());
  }

private:
  CriticalSection turn_;
  std::atomic<size_t> begun_ = 0;
  std::optional<Result> latest_ GUARDED_BY(turn_);
};

}  // namespace kiv
