/*
 * Carries out the network calls of programs on InternetSocket objects that stand behind handles,
 * and hands the functions out by name. A call checks its arguments, finds its socket through at()
 * or with(), turns the caller's record into an InternetPlace in the machine's byte order and
 * leaves the work to the socket. Failures answer SOCKET_ERROR or INVALID_SOCKET and leave their
 * code as the last error of the thread. The count of starts is shared by all threads, and open()
 * gives no socket while it is zero.
 */
#include "platform/winsock/Winsock.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <bit>
#include <cstring>

#include "platform/include/mstcpip.h"
#include "platform/winsock/HostEntry.h"
#include "platform/winsock/InternetSocket.h"
#include "platform/winsock/Network.h"
#include "platform/winsock/SocketWatch.h"

namespace platform {
namespace {

/// From the machine's order to the network's, and back.
template <class Number>
Number swapped(Number number) {
  // Port 5353 is 0x14E9 and becomes 0xE914. Doing it twice gives the number back, so one function
  // serves both directions.
  auto bytes = std::bit_cast<std::array<uint8_t, sizeof number>>(number);
  std::reverse(bytes.begin(), bytes.end());
  return std::bit_cast<Number>(bytes);
}

// Calls between a program's start and end of the network functions.
std::atomic<int> starts = 0;

int startup(WORD version, WSADATA* data) {
  // Here the code itself is the answer, unlike in the calls that answer SOCKET_ERROR.
  if (!data) return WSAEFAULT;
  *data = WSADATA{};
  // Whatever version is asked for is granted; 2.2 is named as the highest.
  data->wVersion = version;
  data->wHighVersion = 0x0202;
  ++starts;
  return 0;
}

int cleanup() {
  // A failed exchange loads the present count into "before", so the test against zero is made
  // afresh and the count cannot fall below zero when several threads clean up at once.
  int before = starts;
  while (before > 0 && !starts.compare_exchange_weak(before, before - 1)) continue;
  return before > 0 ? 0 : fail(WSANOTINITIALISED, SOCKET_ERROR);
}

int lastError() {
  // Network codes share the place of all other system errors, so a later call on the same thread
  // may replace them.
  return static_cast<int>(GetLastError());
}

SOCKET open(int family, int type, int protocol) {
  if (!starts) return fail(WSANOTINITIALISED, INVALID_SOCKET);
  // Protocol 0 stands for the one that belongs to the type. A stream with IPPROTO_UDP is refused,
  // and so is a datagram socket with IPPROTO_TCP.
  bool isStream = type == SOCK_STREAM;
  if (family != AF_INET || (!isStream && type != SOCK_DGRAM) ||
      (protocol && protocol != (isStream ? IPPROTO_TCP : IPPROTO_UDP)))
    return fail(WSAEPROTONOSUPPORT, INVALID_SOCKET);
  auto socket =
      InternetSocket::open(isStream ? InternetSocket::Kind::kStream : InternetSocket::Kind::kDatagrams);
  HANDLE handle = socket ? publish(socket) : nullptr;
  return handle ? reinterpret_cast<SOCKET>(handle) : INVALID_SOCKET;
}

/// For the length of a call.
std::shared_ptr<InternetSocket> at(SOCKET socket) {
  // The shared pointer keeps the socket alive during a call even if another thread closes the
  // handle. A handle of another kind, such as an event, fails the cast and counts as no socket.
  auto found = std::dynamic_pointer_cast<InternetSocket>(findObject(reinterpret_cast<HANDLE>(socket)));
  if (!found) SetLastError(WSAENOTSOCK);
  return found;
}

template <class Call>
int with(SOCKET socket, Call call) {
  auto found = at(socket);
  return found ? call(*found) : SOCKET_ERROR;
}

// It may have been closed by another thread in between.
int close(SOCKET socket) {
  // The kind is checked first, because CloseHandle would close an event just as well.
  return at(socket) && (CloseHandle(reinterpret_cast<HANDLE>(socket)) || fail(WSAENOTSOCK)) ? 0
                                                                                            : SOCKET_ERROR;
}

SOCKADDR_IN recordOf(InternetPlace place) {
  return {AF_INET, swapped(place.port), {swapped(place.address)}, {}};
}

/// Lets the call have what a caller's record says.
template <class Call>
int withPlace(const SOCKADDR* address, int size, Call call) {
  // The size is checked before anything is read, so a record of 15 bytes is refused.
  if (!address || size < int{sizeof(SOCKADDR_IN)}) return fail(WSAEFAULT, SOCKET_ERROR);
  SOCKADDR_IN record;
  // Copied rather than cast, since the caller's bytes need not be aligned for a SOCKADDR_IN.
  memcpy(&record, address, sizeof record);
  if (record.sin_family != AF_INET) return fail(WSAEINVAL, SOCKET_ERROR);
  return call(InternetPlace{swapped(record.sin_addr.s_addr), swapped(record.sin_port)});
}

int tell(InternetPlace place, SOCKADDR* address, int* size) {
  // The size works both ways: the caller puts in how much room there is and gets back how much was
  // written.
  if (!address || !size || *size < int{sizeof(SOCKADDR_IN)}) return fail(WSAEFAULT, SOCKET_ERROR);
  SOCKADDR_IN record = recordOf(place);
  memcpy(address, &record, sizeof record);
  *size = sizeof record;
  return 0;
}

int bind(SOCKET socket, const SOCKADDR* address, int size) {
  // The socket is looked up before the record is read, so a bad handle gives WSAENOTSOCK even when
  // the record is bad too.
  return with(socket, [&](auto& own) {
    return withPlace(address, size, [&](InternetPlace place) { return own.bind(place); });
  });
}

int connect(SOCKET socket, const SOCKADDR* address, int size) {
  return with(socket, [&](auto& own) {
    return withPlace(address, size, [&](InternetPlace place) { return own.connect(place); });
  });
}

int sendTo(SOCKET socket, const char* bytes, int size, int flags, const SOCKADDR* to, int toSize) {
  // No flag is supported, so any is refused instead of being ignored. Null bytes are fine with
  // size 0, which is how an empty datagram is sent.
  if (flags || size < 0 || (size && !bytes)) return fail(WSAEINVAL, SOCKET_ERROR);
  return with(socket, [&](auto& own) {
    if (!to) return own.send(bytes, static_cast<size_t>(size));
    return withPlace(to, toSize,
                     [&](InternetPlace place) { return own.send(bytes, static_cast<size_t>(size), &place); });
  });
}

int send(SOCKET socket, const char* bytes, int size, int flags) {
  return sendTo(socket, bytes, size, flags, nullptr, 0);
}

int receiveFrom(SOCKET socket, char* buffer, int size, int flags, SOCKADDR* from, int* fromSize) {
  if (flags || size < 0 || (size && !buffer)) return fail(WSAEINVAL, SOCKET_ERROR);
  // Checked before receiving: a datagram that has been taken could not be put back if there were
  // no room for its sender.
  if (from && (!fromSize || *fromSize < int{sizeof(SOCKADDR_IN)})) return fail(WSAEFAULT, SOCKET_ERROR);
  return with(socket, [&](auto& own) {
    InternetPlace sender;
    int count = own.receive(buffer, static_cast<size_t>(size), &sender);
    // A datagram that was too long has a sender too.
    if (from && (count >= 0 || GetLastError() == WSAEMSGSIZE)) tell(sender, from, fromSize);
    return count;
  });
}

int receive(SOCKET socket, char* buffer, int size, int flags) {
  return receiveFrom(socket, buffer, size, flags, nullptr, nullptr);
}

int getName(SOCKET socket, SOCKADDR* address, int* size) {
  return with(socket, [&](auto& own) {
    InternetPlace place;
    // A nonzero answer of localPlace means failure.
    return own.localPlace(place) ? SOCKET_ERROR : tell(place, address, size);
  });
}

int shutdown(SOCKET socket, int direction) {
  if (direction < SD_RECEIVE || direction > SD_BOTH) return fail(WSAEINVAL, SOCKET_ERROR);
  return with(socket, [&](auto& own) { return own.shutdown(direction); });
}

int control(SOCKET socket, LONG command, ULONG* argument) {
  if (!argument) return fail(WSAEFAULT, SOCKET_ERROR);
  return with(socket, [&](auto& own) {
    if (command == FIONREAD) return own.waiting(*argument);
    if (command != FIONBIO) return fail(WSAEINVAL, SOCKET_ERROR);
    // The caller's nonzero number asks for calls that do not wait, hence the negation.
    own.setBlocking(!*argument);
    return 0;
  });
}

int setOption(SOCKET socket, int level, int option, const char* value, int size) {
  int number;
  if (!value || size < int{sizeof number}) return fail(WSAEFAULT, SOCKET_ERROR);
  memcpy(&number, value, sizeof number);
  return with(socket, [&](auto& own) {
    if (level == SOL_SOCKET && option == SO_BROADCAST) return own.setBroadcast(number);
    if (level == SOL_SOCKET && option == SO_RCVBUF) return own.setRoom(number);
    if (level != SOL_SOCKET || option != SO_SNDBUF) return fail(WSAENOPROTOOPT, SOCKET_ERROR);
    // Must come before the cast, which would make an enormous limit of -1.
    if (number < 0) return fail(WSAEINVAL, SOCKET_ERROR);
    // The limit is on bytes that the other side has not acknowledged yet. With 0 a send returns
    // only after all its bytes are acknowledged, or when the connection fails or is closed.
    own.limitUnacknowledged(static_cast<size_t>(number));
    return 0;
  });
}

std::vector<INTERFACE_INFO> interfaceRecords() {
  std::vector<INTERFACE_INFO> records;
  for (const auto& interface : networkInterfaces()) {
    INTERFACE_INFO& record = records.emplace_back();
    record.iiFlags = IFF_UP | (interface.isLoopback ? IFF_LOOPBACK : IFF_BROADCAST);
    record.iiAddress.AddressIn = recordOf({interface.address, 0});
    record.iiBroadcastAddress.AddressIn = recordOf({interface.broadcast(), 0});
    record.iiNetmask.AddressIn = recordOf({interface.mask, 0});
  }
  return records;
}

int query(SOCKET socket, DWORD code, LPVOID input, DWORD inputSize, LPVOID output, DWORD outputSize,
          LPDWORD returned, LPVOID overlapped, LPVOID) {
  // Queries are answered before the call returns, so one that wants to be told later is refused.
  if (!returned || overlapped) return fail(WSAEFAULT, SOCKET_ERROR);
  *returned = 0;
  auto answer = [&](const void* bytes, size_t size) {
    if (!output || outputSize < size) return fail(WSAEFAULT, SOCKET_ERROR);
    // An empty vector may have a null pointer, which memcpy must not get even for no bytes.
    if (size) memcpy(output, bytes, size);
    *returned = static_cast<DWORD>(size);
    return 0;
  };
  return with(socket, [&](auto& asked) {
    if (code == SIO_TCP_INFO) {
      TCP_INFO_v0 info{};
      // The other fields stay zero, and the input is not looked at.
      info.BytesInFlight = static_cast<ULONG>(asked.unacknowledged());
      return answer(&info, sizeof info);
    }
    if (code == SIO_GET_INTERFACE_LIST) {
      auto records = interfaceRecords();
      return answer(records.data(), records.size() * sizeof records[0]);
    }
    if (code != SIO_ROUTING_INTERFACE_QUERY) return fail(WSAEINVAL, SOCKET_ERROR);
    // The input is the record of the destination; its port plays no part.
    return withPlace(static_cast<SOCKADDR*>(input), static_cast<int>(inputSize), [&](InternetPlace place) {
      auto own = ownAddressTowards(place.address);
      if (!own) return fail(WSAENETUNREACH, SOCKET_ERROR);
      SOCKADDR_IN record = recordOf({*own, 0});
      return answer(&record, sizeof record);
    });
  });
}

int select(int, FD_SET* readable, FD_SET* writable, FD_SET* failed, const TIMEVAL* limit) {
  SocketWatch watch;
  // The order must be that of SocketWatch::For, since the index is cast to it below.
  FD_SET* const sets[] = {readable, writable, failed};
  for (size_t kind = 0; kind < std::size(sets); ++kind)
    for (UINT i = 0; sets[kind] && i < sets[kind]->fd_count; ++i) {
      auto socket = at(sets[kind]->fd_array[i]);
      // One bad handle fails the whole call, before any set has been changed.
      if (!socket) return SOCKET_ERROR;
      watch.add(socket, static_cast<SocketWatch::For>(kind));
    }
  // Rounded up, so that a short wait does not become none: 1500 microseconds give 2499 / 1000 = 2
  // milliseconds, while 0 gives 0 and merely asks.
  auto milliseconds = limit ? limit->tv_sec * 1000u + (limit->tv_usec + 999u) / 1000 : INFINITE;
  auto ready = watch.wait(Deadline(milliseconds));
  // Runs on across all sets. The answers lie in the order of the adding above, so the sets must be
  // walked in the same order.
  size_t next = 0;
  for (FD_SET* set : sets) {
    UINT kept = 0;
    // Ready sockets move to the front. "kept" is never ahead of "i", so no entry is overwritten
    // before it was read.
    for (UINT i = 0; set && i < set->fd_count; ++i)
      if (ready[next++]) set->fd_array[kept++] = set->fd_array[i];
    if (set) set->fd_count = kept;
  }
  // A socket that is ready in two sets counts twice.
  return static_cast<int>(std::count(ready.begin(), ready.end(), true));
}

ULONG toAddress(const char* text) {
  auto address = text ? addressIn(text) : std::nullopt;
  return address ? swapped(*address) : INADDR_NONE;
}

char* toText(IN_ADDR address) {
  thread_local char text[16];
  return strcpy(text, textOfAddress(swapped(address.s_addr)).c_str());
}

/// With the type that winsock2.h gives it.
template <class Type>
FARPROC as(Type function) {
  // The function has become a Type by now, so one whose parameters do not match its row is
  // rejected by the compiler before this cast hides them.
  return reinterpret_cast<FARPROC>(function);
}

const struct {
  std::string_view name;
  FARPROC function;
} kFunctions[] = {
    {"WSAStartup", as<LPFN_WSASTARTUP>(startup)},
    {"WSACleanup", as<LPFN_WSACLEANUP>(cleanup)},
    {"WSAGetLastError", as<LPFN_WSAGETLASTERROR>(lastError)},
    {"WSAIoctl", as<LPFN_WSAIOCTL>(query)},
    {"socket", as<LPFN_SOCKET>(open)},
    {"closesocket", as<LPFN_CLOSESOCKET>(close)},
    {"bind", as<LPFN_BIND>(bind)},
    {"connect", as<LPFN_CONNECT>(connect)},
    {"send", as<LPFN_SEND>(send)},
    {"sendto", as<LPFN_SENDTO>(sendTo)},
    {"recv", as<LPFN_RECV>(receive)},
    {"recvfrom", as<LPFN_RECVFROM>(receiveFrom)},
    {"select", as<LPFN_SELECT>(select)},
    {"ioctlsocket", as<LPFN_IOCTLSOCKET>(control)},
    {"inet_addr", as<LPFN_INET_ADDR>(toAddress)},
    {"inet_ntoa", as<LPFN_INET_NTOA>(toText)},
    {"ntohl", as<LPFN_NTOHL>(swapped<ULONG>)},
    {"ntohs", as<LPFN_NTOHS>(swapped<WORD>)},
    {"htons", as<LPFN_HTONS>(swapped<WORD>)},
    {"htonl", as<LPFN_HTONL>(swapped<ULONG>)},
    {"getsockname", as<LPFN_GETSOCKNAME>(getName)},
    {"gethostname", as<LPFN_GETHOSTNAME>(ownHostName)},
    {"gethostbyname", as<LPFN_GETHOSTBYNAME>(findHostEntry)},
    {"gethostbyaddr", as<LPFN_GETHOSTBYADDR>(findHostEntryByAddress)},
    {"setsockopt", as<LPFN_SETSOCKOPT>(setOption)},
    {"shutdown", as<LPFN_SHUTDOWN>(shutdown)},
};

}  // namespace

FARPROC findWinsockFunction(std::string_view name) {
  // Names must match exactly, upper and lower case included.
  for (const auto& known : kFunctions)
    if (known.name == name) return known.function;
  return nullptr;
}

}  // namespace platform
