#pragma once
#include <vector>

#include "protocols/xml/MapElem.h"
#include "protocols/xml/XMLParser.h"

namespace kiv {

/// Reads one message of a scanner's object store into a map:
///
///   response or exception   "messageType", "requestID" and the element inside as "result"
///   method (an event)       "messageType", "systemRule" (its name), "requestID" and each argument by its
///                           name: the element inside, or the text
///
/// Scanners' tags are told apart by their first two letters. An IntegerElem that is no number raises the
/// Win32Exception of StringToi; a message of more than 64 levels counts as not well-formed.
class XMLMessageReader : private XMLParser {
public:
  /// False when the text is not well-formed: the root is then what was complete before.
  using XMLParser::parse;

  /// Null when no message was complete.
  const MapElem* root() const { return root_.get(); }

private:
  struct Tag;
  struct OpenElement {
    const Tag* tag;
    std::string text;
    std::unique_ptr<Element> element;
    Attributes attributes;
  };

  static const Tag kTags[];

  void onStartElement(const std::string& name, const Attributes& attributes) override;
  void onEndElement() override;
  void onCharacterData(std::string_view chunk) override;
  void finishMessage(OpenElement& message);
  void attach(OpenElement& child, OpenElement& parent);

  std::vector<OpenElement> open_;
  std::unique_ptr<MapElem> root_;
};

}  // namespace kiv
