#include <atomic>

#include "platform/include/winbase.h"
#include "platform/sync/Futex.h"

namespace {

enum State : uint32_t { kFree, kTaken, kWaitedFor };

std::atomic_ref<uint32_t> state(LPCRITICAL_SECTION section) {
  return std::atomic_ref(section->word);
}

// Only a thread itself puts its id there, so nothing needs to be in order for the question whether it has.
std::atomic_ref<uint32_t> owner(LPCRITICAL_SECTION section) {
  return std::atomic_ref(section->owner);
}

BOOL own(LPCRITICAL_SECTION section, DWORD thread) {
  owner(section).store(thread, std::memory_order_relaxed);
  section->depth = 1;
  return TRUE;
}

}  // namespace

void WINAPI InitializeCriticalSection(LPCRITICAL_SECTION section) {
  *section = {};
}

// There is nothing to give back, and a late thread that still enters the section finds it in order.
void WINAPI DeleteCriticalSection(LPCRITICAL_SECTION) {}

BOOL WINAPI TryEnterCriticalSection(LPCRITICAL_SECTION section) {
  DWORD thread = GetCurrentThreadId();
  if (owner(section).load(std::memory_order_relaxed) == thread) return ++section->depth, TRUE;
  uint32_t expected = kFree;
  return state(section).compare_exchange_strong(expected, kTaken) && own(section, thread);
}

void WINAPI EnterCriticalSection(LPCRITICAL_SECTION section) {
  if (TryEnterCriticalSection(section)) return;
  // Whoever has slept cannot know whether others still do, and so leaves the section as waited for.
  while (state(section).exchange(kWaitedFor) != kFree)
    platform::futexWait(&section->word, kWaitedFor, std::chrono::nanoseconds::max());
  own(section, GetCurrentThreadId());
}

void WINAPI LeaveCriticalSection(LPCRITICAL_SECTION section) {
  if (--section->depth > 0) return;
  owner(section).store(0, std::memory_order_relaxed);
  if (state(section).exchange(kFree) == kWaitedFor) platform::futexWake(&section->word, 1);
}
