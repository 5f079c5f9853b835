#pragma once
// For measurements: the least that a call to another thread costs when each is made on a thread of its own.

#include <sys/socket.h>

#include <thread>
#include <vector>

namespace platform {

/// A thread that answers requests of one size through a socket.
template <size_t request, size_t answer>
class Echo {
public:
  Echo() {
    socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends_);
    std::thread([socket = ends_[1]] {
      std::vector<char> bytes(request + answer);
      while (recv(socket, bytes.data(), request, MSG_WAITALL) == request)
        send(socket, bytes.data(), answer, 0);
    }).detach();
  }
  void ask() {
    std::vector<char> bytes(request + answer);
    send(ends_[0], bytes.data(), request, 0);
    recv(ends_[0], bytes.data(), answer, MSG_WAITALL);
  }

private:
  int ends_[2];
};

/// One request and its answer, on a thread that is started and joined for them.
template <size_t request, size_t answer>
void callBare() {
  static Echo<request, answer> echo;
  std::thread([] { echo.ask(); }).join();
}

/// Some threads at once, each doing the work a hundred times.
template <int threads>
void doAtOnce(void (*work)()) {
  std::vector<std::thread> all;
  for (int i = 0; i < threads; ++i)
    all.emplace_back([work] {
      for (int time = 0; time < 100; ++time) work();
    });
  for (auto& thread : all) thread.join();
}

}  // namespace platform
