#include "platform/threads/Carrier.h"

#include <algorithm>
#include <mutex>
#include <system_error>
#include <thread>
#include <utility>

#include "platform/base/Immortal.h"
#include "platform/sync/Futex.h"

namespace platform {
namespace {

/// Long enough for one call after the other, on a busy machine too. It is not on the computer's clock.
constexpr std::chrono::milliseconds kRest(50);

struct Load {
  std::shared_ptr<Thread> thread;
  std::function<DWORD()> body;
};

/// A carrier that rests, on its own stack. Who takes it off the bench has to call it.
struct Resting {
  const Thread& last;
  Load next{};  // without a thread it ends
  std::atomic<uint32_t> isCalled = false;

  void call(Load load) {
    next = std::move(load);
    auto* word = &isCalled;
    isCalled = true;  // it may go on now, and with it goes this record
    futexWake(word, 1);
  }
};

class Bench {
public:
  void add(Resting& carrier) {
    std::scoped_lock lock(mutex_);
    resting_.push_back(&carrier);
  }
  /// False when somebody has taken it.
  bool leave(Resting& carrier) {
    std::scoped_lock lock(mutex_);
    return std::erase(resting_, &carrier) > 0;
  }
  /// The one that came last, so that those which are too many end. Null when none has a free id.
  Resting* takeOne() {
    std::scoped_lock lock(mutex_);
    auto found =
        std::find_if(resting_.rbegin(), resting_.rend(), [](auto* one) { return one->last.isClosed(); });
    if (found == resting_.rend()) return nullptr;
    Resting* carrier = *found;
    resting_.erase(std::next(found).base());
    return carrier;
  }
  std::vector<Resting*> takeAll() {
    std::scoped_lock lock(mutex_);
    return std::exchange(resting_, {});
  }

private:
  std::mutex mutex_;  // guards resting_
  std::vector<Resting*> resting_;
};

void work(Load load) {
  Bench& bench = immortal<Bench>();
  while (load.thread) {
    load.thread->setId(GetCurrentThreadId());
    DWORD code = load.body();
    // On the bench first: who waits for this end may start his next thread at once.
    Resting self{*load.thread};
    bench.add(self);
    load.thread->end(code);
    futexWait(&self.isCalled, false, kRest);
    if (!self.isCalled && bench.leave(self)) return;
    while (!self.isCalled) futexWait(&self.isCalled, false, std::chrono::nanoseconds::max());
    load = std::move(self.next);
  }
}

}  // namespace

bool carry(std::shared_ptr<Thread> thread, std::function<DWORD()> body) try {
  Load load{std::move(thread), std::move(body)};
  if (Resting* carrier = immortal<Bench>().takeOne()) {
    load.thread->setId(carrier->last.id());
    carrier->call(std::move(load));
  } else {
    std::thread(work, std::move(load)).detach();
  }
  return true;
} catch (const std::system_error&) {
  return false;
}

std::vector<DWORD> dismissCarriers() {
  std::vector<DWORD> ids;
  for (Resting* carrier : immortal<Bench>().takeAll()) {
    ids.push_back(carrier->last.id());
    carrier->call({});
  }
  return ids;
}

}  // namespace platform
