#include "protocols/bytes/Base64.h"

#include <algorithm>
#include <string_view>

namespace kiv {

constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Base64::encode(const BYTE* bytes, size_t length) {
  std::string text;
  for (size_t at = 0; at < length; at += 3) {
    size_t count = std::min<size_t>(length - at, 3);
    DWORD group = 0;
    for (size_t i = 0; i < 3; ++i) group = group << 8 | (i < count ? bytes[at + i] : 0);
    for (size_t i = 0; i < 4; ++i) text += i <= count ? kAlphabet[group >> (18 - 6 * i) & 63] : '=';
  }
  return text;
}

size_t Base64::decode(const std::string& text, BYTE* buffer, size_t size) {
  DWORD group = 0;
  int values = 0, padding = 0;
  size_t written = 0;
  for (char c : text) {
    size_t value = kAlphabet.find(c);
    if (c != '=' && value == kAlphabet.npos) continue;
    padding += c == '=';
    group = group << 6 | (c == '=' ? 0 : static_cast<DWORD>(value));
    if (++values < 4) continue;
    for (int i = 0; i < 3 - padding && written < size; ++i) buffer[written++] = group >> (16 - 8 * i) & 0xFF;
    if (padding > 0 || written == size) break;
    values = 0;
  }
  return written;
}

}  // namespace kiv
