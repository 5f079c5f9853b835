#pragma once
#include <winsock2.h>

#include <string>

namespace kiv {

/// An address and a port, as the system's record for them.
class SocketAddress {
public:
  SocketAddress() { record_.sin_family = AF_INET; }
  SocketAddress(DWORD address, WORD port);
  /// A dotted address, or one as a single number. Names are not looked up: they become 255.255.255.255.
  SocketAddress(const std::string& text, WORD port);

  DWORD getAddress() const;
  WORD getPort() const;
  bool operator==(const SocketAddress& other) const {
    return record_.sin_addr.s_addr == other.record_.sin_addr.s_addr &&
           record_.sin_port == other.record_.sin_port;
  }
  /// "127.0.0.1:9100"
  std::string toString() const;

  /// All zero, the family too: for a record that the system fills in.
  void clear() { record_ = {}; }
  static constexpr int size() { return sizeof(SOCKADDR_IN); }
  SOCKADDR* getRecord() { return reinterpret_cast<SOCKADDR*>(&record_); }
  const SOCKADDR* getRecord() const { return reinterpret_cast<const SOCKADDR*>(&record_); }

private:
  SOCKADDR_IN record_ = {};
};

}  // namespace kiv
