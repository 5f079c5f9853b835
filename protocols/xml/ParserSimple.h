#pragma once
#include "protocols/xml/XMLParser.h"

namespace kiv {

/// A settings text, a sequence of elements with one value each: <a>1</a><b>2</b>. Of a name that occurs twice
/// the first value stays, and of a value that the parser delivers in pieces the first piece.
class ParserSimple : private XMLParser {
public:
  /// What is not well-formed ends the text.
  explicit ParserSimple(const std::string& text);

  /// False, and `value` untouched, when there is no such name.
  bool lookup(const std::string& name, std::string& value) const;

private:
  void onStartElement(const std::string& name, const Attributes&) override { name_ = name; }
  void onCharacterData(std::string_view chunk) override { values_.emplace(name_, chunk); }

  std::map<std::string, std::string> values_;
  std::string name_;
};

}  // namespace kiv
