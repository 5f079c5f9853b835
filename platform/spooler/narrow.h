#pragma once
#include "platform/text/CodePage.h"

namespace platform {

/// A text that a caller gives; null is as good as an empty one.
inline std::string narrow(LPCWSTR text) {
  return text ? fromUtf16(text) : std::string();
}

}  // namespace platform
