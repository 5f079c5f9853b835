#include <pthread.h>
#include <unistd.h>

#include "platform/base/ThreadEnd.h"
#include "platform/base/Waitable.h"

namespace {

void atThreadEnd(void* given) {
  auto id = static_cast<DWORD>(reinterpret_cast<uintptr_t>(given));
  platform::threadEnds(id);
  platform::abandonMutexes(id);
}

pthread_key_t makeKey() {
  pthread_key_t key;
  pthread_key_create(&key, atThreadEnd);
  return key;
}

}  // namespace

// Whoever takes a mutex has asked for this id. So here is the place to see to it that the thread leaves none
// behind, whoever started it. A thread_local object would do so too, but its first use on a thread takes the
// loader's lock, and with it would stand still while any module is being loaded.
DWORD WINAPI GetCurrentThreadId() {
  thread_local DWORD id = 0;
  if (id == 0) {
    static const pthread_key_t key = makeKey();
    id = static_cast<DWORD>(gettid());
    pthread_setspecific(key, reinterpret_cast<void*>(static_cast<uintptr_t>(id)));
  }
  return id;
}
