#include "platform/devices/network/DeviceSocket.h"

#include <linux/sockios.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>

#include <system_error>

#include "platform/winsock/MachinesPlace.h"
#include "platform/winsock/Network.h"

namespace platform {
namespace {

constexpr int kSmallBuffer = 4096;  // the machine doubles it

void set(int file, int level, int option, int value) {
  setsockopt(file, level, option, &value, sizeof value);
}

}  // namespace

DeviceSocket DeviceSocket::open(int type, InternetPlace place) {
  DeviceSocket socket(::socket(AF_INET, type | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
  // A device that was switched off listens again at once, whatever the machine remembers of its connections.
  if (type == SOCK_STREAM) set(socket.file_, SOL_SOCKET, SO_REUSEADDR, 1);
  set(socket.file_, SOL_SOCKET, SO_BROADCAST, 1);
  MachinesPlace form(place);
  if (bind(socket.file_, form.generic(), sizeof form) != 0)
    throw std::system_error(errno, std::generic_category(),
                            textOfAddress(place.address) + " port " + std::to_string(place.port));
  return socket;
}

DeviceSocket DeviceSocket::datagrams(InternetPlace place) {
  return open(SOCK_DGRAM, place);
}

DeviceSocket DeviceSocket::listener(InternetPlace place, bool hasSmallBuffer) {
  DeviceSocket socket = open(SOCK_STREAM, place);
  if (hasSmallBuffer)
    set(socket.file_, SOL_SOCKET, SO_RCVBUF, kSmallBuffer);  // its connections have it from here
  if (listen(socket.file_, 16) != 0) throw std::system_error(errno, std::generic_category(), "listen");
  return socket;
}

InternetPlace DeviceSocket::place() const {
  MachinesPlace form;
  socklen_t size = sizeof form;
  getsockname(file_, form.generic(), &size);
  return form;
}

DeviceSocket DeviceSocket::accept(InternetPlace* from) {
  MachinesPlace form;
  socklen_t size = sizeof form;
  DeviceSocket socket(accept4(file_, form.generic(), &size, SOCK_CLOEXEC | SOCK_NONBLOCK));
  set(socket.file_, IPPROTO_TCP, TCP_NODELAY, 1);
  if (from) *from = form;
  return socket;
}

std::optional<std::string> DeviceSocket::receive(InternetPlace* from, size_t most) {
  std::string bytes(most, '\0');
  MachinesPlace form;
  socklen_t size = sizeof form;
  ssize_t count = recvfrom(file_, bytes.data(), bytes.size(), 0, form.generic(), &size);
  if (count < 0)
    return errno == EAGAIN || errno == ECONNREFUSED ? std::nullopt : std::optional<std::string>("");
  if (from) *from = form;
  // Devices acknowledge at once; the machine would wait a little for something to send with it.
  set(file_, IPPROTO_TCP, TCP_QUICKACK, !isLate_);
  bytes.resize(static_cast<size_t>(count));
  return bytes;
}

void DeviceSocket::sendTo(InternetPlace place, const std::string& bytes) {
  MachinesPlace form(place);
  sendto(file_, bytes.data(), bytes.size(), MSG_NOSIGNAL, form.generic(), sizeof form);
}

ssize_t DeviceSocket::send(const std::string& bytes) {
  ssize_t count = ::send(file_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
  return count < 0 && errno == EAGAIN ? 0 : count;
}

bool DeviceSocket::sendAll(std::string bytes) {
  while (!bytes.empty()) {
    ssize_t count = send(bytes);
    if (count < 0) return false;
    bytes.erase(0, static_cast<size_t>(count));
    pollfd room{file_, POLLOUT, 0};
    if (!bytes.empty()) poll(&room, 1, -1);
  }
  return true;
}

bool DeviceSocket::isAllTaken() const {
  int count = 0;
  return ioctl(file_, SIOCOUTQ, &count) == 0 && count == 0;
}

void DeviceSocket::reset() {
  const linger none{1, 0};
  setsockopt(file_, SOL_SOCKET, SO_LINGER, &none, sizeof none);
  shutdown(file_, SHUT_RD);  // a thread that still waits for its input would keep a listener open
  file_ = Descriptor();
}

}  // namespace platform
