/*
 * Lets tests call the network functions the way a program does: by name through GetProcAddress,
 * with handles, records and error codes. Bound makes a callable of a name, winsock collects the
 * ones that tests use, and Socket holds one handle from its opening to its close. Its methods turn
 * an InternetPlace into a record in the network's byte order, and fold a failed call and its code
 * into one answer that a test can compare.
 */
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

/// A function by its name, looked up at each call: while static objects are made, there is no computer yet.
template <class Function>
struct Bound {
  const char* name;

  // Null for a name that the library does not have, which tests use to ask whether a function is
  // there.
  Function get() const {
    return reinterpret_cast<Function>(GetProcAddress(GetModuleHandleA("ws2_32"), name));
  }
  template <class... Arguments>
  auto operator()(Arguments... arguments) const {
    return get()(arguments...);
  }
};

inline constexpr struct Winsock {
  Bound<LPFN_WSASTARTUP> startup{"WSAStartup"};
  Bound<LPFN_WSAGETLASTERROR> lastError{"WSAGetLastError"};
  Bound<LPFN_WSAIOCTL> query{"WSAIoctl"};
  Bound<LPFN_SOCKET> socket{"socket"};
  Bound<LPFN_CLOSESOCKET> close{"closesocket"};
  Bound<LPFN_BIND> bind{"bind"};
  Bound<LPFN_CONNECT> connect{"connect"};
  Bound<LPFN_SEND> send{"send"};
  Bound<LPFN_SENDTO> sendTo{"sendto"};
  Bound<LPFN_RECV> receive{"recv"};
  Bound<LPFN_RECVFROM> receiveFrom{"recvfrom"};
  Bound<LPFN_SELECT> select{"select"};
  Bound<LPFN_IOCTLSOCKET> control{"ioctlsocket"};
  Bound<LPFN_INET_ADDR> address{"inet_addr"};
  Bound<LPFN_INET_NTOA> text{"inet_ntoa"};
  Bound<LPFN_HTONL> htonl{"htonl"};
  Bound<LPFN_HTONS> htons{"htons"};
  Bound<LPFN_GETSOCKNAME> name{"getsockname"};
  Bound<LPFN_GETHOSTNAME> hostName{"gethostname"};
  Bound<LPFN_GETHOSTBYNAME> hostByName{"gethostbyname"};
  Bound<LPFN_GETHOSTBYADDR> hostByAddress{"gethostbyaddr"};
  Bound<LPFN_SETSOCKOPT> setOption{"setsockopt"};
  Bound<LPFN_SHUTDOWN> shutdown{"shutdown"};
} winsock;

/// See Computer::address.
inline uint32_t ownNetwork(int last) {
  return *addressIn(Computer::own().address(last));
}

/// A socket of the program, with what the tests do to it.
struct Socket {
  const SOCKET handle;

  // A failed open shows as a failed expectation, and the test goes on.
  explicit Socket(int type) : handle(open(type)) { EXPECT_NE(handle, INVALID_SOCKET); }
  ~Socket() { winsock.close(handle); }
  Socket(const Socket&) = delete;

  static SOCKET open(int type) {
    WSADATA data;
    // A socket is refused before the first start. Starts are counted, so another one for each
    // socket does no harm.
    winsock.startup(2, &data);
    return winsock.socket(AF_INET, type, 0);
  }
  static SOCKADDR_IN recordOf(InternetPlace place) {
    return {AF_INET, winsock.htons(place.port), {winsock.htonl(place.address)}, {}};
  }
  template <class Call, class... Arguments>
  int with(InternetPlace place, Call call, Arguments... arguments) {
    SOCKADDR_IN record = recordOf(place);
    // The record and its size go last, behind the call's own arguments: sendto gets handle, bytes,
    // size, 0, record, 16. The record lives here until the call returns.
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
    // A failure becomes text such as "code 10054", while the end of a connection or an empty
    // datagram gives "". So one comparison of strings covers all cases.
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
    // Swapping bytes is the same in both directions, so htonl and htons serve for reading a record
    // too.
    return {winsock.htonl(record.sin_addr.s_addr), winsock.htons(record.sin_port)};
  }
};

}  // namespace platform
