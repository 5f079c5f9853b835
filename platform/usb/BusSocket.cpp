#include "platform/usb/BusSocket.h"

#include <pthread.h>
#include <sys/epoll.h>

#include <cerrno>
#include <csignal>
#include <mutex>
#include <system_error>
#include <thread>
#include <unordered_map>

#include "platform/base/Immortal.h"

namespace platform {

static void check(bool worked) {
  if (!worked) throw std::system_error(errno, std::generic_category(), "the USB thread");
}

class BusThread {
public:
  BusThread() : events_(epoll_create1(EPOLL_CLOEXEC)) {
    check(events_);
    std::thread([this] { run(); }).detach();
  }

  void add(const std::shared_ptr<BusSocket>& socket) {
    std::scoped_lock lock(mutex_);
    sockets_[socket.get()] = socket;
    epoll_event event{EPOLLIN | EPOLLOUT | EPOLLRDHUP | EPOLLET, {.ptr = socket.get()}};
    check(epoll_ctl(events_, EPOLL_CTL_ADD, socket->socket_, &event) == 0);
  }

  void remove(BusSocket* socket) {
    std::scoped_lock lock(mutex_);
    sockets_.erase(socket);
  }

private:
  // An event may be older than the object that now has this address. That one is then told for nothing.
  std::shared_ptr<BusSocket> find(void* socket) {
    std::scoped_lock lock(mutex_);
    auto found = sockets_.find(socket);
    return found == sockets_.end() ? nullptr : found->second.lock();
  }

  void run() {
    // Signals are for the threads that the program knows, but for faults of this one: see SharedPage.h.
    sigset_t all;
    sigfillset(&all);
    sigdelset(&all, SIGBUS);
    pthread_sigmask(SIG_SETMASK, &all, nullptr);
    epoll_event ready[64];
    for (;;) {
      int count = epoll_wait(events_, ready, std::size(ready), -1);
      for (int i = 0; i < count; ++i)
        if (auto socket = find(ready[i].data.ptr)) socket->ready();
    }
  }

  const Descriptor events_;
  std::mutex mutex_;  // guards sockets_
  std::unordered_map<void*, std::weak_ptr<BusSocket>> sockets_;
};

BusSocket::~BusSocket() {
  if (isWatched_) immortal<BusThread>().remove(this);
}

void BusSocket::watch(const std::shared_ptr<BusSocket>& socket) {
  BusThread& thread = immortal<BusThread>();
  socket->isWatched_ = true;
  thread.add(socket);
}

}  // namespace platform
