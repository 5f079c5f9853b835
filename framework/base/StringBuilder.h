#pragma once
// Builds the texts of log lines and exceptions.

#include <windows.h>

#include <concepts>
#include <string>

namespace kiv {

class Data;

inline const char* boolToText(bool value) {
  return value ? "true" : "false";
}

class StringBuilder {
public:
  StringBuilder() = default;
  StringBuilder(std::string text) : text_(std::move(text)) {}
  /// Empty for null.
  StringBuilder(const char* text) : text_(text ? text : "") {}
  StringBuilder(int32_t number, int radix);
  StringBuilder(uint32_t number, int radix);
  /// "0x" and at least 8 digits; empty for null.
  explicit StringBuilder(FARPROC function);
  explicit StringBuilder(std::same_as<bool> auto value) { *this << value; }
  /// Two lower-case hexadecimal digits a byte; empty for null.
  StringBuilder(const unsigned char* bytes, size_t count);
  explicit StringBuilder(const char16_t* text) { *this << text; }

  StringBuilder& operator<<(const std::string& text);
  /// Nothing when null.
  StringBuilder& operator<<(const char* text);
  StringBuilder& operator<<(const char16_t* text);
  StringBuilder& operator<<(const std::u16string& text);
  /// "true" or "false". Only for truth values: nothing else is silently taken for one.
  StringBuilder& operator<<(std::same_as<bool> auto value) { return *this << boolToText(value); }
  /// Numbers are written in decimal, a byte too.
  StringBuilder& operator<<(unsigned char number) { return *this << uint32_t{number}; }
  StringBuilder& operator<<(uint16_t number) { return *this << uint32_t{number}; }
  StringBuilder& operator<<(int32_t number);
  StringBuilder& operator<<(uint32_t number);
  StringBuilder& operator<<(size_t number);
  StringBuilder& operator<<(char) = delete;
  /// The unread bytes, two hexadecimal digits each.
  StringBuilder& operator<<(const Data& data);
  /// "0x" and at least 8 digits; nothing when null.
  StringBuilder& operator<<(const void* address);

  std::string str() const { return text_; }

  static std::string concat(const char* first, const std::string& second) { return first + second; }

private:
  std::string text_;
};

/// Replaces `text` by the bytes as hexadecimal digits, each byte followed by a blank when spaced.
void appendHex(const void* bytes, int count, std::string& text, bool spaced);
std::string toHexString(const void* bytes, int count, bool spaced = false);

/// The last four hexadecimal digits of a text such as "04b8" or "0x04B8". An "x" is skipped with what stands
/// before it; what is no digit counts as 0.
uint16_t hexToUShort(const std::string& text);

/// Through the computer's code page, up to a NUL; empty when the text does not convert.
std::u16string toWideString(const char* characters, size_t count);
std::u16string toWideString(const std::string& text);
std::string toNarrowString(const char16_t* characters, size_t count);
std::string toNarrowString(const std::u16string& text);

}  // namespace kiv
