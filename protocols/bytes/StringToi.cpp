#include "protocols/bytes/StringToi.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "framework/base/Exception.h"

namespace kiv {

int StringToi(const std::string& text) {
  using Limits = std::numeric_limits<int>;
  bool isHex = text.starts_with('#');
  const char* digits = text.c_str() + (isHex || text.starts_with('0') ? 1 : 0);
  char* end;
  long long number = std::strtoll(digits, &end, isHex ? 16 : 0);
  if (*end) throw Win32Exception("StringToi: illegal format: " + text, 0);
  return static_cast<int>(std::clamp<long long>(number, Limits::min(), Limits::max()));
}

}  // namespace kiv
