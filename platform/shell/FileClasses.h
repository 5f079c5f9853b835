#pragma once
// What the registry says of the kinds of files.

#include <string>

#include "platform/include/winreg.h"

namespace platform {

/// The unnamed value of a key; empty when there is none.
std::string readDefault(HKEY root, const std::string& path);
/// The class of all documents that end like this one: "htmlfile" for .htm. Empty for programs.
std::string classOf(const std::string& name);

}  // namespace platform
