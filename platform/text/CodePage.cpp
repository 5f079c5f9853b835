#include "platform/text/CodePage.h"

#include <algorithm>
#include <array>

namespace platform {
namespace {

using Byte = unsigned char;

constexpr char32_t kUnknown = 0xFFFD;

// Windows-1252 is Latin-1 but for these 32 places. The five it leaves free keep their own number, so that
// every byte survives the way there and back.
constexpr char16_t kFrom80[] =
    u"\u20AC\u0081\u201A\u0192\u201E\u2026\u2020\u2021\u02C6\u2030\u0160\u2039\u0152\u008D\u017D\u008F"
    u"\u0090\u2018\u2019\u201C\u201D\u2022\u2013\u2014\u02DC\u2122\u0161\u203A\u0153\u009D\u017E\u0178";

constexpr char16_t characterOf(Byte byte) {
  return byte >= 0x80 && byte < 0xA0 ? kFrom80[byte - 0x80] : byte;
}

char byteOf(char16_t character) {
  if (character < 0x80 || (character >= 0xA0 && character <= 0xFF)) return static_cast<char>(character);
  const auto* end = kFrom80 + 32;
  const auto* found = std::find(kFrom80, end, character);
  return found == end ? '?' : static_cast<char>(0x80 + (found - kFrom80));
}

constexpr std::array<char, 256> kFolded = [] {
  std::array<char, 256> folded{};
  for (int c = 0; c < 256; ++c) {
    bool latin = (c >= 'A' && c <= 'Z') || (c >= 0xC0 && c <= 0xDE && c != 0xD7);
    bool caron = c == 0x8A || c == 0x8C || c == 0x8E;
    folded[c] = static_cast<char>(latin ? c + 0x20 : caron ? c + 0x10 : c == 0x9F ? 0xFF : c);
  }
  return folded;
}();

// Takes one character off the front: kUnknown for a byte that begins none.
char32_t takeCharacter(std::string_view& utf8) {
  constexpr char32_t kLeast[] = {0, 0, 0x80, 0x800, 0x10000};
  Byte lead = utf8[0];
  size_t length = lead < 0x80 ? 1 : lead < 0xC0 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF8 ? 4 : 0;
  char32_t character = length < 2 ? lead : lead & 0x7F >> length;
  bool valid = length > 0 && length <= utf8.size();
  for (size_t i = 1; valid && i < length; ++i) {
    valid = (utf8[i] & 0xC0) == 0x80;
    character = character << 6 | (utf8[i] & 0x3F);
  }
  valid = valid && character >= kLeast[length] && character <= 0x10FFFF &&
          (character < 0xD800 || character > 0xDFFF);
  utf8.remove_prefix(valid ? length : 1);
  return valid ? character : kUnknown;
}

char32_t takeCharacter(std::u16string_view& text) {
  char32_t first = text[0];
  text.remove_prefix(1);
  if (first < 0xD800 || first > 0xDFFF) return first;
  if (first > 0xDBFF || text.empty() || text[0] < 0xDC00 || text[0] > 0xDFFF) return kUnknown;
  char32_t second = text[0];
  text.remove_prefix(1);
  return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
}

void append(std::u16string& text, char32_t character) {
  if (character < 0x10000) {
    text += static_cast<char16_t>(character);
  } else {
    text += static_cast<char16_t>(0xD7C0 + (character >> 10));
    text += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
  }
}

void append(std::string& utf8, char32_t character) {
  if (character < 0x80) {
    utf8 += static_cast<char>(character);
    return;
  }
  int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  utf8 += static_cast<char>(0xFF00 >> (more + 1) | character >> 6 * more);
  while (more-- > 0) utf8 += static_cast<char>(0x80 | (character >> 6 * more & 0x3F));
}

template <class To, class From>
To convert(From text) {
  To converted;
  converted.reserve(text.size());
  while (!text.empty()) append(converted, takeCharacter(text));
  return converted;
}

}  // namespace

std::u16string toUtf16(std::string_view text) {
  std::u16string wide(text.size(), u'\0');
  std::transform(text.begin(), text.end(), wide.begin(), characterOf);
  return wide;
}
std::string fromUtf16(std::u16string_view text) {
  std::string bytes(text.size(), '\0');
  std::transform(text.begin(), text.end(), bytes.begin(), byteOf);
  return bytes;
}
std::u16string utf8ToUtf16(std::string_view utf8) {
  return convert<std::u16string>(utf8);
}
std::string utf16ToUtf8(std::u16string_view text) {
  return convert<std::string>(text);
}
std::string toUtf8(std::string_view text) {
  return utf16ToUtf8(toUtf16(text));
}
std::string fromUtf8(std::string_view utf8) {
  return fromUtf16(utf8ToUtf16(utf8));
}

char foldCase(char character) {
  return kFolded[static_cast<Byte>(character)];
}
std::string foldCase(std::string_view text) {
  std::string folded(text);
  std::transform(folded.begin(), folded.end(), folded.begin(), [](char c) { return foldCase(c); });
  return folded;
}

}  // namespace platform
