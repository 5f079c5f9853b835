#pragma once
#include <atomic>

#include "framework/base/Data.h"
#include "transports/ip/SocketAddress.h"

namespace kiv {

/// One socket of the system, open as long as the object lives or until it is closed. What fails raises a
/// WinSockException.
///
/// One thread may receive while others send. Whoever closes the socket ends all that they are waiting for: a
/// receive then answers false, and nothing fails any more.
class Socket {
public:
  virtual ~Socket() { close(); }
  Socket(const Socket&) = delete;
  Socket& operator=(const Socket&) = delete;

  void connect(const SocketAddress& address);
  void bind(const SocketAddress& address);
  /// What goes wrong in a write becomes the data's status, 10057 when the socket is closed; the attribute is
  /// the number of bytes that were taken. The data itself stays as it is.
  void send(Data& data);
  void sendTo(Data& data, const SocketAddress& address);
  /// Waits for data, at most 4096 bytes of it. False when the socket is closed.
  virtual bool receive(Data& data) = 0;

  void setNonBlocking(bool enabled);
  void setBroadcast(bool enabled);
  /// How many bytes may wait for a receive. What arrives besides is lost.
  void setRoom(int bytes);
  void shutdown(int direction);
  /// Any thread may call this, and twice.
  void close();

  SOCKET getHandle() const { return handle_; }
  WORD getLocalPort() const { return getLocal().getPort(); }
  DWORD getLocalAddress() const { return getLocal().getAddress(); }

protected:
  Socket(int type, int protocol);

  /// Raises the last error for an answer of SOCKET_ERROR, unless the socket was closed.
  void check(int answer) const;
  void setOption(int option, int value);
  bool isClosed() const { return closed_; }
  /// Receives with the call, which answers a length or SOCKET_ERROR. False when the socket is closed.
  template <class Call>
  bool receiveWith(Data& data, Call call) {
    char buffer[4096];
    int count = call(buffer, int{sizeof buffer});
    check(count);
    if (count == SOCKET_ERROR) return false;
    data = Data(buffer, count);
    return true;
  }

private:
  SocketAddress getLocal() const;
  void write(Data& data, const SocketAddress* address);

  std::atomic<bool> closed_ = false;  // set before the handle goes, for those who are waiting on it
  std::atomic<SOCKET> handle_;
};

}  // namespace kiv
