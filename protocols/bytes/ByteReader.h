#pragma once
#include <string_view>

#include "framework/base/Data.h"

namespace kiv {

/// The unread bytes as a text; the buffer must outlive it and stay as it is.
inline std::string_view textOf(const Data& data) {
  return {reinterpret_cast<const char*>(data.data()), data.size()};
}

/// Looks at bytes that came from outside. What lies beyond their end is 0 and begins with nothing.
class ByteReader {
public:
  explicit ByteReader(const Data& data) : bytes_(textOf(data)) {}

  size_t size() const { return bytes_.size(); }
  bool beginsWith(std::string_view prefix) const { return bytes_.starts_with(prefix); }
  BYTE byte(size_t at) const { return at < bytes_.size() ? static_cast<BYTE>(bytes_[at]) : 0; }
  /// Low byte first.
  WORD little16(size_t at) const { return static_cast<WORD>(byte(at) | byte(at + 1) << 8); }
  /// High byte first.
  WORD big16(size_t at) const { return static_cast<WORD>(byte(at) << 8 | byte(at + 1)); }
  DWORD big32(size_t at) const { return DWORD{big16(at)} << 16 | big16(at + 2); }
  std::string_view part(size_t at, size_t count) const {
    return at < bytes_.size() ? bytes_.substr(at, count) : std::string_view();
  }

private:
  std::string_view bytes_;
};

}  // namespace kiv
