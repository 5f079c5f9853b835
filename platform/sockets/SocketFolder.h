#pragma once
#include <sys/types.h>

#include <chrono>
#include <string>

#include "platform/base/Descriptor.h"
#include "platform/base/Inner.h"

namespace platform {

/// A folder below run/ through whose sockets programs find each other. A file there by itself says nothing:
/// when nobody listens any more, connecting is refused.
class PLATFORM_INNER SocketFolder {
public:
  explicit SocketFolder(const std::string& path);

  /// A socket of that type on which everybody may call from now on. It takes the place of an earlier one of
  /// that name. None, and errno, when the system has no room or the name is too long.
  Descriptor listen(const std::string& name, int type) const;
  /// None, and errno, when nobody listens there. Neither this nor a later send waits longer for the other side; 0
  /// is for ever.
  Descriptor connect(const std::string& name, int type,
                     std::chrono::seconds patience = std::chrono::seconds(0)) const;

  const std::string path;

private:
  template <class Call>
  bool with(const std::string& name, Call call) const;

  const Descriptor folder_;
};

/// Whose process made the other end.
PLATFORM_INNER uid_t userBehind(int socket);

}  // namespace platform
