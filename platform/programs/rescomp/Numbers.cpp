#include "platform/programs/rescomp/Numbers.h"

#include <commctrl.h>
#include <winuser.h>
#include <winver.h>

#include <algorithm>

namespace rescomp {

static constexpr struct Constant {
  std::string_view name;
  uint32_t value;
} kConstants[] = {
#include "constants.inc"
};

const uint32_t* findConstant(std::string_view name) {
  auto found = std::ranges::find(kConstants, name, &Constant::name);
  return found == std::end(kConstants) ? nullptr : &found->value;
}

static uint32_t takeTerm(Tokens& tokens) {
  if (tokens.takes("-")) return 0 - takeTerm(tokens);
  if (tokens.takes("~")) return ~takeTerm(tokens);
  if (tokens.takes("(")) {
    uint32_t value = takeNumber(tokens);
    tokens.expect(")");
    return value;
  }
  const Token& token = tokens.next();
  const uint32_t* constant = token.kind == Token::kWord ? findConstant(token.word) : nullptr;
  if (token.kind == Token::kWord && !constant) tokens.fail(token.word + " is no known constant");
  if (token.kind != Token::kNumber && !constant) tokens.failExpecting("a number");
  return constant ? tokens.take(), *constant : tokens.take().number;
}

uint32_t takeNumber(Tokens& tokens) {
  for (uint32_t value = takeTerm(tokens);;) {
    if (tokens.takes("|"))
      value |= takeTerm(tokens);
    else if (tokens.takes("+"))
      value += takeTerm(tokens);
    else if (tokens.takes("-"))
      value -= takeTerm(tokens);
    else
      return value;
  }
}

uint32_t takeStyle(Tokens& tokens, uint32_t given) {
  do
    if (tokens.takes("NOT"))
      given &= ~takeTerm(tokens);
    else
      given |= takeTerm(tokens);
  while (tokens.takes("|"));
  return given;
}

}  // namespace rescomp
