/*
 * Puts threads to sleep on a 32-bit word and wakes them by the bare futex system call.
 */
#include "platform/sync/Futex.h"

#include <linux/futex.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <ctime>

namespace platform {

static int operation(int code, Reach reach) {
  // The private flag confines the word to this process; with it, sleepers in other processes would
  // not be found.
  return reach == Reach::kProcess ? code | FUTEX_PRIVATE_FLAG : code;
}

bool futexWait(const void* word, uint32_t value, std::chrono::nanoseconds limit, Reach reach) {
  // 1,500,000,000 ns become 1 s and 500,000,000 ns.
  timespec time{limit.count() / 1000000000, limit.count() % 1000000000};
  bool endless = limit == std::chrono::nanoseconds::max();
  return syscall(SYS_futex, word, operation(FUTEX_WAIT, reach), value, endless ? nullptr : &time, nullptr,
                 0) == 0;
}

int futexWake(const void* word, int count, Reach reach) {
  return static_cast<int>(syscall(SYS_futex, word, operation(FUTEX_WAKE, reach), count, nullptr, nullptr, 0));
}

}  // namespace platform
