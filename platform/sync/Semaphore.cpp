/*
 * Counts free places in two ways. An unnamed semaphore keeps its count in memory under the wait
 * lock, and a release hands places directly to the waiting records. A named one keeps it in its
 * file's page, where a release only wakes sleepers and each tries again under the lock.
 */
#include "platform/sync/Semaphore.h"

#include <utility>

#include "platform/sync/Named.h"
#include "platform/sync/Wait.h"

namespace platform {

bool Semaphore::release(uint32_t count, uint32_t& before) {
  auto lock = lockWaits();
  before = count_;
  // Subtracts instead of adding, so nothing can overflow: with 1 of 3 in use as count, releasing 3
  // fails because 3 > 2.
  if (count > maximum_ - count_) return false;
  count_ += count;
  serveWaiters();
  return true;
}

DWORD Semaphore::take(DWORD) {
  --count_;
  return WAIT_OBJECT_0;
}

NamedSemaphore::NamedSemaphore(std::unique_ptr<NamedFile> file, uint32_t count, uint32_t maximum)
    : NamedObject(std::move(file), count, maximum) {
  // Whoever opens an existing one keeps the count and maximum found there.
  if (!file_->isNew()) return;
  file_->page().state = count;
  file_->page().setting = maximum;
}

bool NamedSemaphore::release(uint32_t count, uint32_t& before) {
  Change change(*this);
  NamedPage& page = file_->page();
  before = page.state;
  uint32_t maximum = page.setting;
  // The first test keeps maximum - before from wrapping around when the page holds a count above
  // its maximum.
  if (before > maximum || count > maximum - before) return false;
  page.state = before + count;
  ++page.futex;
  futexWake(&page.futex, static_cast<int>(count), Reach::kComputer);
  return true;
}

DWORD NamedSemaphore::wait(const Deadline& deadline) {
  NamedPage& page = file_->page();
  for (;;) {
    uint32_t releases;
    {
      Change change(*this);
      // Read under the lock together with the count: a release after this changes the word, so the
      // sleep below ends at once instead of missing it.
      releases = page.futex;
      if (uint32_t count = page.state) {
        page.state = count - 1;
        return WAIT_OBJECT_0;
      }
    }
    if (deadline.passed()) return WAIT_TIMEOUT;
    rest(&page.futex, releases, deadline, Reach::kComputer);
  }
}

}  // namespace platform

using namespace platform;

HANDLE WINAPI CreateSemaphoreA(LPSECURITY_ATTRIBUTES security, LONG count, LONG maximum, LPCSTR name) {
  if (count < 0 || maximum <= 0 || count > maximum) return fail<HANDLE>(ERROR_INVALID_PARAMETER);
  auto first = static_cast<uint32_t>(count), highest = static_cast<uint32_t>(maximum);
  if (!name || !*name) return publish(std::make_shared<Semaphore>(first, highest));
  return createNamed(name, Kind::kSemaphore, security, [&](std::unique_ptr<NamedFile> file) {
    return std::make_shared<NamedSemaphore>(std::move(file), first, highest);
  });
}

BOOL WINAPI ReleaseSemaphore(HANDLE handle, LONG count, PLONG previousCount) {
  auto semaphore = find<Semaphore>(handle);
  if (!semaphore) return FALSE;
  uint32_t before;
  if (count <= 0 || !semaphore->release(static_cast<uint32_t>(count), before))
    return fail(ERROR_TOO_MANY_POSTS);
  if (previousCount) *previousCount = static_cast<LONG>(before);
  return TRUE;
}
