#pragma once
#include <sys/un.h>

#include <chrono>
#include <string>

#include "platform/laws/Descriptor.h"
#include "platform/laws/Inner.h"

namespace platform {

/// A folder below run/ through whose sockets programs find each other. A file there by itself says nothing:
/// when nobody listens any more, connecting is refused.
class PLATFORM_INNER SocketFolder {
public:
  explicit SocketFolder(const std::string& path);

  /// A socket of that type on which everybody may call from now on. It takes the place of an earlier one of
  /// that name. Throws std::system_error.
  Descriptor listen(const std::string& name, int type) const;
  /// No descriptor when nobody listens there. Neither this nor a later send waits longer for the other side.
  Descriptor connect(const std::string& name, int type, std::chrono::seconds patience) const;

  const std::string path;

private:
  sockaddr_un address(const std::string& name) const;

  const Descriptor folder_;
};

}  // namespace platform
