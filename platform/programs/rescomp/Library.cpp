#include "platform/programs/rescomp/Library.h"

#include "platform/programs/rescomp/Numbers.h"
#include "platform/programs/rescomp/Statements.h"
#include "platform/text/CodePage.h"

namespace rescomp {
namespace {

constexpr struct {
  std::string_view word;
  WORD type;
  std::string (*take)(Tokens& tokens);
} kTypes[] = {
    {"DIALOG", 5, takeDialog},
    {"RCDATA", 10, takeData},
    {"VERSIONINFO", 16, takeVersion},
};

/// 1 TO 546, or one number.
struct Series {
  WORD first;
  WORD last;

  explicit Series(Tokens& tokens)
      : first(takeId(tokens)), last(tokens.takes("TO") ? takeId(tokens) : first) {}
  static WORD takeId(Tokens& tokens) { return static_cast<WORD>(takeNumber(tokens)); }
};

platform::ResourceName takeName(Tokens& tokens) {
  const Token& token = tokens.next();
  if (token.kind == Token::kNumber || findConstant(token.word)) return static_cast<WORD>(takeNumber(tokens));
  if (token.kind == Token::kSign || token.kind == Token::kEnd)
    tokens.fail("expected a name before \"" + token.word + '"');
  return tokens.take().word.c_str();
}

std::string toText(const platform::ResourceName& name) {
  return name.number() ? std::to_string(*name.number()) : *name.text();
}

}  // namespace

void Library::read(std::string_view script) {
  for (Tokens tokens(script); !tokens.atEnd();)
    tokens.takes("STRINGTABLE") ? readStrings(tokens) : readResource(tokens);
}

const platform::ResourceFile& Library::finish() {
  for (auto& fill : series_) fill();
  series_.clear();
  return file_;
}

void Library::add(const std::string& place, const Name& type, const Name& name, std::string data) {
  if (!file_.add(type, name, std::move(data))) throw Fault{place, toText(name) + " is there twice"};
}

void Library::readStrings(Tokens& tokens) {
  for (tokens.expect("BEGIN"); !tokens.takes("END");) {
    const std::string place = tokens.next().place;
    const Series ids(tokens);
    tokens.takes(",");
    std::u16string text = tokens.text();
    if (ids.first == ids.last) {
      if (!file_.addString(ids.first, text))
        throw Fault{place, "string " + std::to_string(ids.first) + " is there twice"};
      continue;
    }
    series_.push_back([this, ids, text = text + u' '] {
      for (int id = ids.first; id <= ids.last; ++id)
        file_.addString(static_cast<WORD>(id), text + platform::toUtf16(std::to_string(id)));
    });
  }
}

void Library::readResource(Tokens& tokens) {
  const std::string place = tokens.next().place;
  const Name name = takeName(tokens);
  for (auto& known : kTypes)
    if (tokens.takes(known.word)) return add(place, known.type, name, known.take(tokens));
  const Name type = takeName(tokens);
  if (!tokens.nextIs("BEGIN")) tokens.fail("rescomp cannot make a " + toText(type) + " from this");
  add(place, type, name, takeData(tokens));
}

}  // namespace rescomp
