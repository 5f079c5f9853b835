#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace rescomp {

/// What is wrong with a script. The program says it as "FILE:LINE: SENTENCE" and writes nothing.
struct Fault {
  std::string place;
  std::string sentence;
};

struct Token {
  enum Kind : uint8_t { kWord, kNumber, kText, kSign, kEnd };
  Kind kind = kEnd;
  std::string word = {};     // as written; of a text all but its quotes
  std::u16string text = {};  // what a text says, its escapes resolved
  bool isWide = false;       // L"text"
  bool isLong = false;       // 1L
  uint32_t number = 0;
  std::string place = {};  // "file:line"
};

/// A script behind the preprocessor, word by word. Words of the language may have any capitals, and { } stand for BEGIN
/// and END.
class Tokens {
public:
  explicit Tokens(std::string_view source);

  const Token& next(size_t ahead = 0) const { return tokens_[std::min(at_ + ahead, tokens_.size() - 1)]; }
  bool atEnd() const { return next().kind == Token::kEnd; }
  bool nextIs(std::string_view word, size_t ahead = 0) const;
  Token take();
  /// Takes the word if it comes next.
  bool takes(std::string_view word);
  void expect(std::string_view word);

  std::u16string text();

  /// Fails because something else comes next.
  [[noreturn]] void failExpecting(std::string_view what) const;
  [[noreturn]] void fail(const std::string& sentence) const { throw Fault{next().place, sentence}; }

private:
  std::vector<Token> tokens_;
  size_t at_ = 0;
};

}  // namespace rescomp
