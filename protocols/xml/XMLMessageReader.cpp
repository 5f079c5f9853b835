/*
 * Builds a tree of elements from the parser's events for one XML message. open_ is the stack of
 * tags not yet closed: a start pushes an entry, text gathers in the topmost, and an end pops it,
 * makes its element and attaches that to the entry below. The table kTags decides by a tag's role
 * how it is made and what it does with the elements inside it. A finished method, response or
 * exception becomes root_ instead of being attached.
 */
#include "protocols/xml/XMLMessageReader.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "protocols/bytes/Base64.h"
#include "protocols/bytes/StringToi.h"
#include "protocols/xml/DataElem.h"
#include "protocols/xml/ListElem.h"

namespace kiv {
namespace {

// A holder stands for the one element inside it and lends it a name; an ignored tag yields
// nothing.
enum Role { kMethod, kReply, kHolder, kList, kMap, kValue, kIgnored };

using Made = std::unique_ptr<Element>;

template <class Elem>
Made makeEmpty(const std::string&) {
  return std::make_unique<Elem>();
}

template <class Elem>
Made makeFromText(const std::string& text) {
  return std::make_unique<Elem>(text);
}

Made makeInteger(const std::string& text) {
  return std::make_unique<IntegerElem>(StringToi(text));
}

Made makeDouble(const std::string& text) {
  // Text that is no number becomes 0 here, while makeInteger raises.
  return std::make_unique<DoubleElem>(std::atof(text.c_str()));
}

Made makeBinary(const std::string& text) {
  // Base64 makes 3 bytes of 4 characters, so the length of the text is room enough; the element
  // takes the length that decode returns.
  std::vector<BYTE> bytes(text.size());
  return std::make_unique<BinaryElem>(bytes.data(), Base64::decode(text, bytes.data(), bytes.size()));
}

}  // namespace

struct XMLMessageReader::Tag {
  std::string_view name;
  Role role;
  Made (*make)(const std::string& text);

  // These need their element at the start already, because the children are attached as they end,
  // before the parent does.
  bool hasChildren() const { return role == kMethod || role == kReply || role == kList || role == kMap; }
  bool hasAttributes() const { return role == kMethod || role == kReply || role == kHolder; }
};

// The first whose two first letters are the tag's.
const XMLMessageReader::Tag XMLMessageReader::kTags[] = {
    {"ListElem", kList, makeEmpty<ListElem>},
    {"MapElem", kMap, makeEmpty<MapElem>},
    {"IntegerElem", kValue, makeInteger},
    {"StringElem", kValue, makeFromText<StringElem>},
    {"BooleanElem", kValue, makeFromText<BooleanElem>},
    {"DoubleElem", kValue, makeDouble},
    {"NullElem", kValue, makeEmpty<NullElem>},
    {"CompositeElem", kIgnored, nullptr},
    {"method", kMethod, makeEmpty<MapElem>},
    {"response", kReply, makeEmpty<MapElem>},
    {"exception", kReply, makeEmpty<MapElem>},
    {"arg", kHolder, makeFromText<StringElem>},
    {"child", kHolder, nullptr},
    {"BinaryElem", kValue, makeBinary},
    {"", kIgnored, nullptr},
};

void XMLMessageReader::onStartElement(const std::string& name, const Attributes& attributes) {
  // A tree is destroyed from the root down, so that a deeper one could overflow the stack.
  constexpr size_t kDeepest = 64;
  // With 64 tags open, the next start is not pushed.
  if (open_.size() == kDeepest) return stop();

  // The empty name at the end of the table matches any tag, which ends the search. "Integer" would
  // find IntegerElem by "In"; case counts, so "method" does not meet MapElem.
  const Tag* tag = kTags;
  while (!name.starts_with(tag->name.substr(0, 2))) ++tag;
  if (tag->name.empty()) std::fputs("UNKNOWN TYPE\r\n", stdout);
  // Unknown tags are pushed too, so that an end pops the entry of its own start.
  open_.push_back({tag, "", tag->hasChildren() ? tag->make("") : nullptr,
                   tag->hasAttributes() ? attributes : Attributes()});
}

void XMLMessageReader::onCharacterData(std::string_view chunk) {
  // Text can come in pieces, so a value is made at its end.
  if (!open_.empty()) open_.back().text += chunk;
}

void XMLMessageReader::onEndElement() {
  // Popped before attaching, so that the top of the stack is then the parent. In a method, <arg
  // name="x"><IntegerElem>5</IntegerElem></arg> first moves the integer 5 into the arg, and the
  // end of the arg adds it to the method's map as "x".
  OpenElement closed = std::move(open_.back());
  open_.pop_back();
  // An argument is what stands inside it, or else its text.
  if (!closed.element && closed.tag->make) closed.element = closed.tag->make(closed.text);
  if (closed.tag->role == kMethod || closed.tag->role == kReply) {
    finishMessage(closed);
  } else if (closed.element && !open_.empty()) {
    attach(closed, open_.back());
  }
}

void XMLMessageReader::finishMessage(OpenElement& message) {
  auto add = [&](const char* name, std::string_view text) {
    message.element->addChild(name, std::make_unique<StringElem>(std::string(text)));
  };
  // Added last, these replace arguments of the same names.
  add("messageType", message.tag->name);
  if (message.tag->role == kMethod) add("systemRule", message.attributes["name"]);
  add("requestID", message.attributes["requestID"]);
  // The cast holds because the table makes a MapElem for the three message tags.
  root_.reset(static_cast<MapElem*>(message.element.release()));
}

void XMLMessageReader::attach(OpenElement& child, OpenElement& parent) {
  switch (parent.tag->role) {
    case kMethod:
    case kMap:
      // Attributes are kept for messages and holders alone, so the name comes from the arg or
      // child around a value.
      parent.element->addChild(child.attributes["name"], std::move(child.element));
      break;
    case kReply:
      // A second result replaces the first, and likewise the last element in a holder stays.
      parent.element->addChild("result", std::move(child.element));
      break;
    case kHolder:
      parent.element = std::move(child.element);
      break;
    case kList:
      static_cast<ListElem&>(*parent.element).appendChild(std::move(child.element));
      break;
    default:
      break;  // a value or an unknown tag keeps no elements
  }
}

}  // namespace kiv
