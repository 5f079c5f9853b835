/*
 * Polls the files of all entries together, again and again, until one of them has what it was
 * added for or the deadline has passed.
 */
#include "platform/winsock/SocketWatch.h"

#include <poll.h>

namespace platform {
namespace {

constexpr struct {
  short wanted, found;
} kEvents[] = {{POLLIN, POLLIN | POLLHUP | POLLERR}, {POLLOUT, POLLOUT}, {POLLPRI, POLLPRI | POLLERR}};

}  // namespace

std::vector<bool> SocketWatch::wait(const Deadline& deadline) {
  std::vector<pollfd> files;
  for (const auto& [socket, what] : entries_) files.push_back({socket->file(), kEvents[what].wanted, 0});
  std::vector<bool> ready(entries_.size());
  for (bool isAny = false; !isAny;) {
    // Asked before the poll, so that a deadline that has already passed still gets one look at the
    // files.
    bool isLast = deadline.passed();
    auto look = deadline.nextLook();
    timespec limit{look.count() / 1'000'000'000, look.count() % 1'000'000'000};
    ppoll(files.data(), files.size(), look == look.max() ? nullptr : &limit, nullptr);
    for (size_t i = 0; i < files.size(); ++i) {
      ready[i] = files[i].revents & kEvents[entries_[i].what].found;
      isAny = isAny || ready[i];
    }
    if (isLast) break;
  }
  return ready;
}

}  // namespace platform
