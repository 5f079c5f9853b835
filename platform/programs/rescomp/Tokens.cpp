/*
 * Cuts a whole script into tokens up front and then hands them out in order. The Tokens
 * constructor runs Lexer up to the end token, which stays in the list as its last entry, so there
 * is always a token to look at. Parsers test with nextIs and move on with take, takes, expect or
 * text; the last two fail on a mismatch.
 */
#include "platform/programs/rescomp/Tokens.h"

#include <cctype>
#include <cstdlib>
#include <utility>

#include "platform/text/CodePage.h"

namespace rescomp {
namespace {

bool isWordLetter(char c) {
  return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '.';
}

class Lexer {
public:
  explicit Lexer(std::string_view source) : rest_(source) {}

  Token next() {
    skipBlanks();
    Token token{.place = file_ + ':' + std::to_string(line_)};
    if (rest_.empty()) return token;
    token.isWide = rest_.starts_with("L\"");
    if (token.isWide) rest_.remove_prefix(1);
    if (rest_[0] == '"') {
      readText(token);
    } else if (isWordLetter(rest_[0])) {
      token.word = takeWhile(isWordLetter);
      readNumber(token);
    } else {
      token.kind = Token::kSign;
      // Any other character is a token by itself, so -1 arrives as a sign and a number.
      token.word = take();
    }
    return token;
  }

private:
  char take() {
    char c = rest_[0];
    if (c == '\n') ++line_;
    rest_.remove_prefix(1);
    return c;
  }
  template <class Test>
  std::string takeWhile(Test test) {
    std::string taken;
    while (!rest_.empty() && test(rest_[0])) taken += take();
    return taken;
  }

  // The preprocessor says where its lines come from: # 12 "ports.rc"
  void skipBlanks() {
    for (;;) {
      takeWhile([](char c) { return std::isspace(static_cast<unsigned char>(c)); });
      if (!rest_.starts_with('#')) return;
      std::string line = takeWhile([](char c) { return c != '\n'; });
      size_t name = line.find('"');
      if (name == line.npos) continue;
      file_ = line.substr(name + 1, line.rfind('"') - name - 1);
      // The newline that ends this line is still unread and will add one: # 12 gives 11 here and
      // 12 for the line after it.
      line_ = std::atoi(line.c_str() + 1) - 1;
    }
  }

  static void readNumber(Token& token) {
    char* end = nullptr;
    auto number = std::strtoull(token.word.c_str(), &end, 0);
    token.isLong = *end == 'L' || *end == 'l';
    // Base 0 reads 0x1F as hexadecimal and 010 as octal. In 2L the end points at the L, so the
    // character after it must close the word; 12ab stays a word.
    bool isNumber = std::isdigit(static_cast<unsigned char>(token.word[0])) && end[token.isLong] == '\0';
    token.kind = isNumber ? Token::kNumber : Token::kWord;
    token.number = isNumber ? static_cast<uint32_t>(number) : 0;
  }

  // Two quotes in a text are one of its own.
  void readText(Token& token) {
    token.kind = Token::kText;
    std::string plain;  // until the next escape
    // Converts whole runs, so that no UTF-8 sequence is split. A run goes out before each escape
    // to keep the order.
    auto flush = [&] { token.text += platform::utf8ToUtf16(std::exchange(plain, {})); };
    for (take();;) {
      if (rest_.empty() || rest_[0] == '\n') throw Fault{token.place, "this text does not end on its line"};
      char c = take();
      token.word += c;
      if (c == '"') {
        if (!rest_.starts_with('"')) break;
        plain += take();
      } else if (c == '\\' && !rest_.empty()) {
        flush();
        token.text += platform::toUtf16(std::string(1, readEscape()));
      } else {
        plain += c;
      }
    }
    flush();
    token.word.pop_back();
  }

  char readEscape() {
    char c = take();
    if (c == 'n') return '\n';
    if (c == 'r') return '\r';
    if (c == 't') return '\t';
    const bool isHex = c == 'x' || c == 'X';
    if (!isHex && (c < '0' || c > '7')) return c;
    // The first octal digit is already taken. At most two hexadecimal or three octal digits count:
    // \x41 and \101 both give A.
    std::string digits(isHex ? 0 : 1, c);
    while (digits.size() < (isHex ? 2u : 3u) && !rest_.empty() &&
           (isHex ? std::isxdigit(static_cast<unsigned char>(rest_[0])) : rest_[0] >= '0' && rest_[0] <= '7'))
      digits += take();
    return static_cast<char>(std::strtoul(digits.c_str(), nullptr, isHex ? 16 : 8));
  }

  std::string_view rest_;
  std::string file_ = "script";
  int line_ = 1;
};

}  // namespace

Tokens::Tokens(std::string_view source) {
  Lexer lexer(source);
  do tokens_.push_back(lexer.next());
  while (tokens_.back().kind != Token::kEnd);
}

bool Tokens::nextIs(std::string_view word, size_t ahead) const {
  const Token& token = next(ahead);
  if (token.kind == Token::kText) return false;
  if (token.word == "{") return word == "BEGIN";
  if (token.word == "}") return word == "END";
  // Only the script's word is raised to capitals, so callers must pass capitals.
  return std::ranges::equal(token.word, word, {}, [](unsigned char c) { return std::toupper(c); });
}

Token Tokens::take() {
  Token token = next();
  // The end is not passed: taking it again gives it again.
  if (!atEnd()) ++at_;
  return token;
}

bool Tokens::takes(std::string_view word) {
  if (!nextIs(word)) return false;
  take();
  return true;
}

void Tokens::expect(std::string_view word) {
  if (!takes(word)) failExpecting(word);
}

void Tokens::failExpecting(std::string_view what) const {
  fail("expected " + std::string(what) + " before " + (atEnd() ? "the end" : '"' + next().word + '"'));
}

std::u16string Tokens::text() {
  if (next().kind != Token::kText) failExpecting("a text");
  // Adjacent texts are joined, so a long one can be split over several lines.
  std::u16string text;
  while (next().kind == Token::kText) text += take().text;
  return text;
}

}  // namespace rescomp
