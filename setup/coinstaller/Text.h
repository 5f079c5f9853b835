#pragma once
#include <windows.h>

#include <string>

namespace kiv {

constexpr HRESULT STRSAFE_E_INSUFFICIENT_BUFFER = HRESULT_FROM_WIN32(ERROR_INSUFFICIENT_BUFFER);

/// The room for a path, its end included, as the system's own calls have it.
constexpr size_t kPathSize = MAX_PATH;

/// Formats like printf into at most `size` characters, an end included that std::string does not count. What does not
/// fit is cut off, and the answer tells. E_INVALIDARG for a size of 0 or more than an int holds: `text` is as it was.
HRESULT formatText(std::string& text, size_t size, const char* format, ...)
    __attribute__((format(printf, 3, 4)));

}  // namespace kiv
