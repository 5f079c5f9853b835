#pragma once
// Version information, a tree of blocks:
//
//   block = length valueLength isText key value block*     three numbers of 16 bits, a wide text ended by a zero
//
// Each part begins at a multiple of 4. The length of a text's value counts its letters, with its zero.

#include <optional>
#include <span>
#include <string>

#include "platform/base/Inner.h"
#include "platform/include/windef.h"

namespace platform {

struct VersionBlock {
  std::string key;
  std::span<char> value;
  std::span<char> inner;  // the blocks in it

  /// By a path such as "\StringFileInfo\040904E4\CompanyName", without regard to case. Nothing for damaged ones, too.
  PLATFORM_INNER static std::optional<VersionBlock> find(std::span<char> blocks, std::string_view path);
};

/// Changes the texts from wide ones, as files have them, to the code page, each in its place.
PLATFORM_INNER void narrowTexts(std::span<char> blocks);

}  // namespace platform
