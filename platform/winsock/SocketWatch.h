#pragma once
#include <memory>
#include <vector>

#include "platform/winsock/InternetSocket.h"

namespace platform {

/// Waits for several sockets at once.
class SocketWatch {
public:
  enum For { kReading, kWriting, kFailure };

  void add(std::shared_ptr<InternetSocket> socket, For what) {
    entries_.push_back({std::move(socket), what});
  }
  /// Which of them have it, in their order. All false when the deadline has passed.
  std::vector<bool> wait(const Deadline& deadline);

private:
  struct Entry {
    std::shared_ptr<InternetSocket> socket;
    For what;
  };
  std::vector<Entry> entries_;
};

}  // namespace platform
