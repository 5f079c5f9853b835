#include "platform/programs/rescomp/Bytes.h"
#include "platform/programs/rescomp/Numbers.h"
#include "platform/programs/rescomp/Statements.h"
#include "platform/text/CodePage.h"

namespace rescomp {

std::string takeData(Tokens& tokens) {
  Bytes data;
  tokens.expect("BEGIN");
  while (!tokens.takes("END")) {
    const bool isText = tokens.next().kind == Token::kText;
    const bool isWide = tokens.next().isWide, isLong = tokens.next().isLong;
    if (isText && isWide) {
      std::u16string text = tokens.take().text;
      data.append(reinterpret_cast<const char*>(text.data()), text.size() * sizeof text[0]);
    } else if (isText) {
      data += platform::fromUtf16(tokens.take().text);
    } else if (uint32_t number = takeNumber(tokens); isLong) {
      data.add(number);
    } else {
      data.add(static_cast<uint16_t>(number));
    }
    tokens.takes(",");
  }
  return data;
}

}  // namespace rescomp
