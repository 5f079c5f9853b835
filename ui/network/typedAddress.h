#pragma once
#include <windows.h>

#include <charconv>
#include <optional>
#include <string>

namespace kiv {

/// Four decimal numbers with dots between them. The sockets' own reader takes far more: "1.2.3", and "010" for 8.
inline std::optional<DWORD> parseTypedAddress(const std::string& text) {
  DWORD address = 0;
  const char* next = text.c_str();
  for (char separator : {'.', '.', '.', '\0'}) {
    BYTE number;
    const auto [end, error] = std::from_chars(next, text.c_str() + text.size(), number);
    if (error != std::errc() || *end != separator) return std::nullopt;
    address = address << 8 | number;
    next = end + 1;
  }
  return address;
}

}  // namespace kiv
