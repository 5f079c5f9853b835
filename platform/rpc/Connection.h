#pragma once
#include "platform/base/Clock.h"
#include "platform/base/Descriptor.h"
#include "platform/rpc/Packet.h"
#include "platform/winsock/InternetPlace.h"

namespace platform::rpc {

/// How long the other side has for a packet, to send it or to take it.
constexpr DWORD kPatience = 30000;

/// The addresses on which the computer listens, and from which it calls: those of its own network, or else
/// 127.0.0.1. So a server is open to a real network only where computer.conf says so.
std::vector<uint32_t> ownAddresses();
/// The one of them that leads there.
std::optional<uint32_t> addressTowards(uint32_t address);

/// Packets over TCP, for one thread. After any failure there is no point in going on.
class Connection {
public:
  /// The socket does not block.
  explicit Connection(Descriptor socket);
  /// Nothing when nobody answers there.
  static std::optional<Connection> with(InternetPlace server);

  bool send(std::string_view packets);
  /// Nothing when the other side has gone, talks nonsense or takes too long, and when the file `stop` has something
  /// to read while this waits.
  std::optional<Packet> receive(const Deadline& deadline, int stop = -1);

private:
  bool fill(std::string& bytes, size_t size, const Deadline& deadline, int stop);

  Descriptor socket_;
};

/// A socket that does not block, on a free port of that address. None when the address is not the machine's.
Descriptor socketOn(uint32_t address);

}  // namespace platform::rpc
