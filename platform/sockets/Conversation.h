#pragma once
// How programs of one computer talk: one listens under a name in run/, others call it by that name.
//
//   frame = size byte*size     the size has 32 bits, as the machine has them
//
// The name by itself says nothing: when its program has ended, nobody can call it any more. Whoever calls may be
// any user of the computer, so the side that answers bounds what it reads and asks who it is.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Clock.h"
#include "platform/base/Descriptor.h"
#include "platform/base/Inner.h"
#include "platform/sockets/SocketFolder.h"

namespace platform {

class PLATFORM_INNER Conversation {
public:
  static constexpr size_t kLongestFrame = 16 << 20;

  explicit Conversation(Descriptor socket = Descriptor()) : socket_(std::move(socket)) {}
  /// With whoever listens under that name; not open when there is nobody, or a stranger: see SocketFolder.h.
  static Conversation with(const std::string& name);

  bool isOpen() const { return static_cast<bool>(socket_); }

  /// Waits until the other side takes it. False when that one has gone.
  bool send(std::string_view frame);
  /// The next frame. Nothing when the other side has gone, sends a longer one or takes too long; then there is
  /// no point in going on.
  std::optional<std::string> receive(const Deadline& deadline = Deadline(INFINITE),
                                     size_t longest = kLongestFrame);
  /// Ends it for both sides, also for a thread of this process that waits in one of the calls above.
  void hangUp();

  /// Has something to read when a frame comes: for who waits for several.
  int file() const { return socket_; }
  /// Who is on the other side.
  uid_t user() const { return userBehind(socket_); }
  /// The other side has an administrator's rights on this computer, or is of the same user as this process.
  bool isTrusted() const;

private:
  bool fill(char* buffer, size_t size, const Deadline& deadline);

  Descriptor socket_;
};

/// From now on others can begin a conversation under that name ("services/control/name"; its folder is made when
/// missing), each of which acceptFrom() gives: one that is not open when there is no room for it just now. A name that
/// a dead program has left is replaced. None, and errno, when the system has no room.
PLATFORM_INNER Descriptor listenAs(const std::string& name);
PLATFORM_INNER Conversation acceptFrom(int listener);

/// Sleeps until one of the sockets or files has something to read, or the deadline has passed; answers its
/// index, or the count when none has.
PLATFORM_INNER size_t waitForInput(const std::vector<int>& files,
                                   const Deadline& deadline = Deadline(INFINITE));
/// The same until a socket takes more, or has failed. False when the deadline has passed.
bool waitForRoom(int socket, const Deadline& deadline);

}  // namespace platform
