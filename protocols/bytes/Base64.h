#pragma once
#include <windows.h>

#include <string>

namespace kiv {

class Base64 {
public:
  /// Without line breaks.
  static std::string encode(const BYTE* bytes, size_t length);
  /// Fills at most `size` bytes and gives their number. Skips what is no Base64; stops behind a group with
  /// padding.
  static size_t decode(const std::string& text, BYTE* buffer, size_t size);
};

}  // namespace kiv
