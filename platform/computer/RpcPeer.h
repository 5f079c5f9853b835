#pragma once
// For tests: a caller that writes the packets of remote procedure calls by hand, as platform/computer/Bytes.h
// has them ("05 00 00*20"), and reads them as text ("05 00 0C 03").

#include <rpc.h>

#include <chrono>
#include <memory>
#include <string>

#include "platform/computer/Computer.h"

namespace platform {

class RpcPeer {
public:
  /// Waits until somebody offers the interface on that computer; throws when nobody does. Answers the port.
  static uint16_t waitForServer(const Computer& computer, const RPC_SYNTAX_IDENTIFIER& interface);

  /// Connects to it from that address. Throws when it cannot.
  RpcPeer(const Computer& computer, const RPC_SYNTAX_IDENTIFIER& interface, const std::string& from);
  ~RpcPeer();
  RpcPeer(RpcPeer&&) noexcept;

  /// False when the server takes no more.
  bool send(const std::string& packets);
  bool sendBytes(std::string_view bytes);
  /// The next packet; "end" when the server has hung up, "silence" when the time is over.
  std::string receive(std::chrono::milliseconds limit = std::chrono::seconds(60));
  std::string ask(const std::string& packet) { return send(packet) ? receive() : "end"; }

  /// Sends so many packets, each with a few bytes changed at random or nothing but random bytes, on a connection of
  /// its own after the bind. Waits each time until the server has hung up.
  static void talkNonsense(const Computer& computer, const RPC_SYNTAX_IDENTIFIER& interface,
                           const std::string& bind, const std::string& request, int count);

private:
  struct Socket;
  std::unique_ptr<Socket> socket_;
};

}  // namespace platform
