#include "platform/sync/Wait.h"

#include <sched.h>

#include <algorithm>
#include <array>
#include <set>

#include "platform/laws/Immortal.h"
#include "platform/sync/Futex.h"

namespace platform {

namespace {
struct WaitLock {
  std::mutex mutex;
};
}  // namespace

std::unique_lock<std::mutex> lockWaits() {
  return std::unique_lock(immortal<WaitLock>().mutex);
}

void Waitable::serveWaiters() {
  for (size_t i = 0; i < waits_.size();)
    if (!waits_[i]->end()) ++i;  // one that has ended is no longer in the list
}

void Latch::open() {
  auto lock = lockWaits();
  open_ = true;
  serveWaiters();
}

Wait::Wait(Objects objects, bool all) : objects_(objects), all_(all), threadId_(GetCurrentThreadId()) {}

DWORD Wait::run(const Deadline& deadline) {
  {
    auto lock = lockWaits();
    if (DWORD result = take(); result != kWaiting) return result;
    if (deadline.passed()) return WAIT_TIMEOUT;
    for (auto& object : objects_) object->waits_.push_back(this);
  }
  sleepWhile(result_, kWaiting, deadline);
  if (result_ != kWaiting) return result_;
  auto lock = lockWaits();
  if (result_ != kWaiting) return result_;
  leaveObjects();
  return WAIT_TIMEOUT;
}

DWORD Wait::take() {
  auto isReady = [&](auto& object) { return object->isSignalled(threadId_); };
  if (!all_) {
    auto first = std::ranges::find_if(objects_, isReady);
    if (first == objects_.end()) return kWaiting;
    return (*first)->take(threadId_) + static_cast<DWORD>(first - objects_.begin());
  }
  if (!std::ranges::all_of(objects_, isReady)) return kWaiting;
  DWORD result = WAIT_OBJECT_0;
  for (size_t i = objects_.size(); i-- > 0;)
    if (objects_[i]->take(threadId_) == WAIT_ABANDONED) result = WAIT_ABANDONED_0 + static_cast<DWORD>(i);
  return result;
}

bool Wait::end() {
  DWORD result = take();
  if (result == kWaiting) return false;
  leaveObjects();
  auto* word = &result_;
  result_ = result;  // the waiter may return now, and with it goes this record
  futexWake(word, 1);
  return true;
}

void Wait::leaveObjects() {
  for (auto& object : objects_) std::erase(object->waits_, this);
}

void sleepWhile(std::atomic<uint32_t>& word, uint32_t value, const Deadline& deadline) {
  while (word == value && !deadline.passed()) futexWait(&word, value, deadline.nextLook());
}

}  // namespace platform

using namespace platform;

DWORD WINAPI WaitForSingleObject(HANDLE handle, DWORD milliseconds) {
  return WaitForMultipleObjects(1, &handle, FALSE, milliseconds);
}

DWORD WINAPI WaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL all, DWORD milliseconds) {
  Deadline deadline(milliseconds);
  if (count == 0 || count > MAXIMUM_WAIT_OBJECTS) return fail(ERROR_INVALID_PARAMETER, WAIT_FAILED);
  std::array<std::shared_ptr<Waitable>, MAXIMUM_WAIT_OBJECTS> objects;
  for (DWORD i = 0; i < count; ++i)
    if (!(objects[i] = find<Waitable>(handles[i]))) return WAIT_FAILED;
  Wait::Objects waited(objects.data(), count);
  // An automatic event named twice could never be taken twice.
  if (all && std::set(waited.begin(), waited.end()).size() < count)
    return fail(ERROR_INVALID_PARAMETER, WAIT_FAILED);
  return Wait(waited, all).run(deadline);
}

void WINAPI Sleep(DWORD milliseconds) {
  if (milliseconds == 0) sched_yield();
  std::atomic<uint32_t> nothing = 0;
  sleepWhile(nothing, 0, Deadline(milliseconds));
}
