#pragma once
// The network as programs that play a device see it: plain sockets of the machine, on any address of the loopback
// network or one that the machine has.

#include <optional>
#include <string>

#include "platform/base/Descriptor.h"
#include "platform/winsock/InternetPlace.h"

namespace platform {

/// No call waits, unless it says so. Whoever wants to, waits for file() to have input.
class DeviceSocket {
public:
  DeviceSocket() = default;
  /// Throw std::system_error when the place is taken. Port 0 is any free one.
  static DeviceSocket datagrams(InternetPlace place);
  /// Takes connections, whose receive buffers are small when told so: then a host notices soon that nobody reads.
  static DeviceSocket listener(InternetPlace place, bool hasSmallBuffer = false);

  explicit operator bool() const { return static_cast<bool>(file_); }
  int file() const { return file_; }
  InternetPlace place() const;

  /// The next connection; none when there is none.
  DeviceSocket accept(InternetPlace* from = nullptr);

  /// The next datagram, or what has come over a connection, at most so many bytes. Nothing when there is none; an
  /// empty text also at the end of a connection.
  std::optional<std::string> receive(InternetPlace* from = nullptr, size_t most = 65536);

  void sendTo(InternetPlace place, const std::string& bytes);
  /// Sends what fits and answers how much that was; -1 when the connection has ended.
  ssize_t send(const std::string& bytes);
  /// Sends all, and waits for it. False when the connection has ended.
  bool sendAll(std::string bytes);

  /// What comes from now on is acknowledged up to 40 ms late, as many a device does it.
  void acknowledgeLate() { isLate_ = true; }
  /// The other side has acknowledged all that was sent.
  bool isAllTaken() const;

  /// Ends a connection so that its other side gets an error. From now on a listener takes none.
  void reset();

private:
  explicit DeviceSocket(int file) : file_(file) {}
  static DeviceSocket open(int type, InternetPlace place);

  Descriptor file_;
  bool isLate_ = false;
};

}  // namespace platform
