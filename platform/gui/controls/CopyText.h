#pragma once
#include <string_view>

#include "platform/include/windef.h"

namespace platform {

/// Into a program's buffer, cut when it does not fit. Answers the length.
template <class Size>
LRESULT copyText(std::string_view text, LPSTR buffer, Size size) {
  if (!buffer || size <= 0) return 0;
  size_t copied = text.copy(buffer, static_cast<size_t>(size) - 1);
  buffer[copied] = '\0';
  return static_cast<LRESULT>(copied);
}

}  // namespace platform
