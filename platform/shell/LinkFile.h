#pragma once
// What stands in a .lnk file, numbers little-endian:
//
//   header 76    size 0x4C, the class's id, flags (4), 0 (32), the icon's index (4), show 1 (4), 0 (12)
//   target       if flag 0x02: size (4), 0x1C (4), 1 (4), where the drive is (4), where the path is (4), 0 (4), where
//                its end is (4), the drive: 0x11 (4), 3 (4), 0 (4), 0x10 (4), NUL; the path, NUL, its empty end, NUL
//   description  if flag 0x04: length (2), text
//   folder       if flag 0x10: length (2), text
//   arguments    if flag 0x20: length (2), text
//   icon         if flag 0x40: length (2), text
//   end          0 (4)
//
// Texts are in the computer's code page. Links with more in them come from elsewhere and are refused.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/Inner.h"

namespace platform {

struct PLATFORM_INNER LinkFile {
  std::string path;
  std::string description;
  std::string folder;
  std::string arguments;
  std::string icon;
  int32_t iconIndex = 0;

  /// Nothing for bytes that are no such file.
  static std::optional<LinkFile> parse(std::string_view bytes);
  std::string bytes() const;

  bool operator==(const LinkFile&) const = default;
};

}  // namespace platform
