#include "platform/winsock/InternetSocket.h"

#include <linux/sockios.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <thread>
#include <utility>

#include "platform/winsock/MachinesPlace.h"
#include "platform/winsock/Network.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

constexpr DWORD kPatience = 21'000;  // for an answer to a connect, in milliseconds

constexpr struct {
  int error;
  DWORD code;
} kCodes[] = {
    {EACCES, WSAEACCES},
    {EPERM, WSAEACCES},
    {EINVAL, WSAEINVAL},
    {EMFILE, WSAEMFILE},
    {ENFILE, WSAEMFILE},
    {EMSGSIZE, WSAEMSGSIZE},
    {EAGAIN, WSAEWOULDBLOCK},
    {EINPROGRESS, WSAEWOULDBLOCK},
    {EALREADY, WSAEALREADY},
    {EDESTADDRREQ, WSAENOTCONN},
    {EADDRINUSE, WSAEADDRINUSE},
    {EADDRNOTAVAIL, WSAEADDRNOTAVAIL},
    {ENETDOWN, WSAENETDOWN},
    {ENETUNREACH, WSAENETUNREACH},
    {ECONNABORTED, WSAECONNABORTED},
    {ECONNRESET, WSAECONNRESET},
    {ENOBUFS, WSAENOBUFS},
    {ENOMEM, WSAENOBUFS},
    {EISCONN, WSAEISCONN},
    {ENOTCONN, WSAENOTCONN},
    {ETIMEDOUT, WSAETIMEDOUT},
    {ECONNREFUSED, WSAECONNREFUSED},
    {EHOSTUNREACH, WSAEHOSTUNREACH},
    {EHOSTDOWN, WSAEHOSTUNREACH},
};

DWORD codeOf(int error) {
  for (const auto& known : kCodes)
    if (known.error == error) return known.code;
  return WSAEINVAL;
}

timespec timeOf(std::chrono::nanoseconds time) {
  return {time / 1s, (time % 1s).count()};
}

bool isBroadcastAddress(uint32_t address) {
  auto all = networkInterfaces();
  return std::any_of(all.begin(), all.end(), [&](auto& one) { return one.broadcast() == address; });
}

}  // namespace

std::shared_ptr<InternetSocket> InternetSocket::open(Kind kind) {
  int type = kind == Kind::kStream ? SOCK_STREAM : SOCK_DGRAM;
  int file = socket(AF_INET, type | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  if (file < 0) return fail<std::shared_ptr<InternetSocket>>(codeOf(errno));
  return std::shared_ptr<InternetSocket>(new InternetSocket(kind, file));
}

// Nobody believes that bytes have arrived which were not acknowledged. So they must not arrive later.
InternetSocket::~InternetSocket() {
  const linger none{1, 0};
  if (isLimited() && unacknowledged() > 0) setsockopt(file_, SOL_SOCKET, SO_LINGER, &none, sizeof none);
  close(file_);
}

// Wakes whoever waits for the socket, and keeps others from waiting. A limited send looks by itself; it still has
// to cut the connection off behind the last byte that has arrived, so nothing may end the connection in order before.
void InternetSocket::closed() {
  isClosed_ = true;
  ::shutdown(file_, isLimited() ? SHUT_RD : SHUT_RDWR);
}

DWORD InternetSocket::wait(short events, const Deadline& deadline) {
  for (;;) {
    if (isClosed_) return WSAEINTR;
    auto look = deadline.nextLook();
    timespec limit = timeOf(look);
    pollfd ready{file_, events, 0};
    int count = ppoll(&ready, 1, look == std::chrono::nanoseconds::max() ? nullptr : &limit, nullptr);
    if (isClosed_) return WSAEINTR;
    if (count > 0) return ERROR_SUCCESS;
    if (deadline.passed()) return WSAETIMEDOUT;
  }
}

int InternetSocket::failed() {
  return fail(failure(), -1);
}

DWORD InternetSocket::failure() {
  DWORD code = errno == EPIPE ? hasEndedSending_ ? WSAESHUTDOWN : WSAECONNRESET : codeOf(errno);
  // Somebody has said that nobody listens there, about an earlier datagram.
  if (!isStream_ && code == WSAECONNREFUSED) code = WSAECONNRESET;
  if (isStream_ && (code == WSAECONNRESET || code == WSAETIMEDOUT)) end_ = code;
  return isClosed_ ? WSAEINTR : code;
}

int InternetSocket::bind(InternetPlace place) {
  if (isOwnNetwork()) {
    auto own = networkInterfaces();
    if (place.address == 0) place.address = own[0].address;
    if (std::none_of(own.begin(), own.end(), [&](auto& one) { return one.address == place.address; }))
      return fail(WSAEADDRNOTAVAIL, -1);
  }
  std::scoped_lock lock(binding_);
  MachinesPlace form(place);
  if (::bind(file_, form.generic(), sizeof form) != 0) return failed();
  isBound_ = true;
  return 0;
}

// In a network of its own, the computer comes from the address that it has there.
DWORD InternetSocket::prepareFor(uint32_t address) {
  if (!isOwnNetwork()) return ERROR_SUCCESS;
  auto own = ownAddressTowards(address);
  if (!own) return WSAENETUNREACH;
  if (!mayBroadcast_ && isBroadcastAddress(address)) return WSAEACCES;
  std::scoped_lock lock(binding_);
  if (isBound_) return ERROR_SUCCESS;
  MachinesPlace form(InternetPlace{*own, 0});
  isBound_ = ::bind(file_, form.generic(), sizeof form) == 0;
  return isBound_ ? ERROR_SUCCESS : codeOf(errno);
}

int InternetSocket::connect(InternetPlace place) {
  if (DWORD code = prepareFor(place.address)) return fail(code, -1);
  MachinesPlace form(place);
  if (::connect(file_, form.generic(), sizeof form) == 0) return 0;
  if (errno != EINPROGRESS || !isBlocking_) return failed();
  if (DWORD code = wait(POLLOUT, Deadline(kPatience))) return fail(code, -1);
  int error = 0;
  socklen_t size = sizeof error;
  getsockopt(file_, SOL_SOCKET, SO_ERROR, &error, &size);
  return error ? (errno = error, failed()) : 0;
}

int InternetSocket::send(const char* bytes, size_t size, const InternetPlace* to) {
  if (isStream_) to = nullptr;  // a connection has its place
  if (isStream_ && isLimited() && isBlocking_) return sendLimited(bytes, size);
  if (to)
    if (DWORD code = prepareFor(to->address)) return fail(code, -1);
  const MachinesPlace form(to ? *to : InternetPlace{});
  size_t done = 0;
  for (bool hasComplained = false;;) {
    ssize_t sent = sendto(file_, bytes + done, size - done, MSG_NOSIGNAL, to ? form.generic() : nullptr,
                          to ? sizeof form : 0);
    if (sent >= 0) {
      done += static_cast<size_t>(sent);
      if (!isStream_ || done == size) return static_cast<int>(done);
    } else if (errno == ECONNREFUSED && !isStream_ && !hasComplained) {
      hasComplained = true;  // the machine has sent nothing, but told what became of the last one
    } else if (errno != EAGAIN || !isBlocking_) {
      return done ? static_cast<int>(done) : failed();
    } else if (DWORD code = wait(POLLOUT)) {
      return done ? static_cast<int>(done) : fail(code, -1);
    }
  }
}

// The machine says how much is on its way, but wakes nobody when that changes.
int InternetSocket::sendLimited(const char* bytes, size_t size) {
  constexpr int kQuickLooks = 50;
  std::scoped_lock lock(sending_);
  const size_t most = mostUnacknowledged_;
  int looks = 0;
  size_t sent = 0;
  DWORD end = 0;
  for (std::chrono::nanoseconds pause = 20us; !end;) {
    ssize_t more = sent < size ? ::send(file_, bytes + sent, size - sent, MSG_NOSIGNAL) : 0;
    if (more > 0) {
      sent += static_cast<size_t>(more);
      pause = 20us;
      looks = 0;
    } else if (more < 0 && errno != EAGAIN) {
      end = failure();
      break;
    }
    if (sent == size && unacknowledged() <= most) return static_cast<int>(size);
    // A device that reads all the time is through with the rest before a thread could fall asleep.
    if (most > 0 && ++looks < kQuickLooks && !isClosed_) {
      std::this_thread::yield();
      continue;
    }
    pollfd state{file_, static_cast<short>(sent < size ? POLLOUT : 0), 0};
    timespec limit = timeOf(pause);
    ppoll(&state, 1, &limit, nullptr);
    pause = std::min<std::chrono::nanoseconds>(2 * pause, 10ms);
    end = isClosed_ ? WSAEINTR : state.revents & (POLLERR | POLLHUP) ? connectionsEnd() : 0;
  }
  const size_t taken = most > 0 ? sent : sent - std::min(sent, unacknowledged());
  return taken ? static_cast<int>(taken) : fail(end, -1);
}

size_t InternetSocket::unacknowledged() const {
  int count = 0;
  ioctl(file_, SIOCOUTQ, &count);
  return static_cast<size_t>(std::max(count - hasEndedSending_, 0));  // the end counts as a byte
}

DWORD InternetSocket::connectionsEnd() {
  int error = 0;
  socklen_t size = sizeof error;
  getsockopt(file_, SOL_SOCKET, SO_ERROR, &error, &size);
  DWORD code = error == ETIMEDOUT ? WSAETIMEDOUT : WSAECONNRESET;
  DWORD known = 0;
  return end_.compare_exchange_strong(known, code) ? code : known;
}

int InternetSocket::receive(char* buffer, size_t size, InternetPlace* from) {
  for (;;) {
    MachinesPlace sender;
    socklen_t length = sizeof sender;
    ssize_t count = recvfrom(file_, buffer, size, isStream_ ? 0 : MSG_TRUNC, sender.generic(), &length);
    if (isClosed_) return fail(WSAEINTR, -1);
    if (count >= 0) {
      if (count == 0 && isStream_ && size && end_) return fail(end_.load(), -1);
      if (from) *from = sender;
      return count > static_cast<ssize_t>(size) ? fail(WSAEMSGSIZE, -1) : static_cast<int>(count);
    }
    if (errno != EAGAIN || !isBlocking_) return failed();
    if (DWORD code = wait(POLLIN)) return fail(code, -1);
  }
}

int InternetSocket::shutdown(int direction) {
  if (::shutdown(file_, direction) != 0) return failed();
  // Only now: a send that counts in between waits for a byte more, but never takes one for acknowledged that is not.
  if (direction != SHUT_RD) hasEndedSending_ = true;
  return 0;
}

int InternetSocket::localPlace(InternetPlace& place) {
  MachinesPlace form;
  socklen_t size = sizeof form;
  if (getsockname(file_, form.generic(), &size) != 0) return failed();
  place = form;
  return 0;
}

int InternetSocket::waiting(uint32_t& count) {
  int bytes = 0;
  if (ioctl(file_, FIONREAD, &bytes) != 0) return failed();
  count = static_cast<uint32_t>(bytes);
  return 0;
}

int InternetSocket::setBroadcast(bool allowed) {
  int value = allowed;
  if (setsockopt(file_, SOL_SOCKET, SO_BROADCAST, &value, sizeof value) != 0) return failed();
  mayBroadcast_ = allowed;
  return 0;
}

int InternetSocket::setRoom(int bytes) {
  return setsockopt(file_, SOL_SOCKET, SO_RCVBUF, &bytes, sizeof bytes) == 0 ? 0 : failed();
}

}  // namespace platform
