#pragma once
#include <cctype>
#include <string>

namespace kiv {

/// Takes a file of records apart: white space separates them, and only a blank inside a value belongs to it. A record
/// of more than 1023 characters is skipped whole.
class RecordReader {
public:
  static constexpr size_t kLongest = 1023;

  /// False at the end. `read` fills a block of bytes and answers how many there were; it is not asked again behind a 0.
  template <class Read>
  bool next(std::string& record, Read&& read) {
    for (;;) {
      const size_t length = readWord(record, read);
      if (length == 0) return false;
      if (length <= kLongest) return true;
    }
  }

private:
  /// Keeps no more of it than a record can have.
  template <class Read>
  size_t readWord(std::string& word, Read& read) {
    word.clear();
    size_t length = 0;
    bool isEndTag = false, isInValue = false;
    for (char c, last = 0; getCharacter(c, read); last = c) {
      if (std::isspace(static_cast<unsigned char>(c)) && !(c == ' ' && isInValue)) {
        if (length > 0) break;
        continue;
      }
      if (last == '<') isEndTag = c == '/';
      if (c == '<') isInValue = false;
      if (c == '>') isInValue = !isEndTag;
      if (++length <= kLongest) word += c;
    }
    return length;
  }

  template <class Read>
  bool getCharacter(char& character, Read& read) {
    if (at_ == size_) {
      if (isAtEnd_) return false;
      at_ = 0;
      size_ = read(block_, sizeof block_);
      isAtEnd_ = size_ == 0;
      if (isAtEnd_) return false;
    }
    character = block_[at_++];
    return true;
  }

  char block_[4096];
  size_t at_ = 0, size_ = 0;
  bool isAtEnd_ = false;
};

}  // namespace kiv
