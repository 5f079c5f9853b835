/*
 * Translates between bytes and readable text, such as A5 00*3 'text'. wordsOf splits a text into
 * words with their repeat counts, and once turns a word into its bytes; bytesOf joins these, while
 * fits compares them with given bytes from the front. The other functions write and read hex
 * digits, build a button's report and convert numbers in big-endian order. Malformed words throw
 * std::invalid_argument.
 */
#include "platform/computer/Bytes.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>
#include <vector>

namespace platform {
namespace {

struct Word {
  std::string text;
  size_t times = 1;
};

/// Separated by blanks; a text in quotes may hold some.
std::vector<Word> wordsOf(std::string_view text) {
  std::vector<Word> words;
  while (!(text = text.substr(std::min(text.find_first_not_of(' '), text.size()))).empty()) {
    // Where the closing quote is, or 0 for a word without quotes. The search for the next blank
    // starts there, so blanks inside quotes do not end the word.
    size_t quoted = text[0] == '\'' ? text.find('\'', 1) : 0;
    if (quoted == std::string_view::npos) throw std::invalid_argument("a text without its end");
    size_t end = std::min(text.find(' ', quoted), text.size());
    Word word{std::string(text.substr(0, end))};
    size_t star = word.text.rfind('*');
    // A star counts as "times" behind the closing quote and not at the very start: 'a b'*3 is the
    // text a b three times, 'a*b' is plain text, and a lone * stays a word for fits.
    if (star != std::string::npos && star > quoted && star > 0) {
      word.times = std::stoul(word.text.substr(star + 1));
      word.text.resize(star);
    }
    words.push_back(std::move(word));
    text.remove_prefix(end);
  }
  return words;
}

std::string once(const std::string& word, const ByNames& named) {
  if (word[0] == '\'') return word.substr(1, word.size() - 2);
  uint8_t byte = 0;
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), byte, 16);
  // Both digits must be used up: 5 and 5G are no bytes and go to `named`.
  if (word.size() == 2 && error == std::errc() && end == word.data() + 2) return {static_cast<char>(byte)};
  if (named) return named(word);
  throw std::invalid_argument("\"" + word + "\" is no byte: they look like A5 00 'text'");
}

}  // namespace

std::string bytesOf(std::string_view text, const ByNames& named) {
  std::string bytes;
  for (const Word& word : wordsOf(text))
    for (size_t i = 0; i < word.times; ++i) bytes += once(word.text, named);
  return bytes;
}

bool fits(std::string_view pattern, std::string_view bytes) {
  for (const Word& word : wordsOf(pattern)) {
    // Matches whatever is left, even nothing; words after it are not looked at.
    if (word.text == "*") return true;
    for (size_t i = 0; i < word.times; ++i) {
      // Takes one byte as it is. If none is left, `expected` is empty and the match fails: A5 ..
      // fits A5 00 but not A5 alone.
      std::string expected = word.text == ".." ? std::string(bytes.substr(0, 1)) : once(word.text, nullptr);
      if (expected.empty() || !bytes.starts_with(expected)) return false;
      bytes.remove_prefix(expected.size());
    }
  }
  return bytes.empty();
}

std::string hex(std::string_view bytes) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  // Two digits a byte and a blank between bytes: 2 bytes take 5 characters. Without the case for
  // none, 0 * 3 - 1 would wrap around to a huge size.
  std::string text(bytes.empty() ? 0 : bytes.size() * 3 - 1, ' ');
  for (size_t i = 0; i < bytes.size(); ++i) {
    text[3 * i] = kDigits[static_cast<uint8_t>(bytes[i]) >> 4];
    text[3 * i + 1] = kDigits[bytes[i] & 15];
  }
  return text;
}

std::string plainHex(std::string_view bytes) {
  std::string text = hex(bytes);
  std::erase(text, ' ');
  return text;
}

std::string fromPlainHex(std::string_view text) {
  std::string bytes;
  for (size_t i = 0; i < text.size(); i += 2) bytes += bytesOf(text.substr(i, 2));
  return bytes;
}

std::string buttonReport(const std::string& button) {
  std::string code = bytesOf(button);
  if (code.size() != 1) throw std::invalid_argument("a button is a byte: 02");
  // Eight bytes: 02 gives 01 02 and six zeros.
  return '\1' + code + std::string(6, '\0');
}

// Writes the lowest `size` bytes, highest first: 0x1234 in 2 bytes is 12 34, and in 1 byte just
// 34.
std::string bigEndian(size_t number, int size) {
  std::string bytes;
  while (size--) bytes += static_cast<char>(number >> 8 * size & 0xFF);
  return bytes;
}

size_t fromBigEndian(std::string_view bytes) {
  size_t number = 0;
  // Without the cast a byte from 80 up could be sign-extended and overwrite the higher bits.
  for (char byte : bytes) number = number << 8 | static_cast<uint8_t>(byte);
  return number;
}

}  // namespace platform
