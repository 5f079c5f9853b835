#pragma once
// What all programs on the network share: sockets, this computer's addresses, and what the network transports
// keep about their devices. Addresses and ports are numbers in this computer's order, IPv4 only: 192.168.1.10
// is 0xC0A8010A. Only SocketAddress knows the network's order.

#include <winsock2.h>

#include "framework/base/SingleInstance.h"
#include "framework/libraries/BasicDll.h"

namespace kiv {

/// The functions of "ws2_32.dll", bound by name, for the sockets of this room.
class IpLibrary : public SingleInstance<IpLibrary> {
public:
  /// Binds and starts the library when it is first asked for, by any thread. Raises a Win32Exception when it,
  /// or one of its functions, is missing, and a WinSockException when it does not start; the next call tries
  /// again.
  using SingleInstance::getInstance;
  /// No socket is open any more.
  using SingleInstance::destroyInstance;

  ~IpLibrary();

private:
  friend SingleInstance;

  template <class Function>
  Function find(const char* name) const {
    return library_.getFunction<std::remove_pointer_t<Function>>(name);
  }
  IpLibrary();

  const BasicDll<> library_{"ws2_32.dll"};

public:
#define KIV_BOUND(name, type) const type name = find<type>(#name)
  KIV_BOUND(WSAStartup, LPFN_WSASTARTUP);
  KIV_BOUND(WSACleanup, LPFN_WSACLEANUP);
  KIV_BOUND(WSAGetLastError, LPFN_WSAGETLASTERROR);
  KIV_BOUND(WSAIoctl, LPFN_WSAIOCTL);
  KIV_BOUND(socket, LPFN_SOCKET);
  KIV_BOUND(closesocket, LPFN_CLOSESOCKET);
  KIV_BOUND(bind, LPFN_BIND);
  KIV_BOUND(connect, LPFN_CONNECT);
  KIV_BOUND(send, LPFN_SEND);
  KIV_BOUND(sendto, LPFN_SENDTO);
  KIV_BOUND(recv, LPFN_RECV);
  KIV_BOUND(recvfrom, LPFN_RECVFROM);
  KIV_BOUND(select, LPFN_SELECT);
  KIV_BOUND(ioctlsocket, LPFN_IOCTLSOCKET);
  KIV_BOUND(inet_addr, LPFN_INET_ADDR);
  KIV_BOUND(inet_ntoa, LPFN_INET_NTOA);
  KIV_BOUND(ntohl, LPFN_NTOHL);
  KIV_BOUND(ntohs, LPFN_NTOHS);
  KIV_BOUND(htons, LPFN_HTONS);
  KIV_BOUND(htonl, LPFN_HTONL);
  KIV_BOUND(getsockname, LPFN_GETSOCKNAME);
  KIV_BOUND(gethostname, LPFN_GETHOSTNAME);
  KIV_BOUND(gethostbyname, LPFN_GETHOSTBYNAME);
  KIV_BOUND(gethostbyaddr, LPFN_GETHOSTBYADDR);
  KIV_BOUND(setsockopt, LPFN_SETSOCKOPT);
  KIV_BOUND(shutdown, LPFN_SHUTDOWN);
#undef KIV_BOUND
};

}  // namespace kiv
