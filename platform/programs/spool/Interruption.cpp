#include "platform/programs/spool/Interruption.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

namespace platform {

void Interruption::expect() {
  struct sigaction now, next{};
  if (sigaction(SIGINT, nullptr, &now) != 0 || now.sa_handler == SIG_IGN || pipe2(ends_, O_CLOEXEC) != 0)
    return;
  next.sa_handler = [](int) {
    std::signal(SIGPIPE, SIG_IGN);  // it has also ended who reads what is said from here on
    [[maybe_unused]] const ssize_t written = write(ends_[1], "", 1);
  };
  next.sa_flags = SA_RESETHAND | SA_RESTART;
  sigaction(SIGINT, &next, nullptr);
}

void Interruption::obey() {
  if (file() < 0) return;
  std::signal(SIGINT, SIG_DFL);
  pollfd first{file(), POLLIN, 0};
  if (poll(&first, 1, 0) <= 0) return;
  fflush(stdout);
  std::raise(SIGINT);
}

}  // namespace platform
