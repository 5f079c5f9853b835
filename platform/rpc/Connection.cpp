/*
 * Moves packets over nonblocking TCP sockets. Sending and receiving try the system call first and
 * wait only when it reports that nothing can be done yet, with one deadline for the whole
 * transfer. A packet is read in two steps, as its header tells how long it is. Which local address
 * a socket uses depends on whether the computer has a network of its own.
 */
#include "platform/rpc/Connection.h"

#include <netinet/tcp.h>
#include <sys/socket.h>

#include <cerrno>

#include "platform/sockets/Conversation.h"
#include "platform/winsock/MachinesPlace.h"
#include "platform/winsock/Network.h"

namespace platform::rpc {
namespace {

// Must be asked right after the failed call, before anything else changes errno.
bool isWorthWaiting() {
  return errno == EAGAIN || errno == EINTR;
}

}  // namespace

std::vector<uint32_t> ownAddresses() {
  if (!isOwnNetwork()) return {INADDR_LOOPBACK};
  std::vector<uint32_t> addresses;
  // An interface without an address is left out: listening on INADDR_ANY would mean listening on
  // every address.
  for (const NetworkInterface& interface : networkInterfaces())
    if (interface.address != INADDR_ANY) addresses.push_back(interface.address);
  return addresses;
}

std::optional<uint32_t> addressTowards(uint32_t address) {
  return isOwnNetwork() ? ownAddressTowards(address) : INADDR_LOOPBACK;
}

Descriptor socketOn(uint32_t address) {
  Descriptor socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
  // Port 0 lets the system pick a free one.
  MachinesPlace place({address, 0});
  return bind(socket, place.generic(), sizeof place) == 0 ? std::move(socket) : Descriptor();
}

Connection::Connection(Descriptor socket) : socket_(std::move(socket)) {
  int yes = 1;
  // Otherwise a short packet could be held back until earlier ones are acknowledged.
  setsockopt(socket_, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
}

std::optional<Connection> Connection::with(InternetPlace server) {
  auto own = addressTowards(server.address);
  Descriptor socket = own ? socketOn(*own) : Descriptor();
  MachinesPlace place(server);
  // A nonblocking connect normally reports EINPROGRESS. The socket becomes writable when the
  // attempt ends, well or badly, and only getpeername tells which: it fails on a socket that is
  // not connected.
  if (connect(socket, place.generic(), sizeof place) != 0 && errno != EINPROGRESS) return std::nullopt;
  socklen_t size = sizeof place;
  if (!waitForRoom(socket, Deadline(kPatience)) || getpeername(socket, place.generic(), &size) != 0)
    return std::nullopt;
  return Connection(std::move(socket));
}

bool Connection::send(std::string_view packets) {
  for (Deadline deadline(kPatience); !packets.empty();) {
    // The system may take only a part, say 3000 of 5000 bytes; the loop goes on with the other
    // 2000. MSG_NOSIGNAL makes a broken connection an error instead of a signal that ends the
    // process.
    ssize_t count = ::send(socket_, packets.data(), packets.size(), MSG_NOSIGNAL);
    if (count >= 0) {
      packets.remove_prefix(static_cast<size_t>(count));
    } else if (!isWorthWaiting() || !waitForRoom(socket_, deadline)) {
      return false;
    }
  }
  return true;
}

// Extends bytes to size in total, keeping what is there: with 16 bytes present and a size of 40 it
// reads 24 more.
bool Connection::fill(std::string& bytes, size_t size, const Deadline& deadline, int stop) {
  size_t filled = bytes.size();
  for (bytes.resize(size); filled < size;) {
    ssize_t count = recv(socket_, bytes.data() + filled, size - filled, 0);
    if (count > 0) {
      // A count of 0 means the other side has closed. Any result of the wait but 0, the index of
      // the socket, ends the reading, so `stop` does too.
      filled += static_cast<size_t>(count);
    } else if (count == 0 || !isWorthWaiting() || waitForInput({socket_, stop}, deadline) != 0) {
      return false;
    }
  }
  return true;
}

std::optional<Packet> Connection::receive(const Deadline& deadline, int stop) {
  std::string bytes;
  auto header = fill(bytes, kHeaderSize, deadline, stop) ? readHeader(bytes) : std::nullopt;
  return header && fill(bytes, header->size, deadline, stop) ? readPacket(std::move(bytes)) : std::nullopt;
}

}  // namespace platform::rpc
