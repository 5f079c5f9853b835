#pragma once
// Everybody may put a link into C:\. A program with more rights than its owner that followed it would read and write
// files which that owner must not touch. So on the way to a file a link counts, at any place of the path, only if it
// belongs to an administrator or to this process's own user; any other one refuses the call with EACCES.
//
// A look at the names before the call would not do: the link may come in between. So the kernel holds what has been
// found, and the call goes on from there.

#include <string>

#include "platform/base/Descriptor.h"
#include "platform/base/Inner.h"

namespace platform {

/// open() for a path as linuxPath() gives it; creates nothing. None, and errno, when it is refused.
PLATFORM_INNER Descriptor openPlace(const std::string& path, int flags);

/// A place for those who need a path: streams, folders to go through, and the calls below. As long as it is held, the
/// path leads to just this one, whatever happens to the names.
struct HeldPlace {
  Descriptor file;   // none, and errno, when the place is missing or refused
  std::string path;  // leads nowhere then
};

/// What is there.
PLATFORM_INNER HeldPlace holdFile(const std::string& path);
/// A name in its folder, there or not: for calls that make, remove and rename, which never follow a link of that name.
PLATFORM_INNER HeldPlace holdName(const std::string& path);

/// That folder, and those above it, where missing. False, and errno, when it cannot be.
PLATFORM_INNER bool makeFolders(const std::string& path);

}  // namespace platform
