#pragma once
// For tests: the network as programs see it, through the functions of ws2_32.dll.

#include <gtest/gtest.h>
#include <windows.h>
#include <winsock2.h>

#include <string>

#include "platform/computer/Computer.h"
#include "platform/winsock/InternetPlace.h"
#include "platform/winsock/Network.h"

namespace platform {

template <class Function>
Function bound(const char* name) {
  return reinterpret_cast<Function>(GetProcAddress(GetModuleHandleA("ws2_32"), name));
}

inline const struct Winsock {
  LPFN_WSASTARTUP startup = bound<LPFN_WSASTARTUP>("WSAStartup");
  LPFN_WSAGETLASTERROR lastError = bound<LPFN_WSAGETLASTERROR>("WSAGetLastError");
  LPFN_WSAIOCTL query = bound<LPFN_WSAIOCTL>("WSAIoctl");
  LPFN_SOCKET socket = bound<LPFN_SOCKET>("socket");
  LPFN_CLOSESOCKET close = bound<LPFN_CLOSESOCKET>("closesocket");
  LPFN_BIND bind = bound<LPFN_BIND>("bind");
  LPFN_CONNECT connect = bound<LPFN_CONNECT>("connect");
  LPFN_SEND send = bound<LPFN_SEND>("send");
  LPFN_SENDTO sendTo = bound<LPFN_SENDTO>("sendto");
  LPFN_RECV receive = bound<LPFN_RECV>("recv");
  LPFN_RECVFROM receiveFrom = bound<LPFN_RECVFROM>("recvfrom");
  LPFN_SELECT select = bound<LPFN_SELECT>("select");
  LPFN_IOCTLSOCKET control = bound<LPFN_IOCTLSOCKET>("ioctlsocket");
  LPFN_INET_ADDR address = bound<LPFN_INET_ADDR>("inet_addr");
  LPFN_INET_NTOA text = bound<LPFN_INET_NTOA>("inet_ntoa");
  LPFN_HTONL htonl = bound<LPFN_HTONL>("htonl");
  LPFN_HTONS htons = bound<LPFN_HTONS>("htons");
  LPFN_GETSOCKNAME name = bound<LPFN_GETSOCKNAME>("getsockname");
  LPFN_GETHOSTNAME hostName = bound<LPFN_GETHOSTNAME>("gethostname");
  LPFN_GETHOSTBYNAME hostByName = bound<LPFN_GETHOSTBYNAME>("gethostbyname");
  LPFN_GETHOSTBYADDR hostByAddress = bound<LPFN_GETHOSTBYADDR>("gethostbyaddr");
  LPFN_SETSOCKOPT setOption = bound<LPFN_SETSOCKOPT>("setsockopt");
  LPFN_SHUTDOWN shutdown = bound<LPFN_SHUTDOWN>("shutdown");

  Winsock() {
    WSADATA data;
    startup(2, &data);
  }
} winsock;

/// See Computer::address.
inline uint32_t ownNetwork(int last) {
  return *addressIn(Computer::own().address(last));
}

/// A socket of the program, with what the tests do to it.
struct Socket {
  const SOCKET handle;

  explicit Socket(int type) : handle(winsock.socket(AF_INET, type, 0)) { EXPECT_NE(handle, INVALID_SOCKET); }
  ~Socket() { winsock.close(handle); }
  Socket(const Socket&) = delete;

  static SOCKADDR_IN recordOf(InternetPlace place) {
    return {AF_INET, winsock.htons(place.port), {winsock.htonl(place.address)}, {}};
  }
  template <class Call, class... Arguments>
  int with(InternetPlace place, Call call, Arguments... arguments) {
    SOCKADDR_IN record = recordOf(place);
    return codeOf(call(handle, arguments..., reinterpret_cast<SOCKADDR*>(&record), int{sizeof record}));
  }
  /// What the call answers, or the code when it fails.
  static int codeOf(int answer) { return answer == SOCKET_ERROR ? winsock.lastError() : answer; }

  int bind(InternetPlace place = {}) { return with(place, winsock.bind); }
  int connect(InternetPlace place) { return with(place, winsock.connect); }
  int sendTo(InternetPlace place, std::string text) {
    return with(place, winsock.sendTo, text.data(), static_cast<int>(text.size()), 0);
  }
  int send(const std::string& text) {
    return codeOf(winsock.send(handle, text.data(), static_cast<int>(text.size()), 0));
  }
  std::string receive(size_t size = 4096) {
    std::string text(size, '?');
    int count = winsock.receive(handle, text.data(), static_cast<int>(size), 0);
    return count == SOCKET_ERROR ? "code " + std::to_string(winsock.lastError())
                                 : text.substr(0, static_cast<size_t>(count));
  }
  int set(int option, int value) {
    return codeOf(
        winsock.setOption(handle, SOL_SOCKET, option, reinterpret_cast<char*>(&value), sizeof value));
  }
  InternetPlace place() {
    SOCKADDR_IN record;
    int size = sizeof record;
    EXPECT_EQ(winsock.name(handle, reinterpret_cast<SOCKADDR*>(&record), &size), 0);
    return {winsock.htonl(record.sin_addr.s_addr), winsock.htons(record.sin_port)};
  }
};

}  // namespace platform
