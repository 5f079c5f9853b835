#include "transports/ip/Socket.h"

#include "transports/ip/IpLibrary.h"
#include "transports/ip/WinSockException.h"

namespace kiv {

Socket::Socket(int type, int protocol) : handle_(IpLibrary::getInstance().socket(AF_INET, type, protocol)) {
  if (handle_ == INVALID_SOCKET) check(SOCKET_ERROR);
}

void Socket::check(int answer) const {
  if (answer != SOCKET_ERROR) return;
  int code = IpLibrary::getInstance().WSAGetLastError();
  if (!closed_) throw WinSockException("Socket", code);
}

void Socket::connect(const SocketAddress& address) {
  check(IpLibrary::getInstance().connect(handle_, address.getRecord(), address.size()));
}

void Socket::bind(const SocketAddress& address) {
  check(IpLibrary::getInstance().bind(handle_, address.getRecord(), address.size()));
}

void Socket::send(Data& data) {
  write(data, nullptr);
}

void Socket::sendTo(Data& data, const SocketAddress& address) {
  write(data, &address);
}

void Socket::write(Data& data, const SocketAddress* address) {
  IpLibrary& library = IpLibrary::getInstance();
  const char* bytes = reinterpret_cast<const char*>(data.data());
  const int size = static_cast<int>(data.size());
  int taken = address ? library.sendto(handle_, bytes, size, 0, address->getRecord(), address->size())
                      : library.send(handle_, bytes, size, 0);
  int code = taken != SOCKET_ERROR ? ERROR_SUCCESS : closed_ ? WSAENOTCONN : library.WSAGetLastError();
  data.setStatus(code);
  data.setAttribute(code == ERROR_SUCCESS ? taken : 0);
}

void Socket::setNonBlocking(bool enabled) {
  ULONG value = enabled;
  check(IpLibrary::getInstance().ioctlsocket(handle_, FIONBIO, &value));
}

void Socket::setBroadcast(bool enabled) {
  setOption(SO_BROADCAST, enabled);
}

void Socket::setRoom(int bytes) {
  setOption(SO_RCVBUF, bytes);
}

void Socket::setOption(int option, int value) {
  const char* bytes = reinterpret_cast<const char*>(&value);
  check(IpLibrary::getInstance().setsockopt(handle_, SOL_SOCKET, option, bytes, sizeof value));
}

void Socket::shutdown(int direction) {
  check(IpLibrary::getInstance().shutdown(handle_, direction));
}

void Socket::close() {
  closed_ = true;
  SOCKET handle = handle_.exchange(INVALID_SOCKET);
  if (handle != INVALID_SOCKET) IpLibrary::getInstance().closesocket(handle);
}

SocketAddress Socket::getLocal() const {
  SocketAddress address;
  address.clear();
  int size = address.size();
  check(IpLibrary::getInstance().getsockname(handle_, address.getRecord(), &size));
  return address;
}

}  // namespace kiv
