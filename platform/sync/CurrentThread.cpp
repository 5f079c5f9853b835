#include <unistd.h>

#include "platform/laws/Waitable.h"

namespace {

// Every thread that waits has asked for its id, and so has this: also one that CreateThread did not make
// leaves no mutex locked behind.
struct CurrentThread {
  const DWORD id = static_cast<DWORD>(gettid());
  ~CurrentThread() { platform::abandonMutexes(id); }
};

}  // namespace

DWORD WINAPI GetCurrentThreadId() {
  thread_local CurrentThread current;
  return current.id;
}
