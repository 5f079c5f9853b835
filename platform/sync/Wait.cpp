/*
 * Puts threads to sleep until objects are signalled. A wait first tries to take its objects;
 * failing that, it enters its record in each object's list and sleeps on its own result word.
 * Whoever signals changes the object under the wait lock and calls serveWaiters, which takes the
 * objects in the waiter's name, strikes the record from the lists and stores the result.
 */
#include "platform/sync/Wait.h"

#include <sched.h>

#include <algorithm>
#include <array>
#include <set>
#include <utility>

#include "platform/base/Immortal.h"

namespace platform {

void WaitLock::unlock() {
  const auto words = words_;
  // The list is copied and emptied before the mutex is given back, since the next owner may fill
  // it at once. Waking comes after that, so the woken threads do not run into a lock that is still
  // held.
  const size_t count = std::exchange(count_, 0);
  mutex_.unlock();
  for (size_t i = 0; i < count; ++i) futexWake(words[i], 1);
}

void WaitLock::wake(const void* word) {
  // When the list is full the thread is woken at once, under the lock: slower, but no wake-up is
  // lost.
  if (count_ < words_.size())
    words_[count_++] = word;
  else
    futexWake(word, 1);
}

std::unique_lock<WaitLock> lockWaits() {
  return std::unique_lock(immortal<WaitLock>());
}

DWORD Waitable::wait(const Deadline& deadline) {
  Waitable* self = this;
  return Wait({&self, 1}, false).run(deadline);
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

DWORD Wait::run(const Deadline& deadline) noexcept {
  {
    auto lock = lockWaits();
    // Tried before the deadline is looked at, so a wait of 0 ms can still take what is ready.
    if (DWORD result = take(); result != kWaiting) return result;
    if (deadline.passed()) return WAIT_TIMEOUT;
    for (auto& object : objects_) object->waits_.push_back(this);
  }
  while (result_ == kWaiting && !deadline.passed()) rest(&result_, kWaiting, deadline);
  if (result_ != kWaiting) return result_;
  auto lock = lockWaits();
  // A signaller may have ended this wait just after the deadline. It has then already taken the
  // objects for this thread, and answering with a timeout would lose them.
  if (result_ != kWaiting) return result_;
  leaveObjects();
  return WAIT_TIMEOUT;
}

DWORD Wait::take() {
  auto isReady = [&](auto& object) { return object->isSignalled(threadId_); };
  if (!all_) {
    auto first = std::ranges::find_if(objects_, isReady);
    if (first == objects_.end()) return kWaiting;
    // If the object at index 1 is the first one ready, the answer is WAIT_OBJECT_0 + 1, or
    // WAIT_ABANDONED_0 + 1 for an abandoned mutex.
    return (*first)->take(threadId_) + static_cast<DWORD>(first - objects_.begin());
  }
  // Nothing is taken unless all are ready, and the wait lock keeps them so until the last is
  // taken.
  if (!std::ranges::all_of(objects_, isReady)) return kWaiting;
  DWORD result = WAIT_OBJECT_0;
  // Goes backwards so that the lowest abandoned index is written last: with 1 and 3 abandoned, the
  // answer names 1.
  for (size_t i = objects_.size(); i-- > 0;)
    if (objects_[i]->take(threadId_) == WAIT_ABANDONED) result = WAIT_ABANDONED_0 + static_cast<DWORD>(i);
  return result;
}

bool Wait::end() {
  DWORD result = take();
  if (result == kWaiting) return false;
  leaveObjects();
  // The address is fetched first, because after the next line this record may no longer exist.
  auto* word = &result_;
  result_ = result;  // the waiter may return now, and with it goes this record
  immortal<WaitLock>().wake(word);
  return true;
}

void Wait::leaveObjects() {
  for (auto& object : objects_) std::erase(object->waits_, this);
}

std::shared_ptr<Waitable> findOneOfSeveral(HANDLE handle) {
  auto object = find<Waitable>(handle);
  return object && object->isNamed() ? fail<std::shared_ptr<Waitable>>(ERROR_NOT_SUPPORTED) : object;
}

size_t waitersOf(HANDLE handle) {
  auto object = find<Waitable>(handle);
  auto lock = lockWaits();
  return object->waits_.size();
}

static std::atomic<void (*)()> stepBeforeRest = nullptr;

void beforeRest(void (*step)()) {
  stepBeforeRest = step;
}

bool rest(const void* word, uint32_t value, const Deadline& deadline, Reach reach,
          std::chrono::nanoseconds longest) {
  if (auto step = stepBeforeRest.load()) step();
  return futexWait(word, value, std::min(deadline.nextLook(), longest), reach);
}

}  // namespace platform

using namespace platform;

DWORD WINAPI WaitForSingleObject(HANDLE handle, DWORD milliseconds) {
  Deadline deadline(milliseconds);
  auto object = find<Waitable>(handle);
  return object ? object->wait(deadline) : WAIT_FAILED;
}

DWORD WINAPI WaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL all, DWORD milliseconds) {
  // A single object goes through its own wait(), so a named one is accepted here though it is
  // refused among several.
  if (count == 1) return WaitForSingleObject(*handles, milliseconds);
  Deadline deadline(milliseconds);
  if (count == 0 || count > MAXIMUM_WAIT_OBJECTS) return fail(ERROR_INVALID_PARAMETER, WAIT_FAILED);
  // Keeps the objects alive while the wait runs, even if another thread closes their handles.
  std::array<std::shared_ptr<Waitable>, MAXIMUM_WAIT_OBJECTS> held;
  std::array<Waitable*, MAXIMUM_WAIT_OBJECTS> objects;
  for (DWORD i = 0; i < count; ++i) {
    held[i] = findOneOfSeveral(handles[i]);
    if (!held[i]) return WAIT_FAILED;
    objects[i] = held[i].get();
  }
  // An object named twice could not be taken twice.
  if (all && std::set(objects.begin(), objects.begin() + count).size() < count)
    return fail(ERROR_INVALID_PARAMETER, WAIT_FAILED);
  return Wait({objects.data(), count}, all).run(deadline);
}

void WINAPI Sleep(DWORD milliseconds) {
  if (milliseconds == 0) sched_yield();
  // No other thread knows this word, so only the deadline ends the sleep.
  uint32_t nobodyChanges = 0;
  for (Deadline deadline(milliseconds); !deadline.passed();) rest(&nobodyChanges, 0, deadline);
}
