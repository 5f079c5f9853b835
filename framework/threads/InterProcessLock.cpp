#include "framework/threads/InterProcessLock.h"

#include "framework/base/Exception.h"

namespace kiv {

InterProcessLock::InterProcessLock(Mutex& mutex) : mutex_(mutex) {
  if (mutex.getName().empty()) throw Win32Exception("InterProcessLock has no name", 0, SourcePlace::here());
  mutex.acquire(INFINITE);
}

InterProcessLock::~InterProcessLock() {
  guard([this] { mutex_.release(); });
}

}  // namespace kiv
