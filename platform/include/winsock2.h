#pragma once
// Internet sockets, IPv4 only. Every program of the machine has functions with these names, which are not the same:
// so this header declares their types and no function. They are bound by name from "ws2_32.dll":
//
//   auto send = reinterpret_cast<LPFN_SEND>(GetProcAddress(LoadLibraryA("ws2_32.dll"), "send"));
//
// Calls answer -1 (SOCKET_ERROR) and leave a code that WSAGetLastError gives. The record types bear their names in
// capitals, as Windows has them too, since the machine's headers use the others.

#include "winbase.h"

using SOCKET = UINT_PTR;
constexpr SOCKET INVALID_SOCKET = ~SOCKET{0};
constexpr int SOCKET_ERROR = -1;

constexpr int AF_INET = 2;
constexpr int SOCK_STREAM = 1;
constexpr int SOCK_DGRAM = 2;
constexpr int IPPROTO_TCP = 6;
constexpr int IPPROTO_UDP = 17;

constexpr ULONG INADDR_ANY = 0;
constexpr ULONG INADDR_NONE = 0xFFFFFFFF;

/// In network order.
struct IN_ADDR {
  ULONG s_addr;
};
struct SOCKADDR {
  WORD sa_family;
  char sa_data[14];
};
struct SOCKADDR_IN {
  short sin_family;
  WORD sin_port;     // in network order
  IN_ADDR sin_addr;  // likewise
  char sin_zero[8];
};
static_assert(sizeof(SOCKADDR) == 16 && sizeof(SOCKADDR_IN) == 16);

struct HOSTENT {
  char* h_name;
  char** h_aliases;  // ends with null, as the next one does
  short h_addrtype;
  short h_length;
  char** h_addr_list;
};

struct WSADATA {
  WORD wVersion;
  WORD wHighVersion;
  WORD iMaxSockets;
  WORD iMaxUdpDg;
  char* lpVendorInfo;
  char szDescription[257];
  char szSystemStatus[129];
};

struct TIMEVAL {
  LONG tv_sec;
  LONG tv_usec;
};
struct FD_SET {
  UINT fd_count;
  SOCKET fd_array[64];
};

// setsockopt
constexpr int SOL_SOCKET = 0xFFFF;
constexpr int SO_RCVBUF = 0x1002;
constexpr int SO_BROADCAST = 0x20;  // or else sending to a broadcast address ends with 10013
/// A TCP send returns when no more than so many bytes are still to be acknowledged by the other side, earlier ones
/// included; unset, it returns at once. When the connection ends or is closed before that, it answers how many bytes
/// were taken, and with 0 how many of them were acknowledged. No later byte reaches the other side after a close.
constexpr int SO_SNDBUF = 0x1001;

// ioctlsocket
constexpr LONG FIONBIO = static_cast<LONG>(0x8004667E);
constexpr LONG FIONREAD = 0x4004667F;

// shutdown
constexpr int SD_RECEIVE = 0;
constexpr int SD_SEND = 1;
constexpr int SD_BOTH = 2;

// WSAIoctl: all interfaces that are up, and the own address (SOCKADDR_IN) from which another one (likewise) is reached.
constexpr DWORD SIO_GET_INTERFACE_LIST = 0x4004747F;
constexpr DWORD SIO_ROUTING_INTERFACE_QUERY = 0xC8000014;

constexpr ULONG IFF_UP = 1;
constexpr ULONG IFF_BROADCAST = 2;
constexpr ULONG IFF_LOOPBACK = 4;
/// With room for addresses that are longer.
union sockaddr_gen {
  SOCKADDR Address;
  SOCKADDR_IN AddressIn;
  BYTE room[24];
};
struct INTERFACE_INFO {
  ULONG iiFlags;
  sockaddr_gen iiAddress;
  sockaddr_gen iiBroadcastAddress;
  sockaddr_gen iiNetmask;
};
static_assert(sizeof(INTERFACE_INFO) == 76);

using LPFN_WSASTARTUP = int(WINAPI*)(WORD version, WSADATA* data);
using LPFN_WSACLEANUP = int(WINAPI*)();
using LPFN_WSAGETLASTERROR = int(WINAPI*)();
using LPFN_WSAIOCTL = int(WINAPI*)(SOCKET socket, DWORD code, LPVOID input, DWORD inputSize, LPVOID output,
                                   DWORD outputSize, LPDWORD returned, LPVOID overlapped, LPVOID routine);
using LPFN_SOCKET = SOCKET(WINAPI*)(int family, int type, int protocol);
/// Ends at once what other threads do with the socket: with 10004, or as SO_SNDBUF says.
using LPFN_CLOSESOCKET = int(WINAPI*)(SOCKET socket);
using LPFN_BIND = int(WINAPI*)(SOCKET socket, const SOCKADDR* address, int size);
/// Gives up after 21 seconds: 10060.
using LPFN_CONNECT = int(WINAPI*)(SOCKET socket, const SOCKADDR* address, int size);
using LPFN_SEND = int(WINAPI*)(SOCKET socket, const char* bytes, int size, int flags);
using LPFN_SENDTO = int(WINAPI*)(SOCKET socket, const char* bytes, int size, int flags, const SOCKADDR* to,
                                 int toSize);
/// 0 is the orderly end of a connection. A datagram that is longer than the buffer is cut: 10040.
using LPFN_RECV = int(WINAPI*)(SOCKET socket, char* buffer, int size, int flags);
using LPFN_RECVFROM = int(WINAPI*)(SOCKET socket, char* buffer, int size, int flags, SOCKADDR* from,
                                   int* fromSize);
using LPFN_SELECT = int(WINAPI*)(int ignored, FD_SET* readable, FD_SET* writable, FD_SET* failed,
                                 const TIMEVAL* limit);
using LPFN_IOCTLSOCKET = int(WINAPI*)(SOCKET socket, LONG command, ULONG* argument);
using LPFN_INET_ADDR = ULONG(WINAPI*)(const char* text);
using LPFN_INET_NTOA = char*(WINAPI*)(IN_ADDR address);
using LPFN_NTOHL = ULONG(WINAPI*)(ULONG value);
using LPFN_NTOHS = WORD(WINAPI*)(WORD value);
using LPFN_HTONS = WORD(WINAPI*)(WORD value);
using LPFN_HTONL = ULONG(WINAPI*)(ULONG value);
using LPFN_GETSOCKNAME = int(WINAPI*)(SOCKET socket, SOCKADDR* address, int* size);
using LPFN_GETHOSTNAME = int(WINAPI*)(char* buffer, int size);
/// The own name gives the addresses of the interfaces. The answer belongs to the thread until it asks again.
using LPFN_GETHOSTBYNAME = HOSTENT*(WINAPI*)(const char* name);
using LPFN_GETHOSTBYADDR = HOSTENT*(WINAPI*)(const char* address, int size, int family);
using LPFN_SETSOCKOPT = int(WINAPI*)(SOCKET socket, int level, int option, const char* value, int size);
using LPFN_SHUTDOWN = int(WINAPI*)(SOCKET socket, int direction);
