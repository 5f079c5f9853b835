#include "platform/sync/Futex.h"

#include <linux/futex.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <ctime>

namespace platform {

static int operation(int code, Reach reach) {
  return reach == Reach::kProcess ? code | FUTEX_PRIVATE_FLAG : code;
}

void futexWait(const void* word, uint32_t value, std::chrono::nanoseconds limit, Reach reach) {
  int error = errno;
  timespec time{limit.count() / 1000000000, limit.count() % 1000000000};
  syscall(SYS_futex, word, operation(FUTEX_WAIT, reach), value,
          limit == std::chrono::nanoseconds::max() ? nullptr : &time, nullptr, 0);
  errno = error;
}

void futexWake(const void* word, int count, Reach reach) {
  int error = errno;
  syscall(SYS_futex, word, operation(FUTEX_WAKE, reach), count, nullptr, nullptr, 0);
  errno = error;
}

}  // namespace platform
