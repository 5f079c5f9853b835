#include "framework/base/StringBuilder.h"

#include <algorithm>
#include <charconv>

#include "framework/base/Data.h"

namespace kiv {
namespace {

template <class Number>
std::string inRadix(Number number, int radix) {
  char digits[34];  // a sign and 32 binary digits
  return {digits, std::to_chars(digits, std::end(digits), number, radix).ptr};
}

std::string addressText(uintptr_t address) {
  char digits[16];
  std::string text(digits, std::to_chars(digits, std::end(digits), address, 16).ptr);
  return "0x" + std::string(text.size() < 8 ? 8 - text.size() : 0, '0') + text;
}

// Counts up to a NUL.
template <class Character>
int lengthWithin(const Character* characters, size_t count) {
  return static_cast<int>(std::find(characters, characters + count, Character{}) - characters);
}

int digitValue(char c) {
  constexpr std::string_view kDigits = "0123456789abcdef";
  size_t value = kDigits.find(c >= 'A' && c <= 'F' ? static_cast<char>(c - 'A' + 'a') : c);
  return value == kDigits.npos ? 0 : static_cast<int>(value);
}

}  // namespace

StringBuilder::StringBuilder(int32_t number, int radix) : text_(inRadix(number, radix)) {}
StringBuilder::StringBuilder(uint32_t number, int radix) : text_(inRadix(number, radix)) {}

StringBuilder::StringBuilder(FARPROC function)
    : text_(function ? addressText(reinterpret_cast<uintptr_t>(function)) : "") {}

StringBuilder::StringBuilder(const unsigned char* bytes, size_t count)
    : text_(toHexString(bytes, static_cast<int>(count))) {}

StringBuilder& StringBuilder::operator<<(const std::string& text) {
  text_ += text;
  return *this;
}

StringBuilder& StringBuilder::operator<<(const char* text) {
  if (text) text_ += text;
  return *this;
}

StringBuilder& StringBuilder::operator<<(const char16_t* text) {
  return text ? *this << std::u16string(text) : *this;
}

StringBuilder& StringBuilder::operator<<(const std::u16string& text) {
  return *this << toNarrowString(text);
}
StringBuilder& StringBuilder::operator<<(int32_t number) {
  return *this << std::to_string(number);
}
StringBuilder& StringBuilder::operator<<(uint32_t number) {
  return *this << std::to_string(number);
}
StringBuilder& StringBuilder::operator<<(size_t number) {
  return *this << std::to_string(number);
}

StringBuilder& StringBuilder::operator<<(const void* address) {
  return address ? *this << addressText(reinterpret_cast<uintptr_t>(address)) : *this;
}

StringBuilder& StringBuilder::operator<<(const Data& data) {
  return *this << toHexString(data.data(), static_cast<int>(data.size()));
}

void appendHex(const void* bytes, int count, std::string& text, bool spaced) {
  text.clear();
  if (!bytes || count <= 0) return;
  text.reserve(static_cast<size_t>(count) * (spaced ? 3 : 2));
  for (auto at = static_cast<const unsigned char*>(bytes), end = at + count; at != end; ++at) {
    text += "0123456789abcdef"[*at >> 4];
    text += "0123456789abcdef"[*at & 15];
    if (spaced) text += ' ';
  }
}

std::string toHexString(const void* bytes, int count, bool spaced) {
  std::string text;
  appendHex(bytes, count, text, spaced);
  return text;
}

uint16_t hexToUShort(const std::string& text) {
  uint16_t value = 0;
  for (size_t i = text.find('x') + 1; i < text.size(); ++i)
    value = static_cast<uint16_t>(value * 16 + digitValue(text[i]));
  return value;
}

std::u16string toWideString(const char* characters, size_t count) {
  int length = characters ? lengthWithin(characters, count) : 0;
  std::u16string wide(length, u'\0');
  if (length > 0) wide.resize(MultiByteToWideChar(CP_ACP, 0, characters, length, wide.data(), length));
  return wide;
}

std::u16string toWideString(const std::string& text) {
  return toWideString(text.data(), text.size());
}

std::string toNarrowString(const char16_t* characters, size_t count) {
  int length = characters ? lengthWithin(characters, count) : 0;
  if (length == 0) return "";
  BOOL lost = FALSE;
  int size = WideCharToMultiByte(CP_ACP, 0, characters, length, nullptr, 0, nullptr, &lost);
  std::string narrow(size, '\0');
  size = WideCharToMultiByte(CP_ACP, 0, characters, length, narrow.data(), size, nullptr, &lost);
  return lost ? "" : narrow.substr(0, size);
}

std::string toNarrowString(const std::u16string& text) {
  return toNarrowString(text.data(), text.size());
}

}  // namespace kiv
