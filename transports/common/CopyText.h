#pragma once
#include <windows.h>

#include <cstring>
#include <string_view>

namespace kiv {

/// What a plug-in tells about itself: copies the text with its NUL, or answers 122. `needed` is its size in any case.
inline int copyText(std::string_view text, char* buffer, DWORD size, DWORD* needed) {
  *needed = static_cast<DWORD>(text.size() + 1);
  if (size < *needed) return ERROR_INSUFFICIENT_BUFFER;
  memcpy(buffer, text.data(), *needed);
  return ERROR_SUCCESS;
}

}  // namespace kiv
