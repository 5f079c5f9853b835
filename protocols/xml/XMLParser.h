#pragma once
#include <exception>
#include <map>
#include <string>
#include <string_view>

struct XML_ParserStruct;

namespace kiv {

/// A text read by expat, piece by piece. What the operations of a derived class raise ends the parse and
/// reaches the caller of `parse`: expat itself is C and must not be unwound.
class XMLParser {
public:
  virtual ~XMLParser() = default;

  /// Takes a whole text; one that breaks off is good as far as it goes. False when it is not well-formed.
  bool parse(std::string_view text);

protected:
  /// No more events come, and the text counts as not well-formed.
  void stop();

  using Attributes = std::map<std::string, std::string>;

  virtual void onStartElement(const std::string& tag, const Attributes& attributes) = 0;
  virtual void onEndElement() {}
  /// The text between two tags may come in several chunks.
  virtual void onCharacterData(std::string_view chunk) = 0;

private:
  struct Callbacks;

  XML_ParserStruct* expat_ = nullptr;
  bool isStopped_ = false;
  std::exception_ptr failure_;
};

}  // namespace kiv
