#include "setup/coinstaller/Text.h"

#include <cstdarg>
#include <cstdio>
#include <limits>

namespace kiv {

HRESULT formatText(std::string& text, size_t size, const char* format, ...) {
  if (size == 0 || size > static_cast<size_t>(std::numeric_limits<int>::max())) return E_INVALIDARG;
  std::string buffer(size, '\0');
  va_list arguments;
  va_start(arguments, format);
  int length = vsnprintf(buffer.data(), size, format, arguments);
  va_end(arguments);
  text = buffer.c_str();
  return length >= 0 && static_cast<size_t>(length) < size ? S_OK : STRSAFE_E_INSUFFICIENT_BUFFER;
}

}  // namespace kiv
