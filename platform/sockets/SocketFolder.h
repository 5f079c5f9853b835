#pragma once
#include <sys/types.h>

#include <chrono>
#include <string>
#include <vector>

#include "platform/base/Descriptor.h"
#include "platform/base/Inner.h"
#include "platform/base/Root.h"

namespace platform {

/// A folder below run/ through whose sockets programs find each other. A file there by itself says nothing:
/// when nobody listens any more, connecting is refused.
///
/// Everybody can make names there, and a stranger who takes no call would keep whoever calls. So only those sockets
/// count that belong to an administrator of the computer or to this process's own user; the others are not called.
class PLATFORM_INNER SocketFolder {
public:
  /// "usb/", and "" for run/ itself; made when missing on this computer. Another one is told by its root.
  explicit SocketFolder(const std::string& folder, const std::string& computer = root());

  /// All sockets that count. Whether somebody still listens there only a call tells.
  std::vector<std::string> names() const;

  /// A socket of that type on which everybody may call from now on. It takes the place of an earlier one of that
  /// name, and what a stranger has put there is not in the way. None, and errno, when the system has no room or the
  /// name is too long.
  Descriptor listen(const std::string& name, int type) const;
  /// None, and errno, when nobody listens there, or only a stranger: EACCES. Neither this nor a later send waits
  /// longer for the other side; 0 is for ever.
  Descriptor connect(const std::string& name, int type,
                     std::chrono::seconds patience = std::chrono::seconds(0)) const;
  /// The same on a computer without accounts, where it does not matter whose the socket is.
  Descriptor connectToAnybody(const std::string& name, int type, std::chrono::seconds patience) const;

  const std::string path;

private:
  /// Stays the same one, whatever becomes of its name.
  Descriptor find(const std::string& name) const;

  const std::string computer_;
  const Descriptor folder_;
};

/// Whose process made the other end.
PLATFORM_INNER uid_t userBehind(int socket);

}  // namespace platform
