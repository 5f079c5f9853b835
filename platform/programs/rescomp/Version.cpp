#include <winver.h>

#include <algorithm>

#include "platform/programs/rescomp/Bytes.h"
#include "platform/programs/rescomp/Numbers.h"
#include "platform/programs/rescomp/Statements.h"
#include "platform/text/CodePage.h"

namespace rescomp {
namespace {

/// See platform/modules/VersionBlock.h. `length` is the value's as the block tells it.
std::string makeBlock(std::u16string_view key, bool isText, size_t length, const std::string& value,
                      const std::string& inner) {
  Bytes block;
  for (WORD part : {WORD{0}, static_cast<WORD>(length), WORD{isText}}) block.add(part);
  block.addWide(key);
  block.align(4);
  block += value;
  block.align(4);
  block += inner;
  auto size = static_cast<WORD>(block.size());
  block.replace(0, sizeof size, reinterpret_cast<const char*>(&size), sizeof size);
  block.align(4);
  return block;
}

std::string takeValue(Tokens& tokens) {
  std::u16string key = tokens.text();
  tokens.expect(",");
  Bytes value;
  if (tokens.next().kind == Token::kText) {
    value.addWide(tokens.text());
    return makeBlock(key, true, value.size() / sizeof(WCHAR), value, "");
  }
  do value.add(static_cast<WORD>(takeNumber(tokens)));
  while (tokens.takes(","));
  return makeBlock(key, false, value.size(), value, "");
}

std::string takeBlocks(Tokens& tokens) {
  std::string blocks;
  for (tokens.expect("BEGIN"); !tokens.takes("END");) {
    if (tokens.takes("VALUE")) {
      blocks += takeValue(tokens);
    } else {
      tokens.expect("BLOCK");
      std::u16string key = tokens.text();
      blocks += makeBlock(key, true, 0, "", takeBlocks(tokens));
    }
  }
  return blocks;
}

/// 1, 2, 3, 4
void takeVersion(Tokens& tokens, DWORD& high, DWORD& low) {
  WORD parts[4] = {};
  for (WORD& part : parts) {
    part = static_cast<WORD>(takeNumber(tokens));
    if (!tokens.takes(",")) break;
  }
  high = static_cast<DWORD>(MAKELONG(parts[1], parts[0]));
  low = static_cast<DWORD>(MAKELONG(parts[3], parts[2]));
}

}  // namespace

std::string takeVersion(Tokens& tokens) {
  VS_FIXEDFILEINFO version{};
  version.dwSignature = 0xFEEF04BD;
  version.dwStrucVersion = 0x10000;
  const struct {
    std::string_view word;
    DWORD& value;
  } numbers[] = {{"FILEFLAGSMASK", version.dwFileFlagsMask},
                 {"FILEFLAGS", version.dwFileFlags},
                 {"FILEOS", version.dwFileOS},
                 {"FILETYPE", version.dwFileType},
                 {"FILESUBTYPE", version.dwFileSubtype}};
  while (!tokens.nextIs("BEGIN")) {
    if (tokens.takes("FILEVERSION")) {
      takeVersion(tokens, version.dwFileVersionMS, version.dwFileVersionLS);
    } else if (tokens.takes("PRODUCTVERSION")) {
      takeVersion(tokens, version.dwProductVersionMS, version.dwProductVersionLS);
    } else {
      auto known = std::ranges::find_if(numbers, [&](auto& number) { return tokens.takes(number.word); });
      if (known == std::end(numbers)) tokens.fail("a version knows no \"" + tokens.next().word + '"');
      known->value = takeNumber(tokens);
    }
  }
  Bytes value;
  value.add(version);
  return makeBlock(u"VS_VERSION_INFO", false, value.size(), value, takeBlocks(tokens));
}

}  // namespace rescomp
