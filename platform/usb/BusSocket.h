#pragma once
#include <memory>

#include "platform/base/Descriptor.h"
#include "platform/base/Inner.h"

namespace platform {

/// A socket that the bus thread looks after: one thread for all of a process, which completes the calls of
/// its programs and, in a device program, takes their requests.
class PLATFORM_INNER BusSocket {
public:
  explicit BusSocket(Descriptor socket) : socket_(std::move(socket)) {}
  BusSocket(const BusSocket&) = delete;
  virtual ~BusSocket();

  /// The thread calls `ready` from now on. Throws std::system_error when the system has no room for that.
  static void watch(const std::shared_ptr<BusSocket>& socket);

protected:
  /// Something has come, there is room to send again, or the other side has gone. It is told once: whoever is
  /// called reads and sends all there is, and waits for nothing.
  virtual void ready() = 0;

  const Descriptor socket_;

private:
  friend class BusThread;
  bool isWatched_ = false;
};

}  // namespace platform
