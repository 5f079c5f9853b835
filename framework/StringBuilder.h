#pragma once
// Builds the texts of log lines and exceptions.

#include <windows.h>

#include <string>
#include <string_view>

namespace kiv {

class StringBuilder {
public:
  StringBuilder() = default;
  StringBuilder(std::string text) : text_(std::move(text)) {}
  StringBuilder(const char* text) : text_(text) {}
  StringBuilder(int32_t number, int radix);
  StringBuilder(uint32_t number, int radix);
  /// "0x" and at least 8 digits; empty for null.
  explicit StringBuilder(FARPROC function);
  /// Two lower-case hexadecimal digits a byte.
  StringBuilder(const unsigned char* bytes, size_t count);

  StringBuilder& operator<<(const std::string& text);
  /// Nothing when null.
  StringBuilder& operator<<(const char* text);
  StringBuilder& operator<<(bool value);
  StringBuilder& operator<<(unsigned char number);
  StringBuilder& operator<<(int32_t number);
  StringBuilder& operator<<(uint32_t number);
  StringBuilder& operator<<(const void* address);

  std::string str() const { return text_; }

  static std::string concat(const char* first, const std::string& second) { return first + second; }

private:
  std::string text_;
};

/// Replaces `text` by the bytes as hexadecimal digits, each byte followed by a blank when spaced.
void appendHex(const void* bytes, int count, std::string& text, bool spaced);
std::string toHexString(const void* bytes, int count, bool spaced = false);

/// Through the computer's code page, up to a NUL; empty when it does not convert.
std::u16string toWideString(const char* characters, size_t count);
std::u16string toWideString(const std::string& text);
std::string toNarrowString(const std::u16string& text);

}  // namespace kiv
