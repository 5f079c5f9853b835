#include "platform/computer/RpcPeer.h"

#include <poll.h>
#include <sys/socket.h>

#include <random>
#include <system_error>
#include <thread>

#include "platform/computer/Bytes.h"
#include "platform/rpc/Endpoints.h"
#include "platform/winsock/MachinesPlace.h"
#include "platform/winsock/Network.h"

namespace platform {
namespace {

InternetPlace waitForPlace(const Computer& computer, const RPC_SYNTAX_IDENTIFIER& interface) {
  for (int look = 0; look < 12000; ++look) {
    if (auto places = rpc::findEndpoints(computer.root(), interface); !places.empty()) return places[0];
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  throw std::runtime_error("nobody offers the interface");
}

}  // namespace

struct RpcPeer::Socket : Descriptor {
  Socket() : Descriptor(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {}
};

uint16_t RpcPeer::waitForServer(const Computer& computer, const RPC_SYNTAX_IDENTIFIER& interface) {
  return waitForPlace(computer, interface).port;
}

RpcPeer::RpcPeer(const Computer& computer, const RPC_SYNTAX_IDENTIFIER& interface, const std::string& from)
    : socket_(std::make_unique<Socket>()) {
  MachinesPlace own({addressIn(from).value(), 0}), server(waitForPlace(computer, interface));
  // The port is chosen with the server's, so thousands of connections in a row do not use them up.
  int yes = 1;
  setsockopt(*socket_, IPPROTO_IP, IP_BIND_ADDRESS_NO_PORT, &yes, sizeof yes);
  if (bind(*socket_, own.generic(), sizeof own) != 0 ||
      connect(*socket_, server.generic(), sizeof server) != 0)
    throw std::system_error(errno, std::generic_category(), "connecting from " + from);
}

RpcPeer::~RpcPeer() = default;
RpcPeer::RpcPeer(RpcPeer&&) noexcept = default;

bool RpcPeer::send(const std::string& packets) {
  return sendBytes(bytesOf(packets));
}

bool RpcPeer::sendBytes(std::string_view bytes) {
  return ::send(*socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL) == std::ssize(bytes);
}

std::string RpcPeer::receive(std::chrono::milliseconds limit) {
  pollfd input{*socket_, POLLIN, 0};
  if (poll(&input, 1, static_cast<int>(limit.count())) == 0) return "silence";
  unsigned char header[16];
  if (recv(*socket_, header, sizeof header, MSG_PEEK | MSG_WAITALL) != sizeof header) return "end";
  std::string packet(static_cast<size_t>(header[8] | header[9] << 8), '\0');
  return recv(*socket_, packet.data(), packet.size(), MSG_WAITALL) == std::ssize(packet) ? hex(packet)
                                                                                         : "end";
}

void RpcPeer::talkNonsense(const Computer& computer, const RPC_SYNTAX_IDENTIFIER& interface,
                           const std::string& bind, const std::string& request, int count) {
  const std::string sound[] = {bytesOf(bind), bytesOf(request)};
  std::minstd_rand random;
  for (int round = 0; round < count; ++round) {
    std::string packet = sound[random() % 2];
    if (random() % 4 == 0) packet.resize(1 + random() % 200);
    for (size_t changes = random() % 4 ? 1 + random() % 4 : packet.size(); changes > 0; --changes)
      packet[random() % packet.size()] = static_cast<char>(random());
    RpcPeer peer(computer, interface, computer.address(99));
    peer.sendBytes(random() % 4 ? sound[0] + packet : packet);
    shutdown(*peer.socket_, SHUT_WR);
    for (std::string answer; (answer = peer.receive()) != "end";)
      if (answer == "silence") throw std::runtime_error("the server hangs after " + hex(packet));
  }
}

}  // namespace platform
