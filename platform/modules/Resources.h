#pragma once
// What a module or program has in its file besides code: the section ".winres".
//
//   section  = resource*
//   resource = type name size byte*size     three numbers of 32 bits, each resource at a multiple of 4
//
// It is read from the file, never loaded: so programs have resources for others too.

#include <optional>
#include <string>

#include "platform/include/windef.h"

namespace platform {

constexpr DWORD kVersionResource = 16;

/// The file has a Linux path. Nothing when there is no such resource, or the file is damaged.
std::optional<std::string> findResource(const std::string& file, DWORD type, DWORD name);

}  // namespace platform
