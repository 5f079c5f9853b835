#pragma once
#include <sched.h>

#include <array>
#include <mutex>

namespace platform {

/// A reader-writer lock for data that all threads read at once and that changes rarely. A plain one makes the
/// processors fight for its one counter: eight readers wait ten times as long as one. Here each processor has
/// a lock of its own; who changes the data takes them all.
class ReadersLock {
public:
  std::unique_lock<std::mutex> read() {
    return std::unique_lock(lanes_[static_cast<unsigned>(sched_getcpu()) % lanes_.size()].mutex);
  }

  void lock() {
    for (Lane& lane : lanes_) lane.mutex.lock();
  }
  void unlock() {
    for (Lane& lane : lanes_) lane.mutex.unlock();
  }

private:
  struct alignas(64) Lane {
    std::mutex mutex;
  };
  std::array<Lane, 16> lanes_;
};

}  // namespace platform
