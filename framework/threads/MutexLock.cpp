#include "framework/threads/MutexLock.h"

#include <algorithm>
#include <utility>

#include "framework/base/Exception.h"

namespace kiv {

MutexLock::MutexLock(Mutex& mutex, DWORD milliseconds)
    : mutex_(mutex), locked_(mutex.acquire(std::max<DWORD>(milliseconds, 1))) {}

MutexLock::~MutexLock() {
  guard([this] { release(); });
}

void MutexLock::release() {
  if (std::exchange(locked_, false)) mutex_.release();
}

}  // namespace kiv
