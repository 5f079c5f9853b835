/*
 * Builds the text of one object-store message in `text_`, guided by a table with a row for each
 * kind. The constructor writes the declaration, the opening tag and the arguments, and leaves the
 * last argument open where the row says so. The element then calls back the matching `visit`,
 * which appends lines and reaches children through their `accept`. `finish` comes last and only
 * once, as it closes what is open and moves the text away. `depth_` carries the indentation
 * through these steps.
 */
#include "protocols/xml/XMLVisitor.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "protocols/bytes/Base64.h"
#include "protocols/xml/DataElem.h"
#include "protocols/xml/ListElem.h"
#include "protocols/xml/MapElem.h"

namespace kiv {

struct MessageForm {
  const char* tag;
  const char* method;
  bool takesElement;         // in its last argument, which stays open
  const char* arguments[5];  // null behind the last
};

// In the order of XMLVisitor::Kind.
static constexpr MessageForm kForms[] = {
    {"response", "", false, {}},
    {"exception", "", false, {}},
    {"method", "getAttribute", false, {"objName", "attribName"}},
    {"method", "setAttribute", true, {"objName", "attribName", "value"}},
    {"method", "callMethod", true, {"objName", "method", "params"}},
    {"method", "callRule", true, {"ruleName", "params"}},
    {"method", "addObserver", false, {"objName", "event", "observer"}},
    {"method", "removeObserver", false, {"objName", "event", "observer"}},
    {"method", "instantiate", true, {"className", "objName", "params"}},
    {"method", "event", true, {"observer", "objName", "event", "data"}},
    {"method", "callVoidMethod", true, {"objName", "method", "params"}},
};

// The row is found by the distance from kResponse: kCallRule is 6 and takes row 5. A kind added to
// the enum needs its row at the same place in the table.
XMLVisitor::XMLVisitor(Kind kind, int requestId, const std::string& first, const std::string& second,
                       const std::string& third)
    : form_(kForms[kind - kResponse]), text_("<?xml version=\"1.0\"?>\r\n<") {
  text_ += form_.tag;
  if (*form_.method) text_ += std::string(" name=\"") + form_.method + "\"";
  if (kind != kEvent) text_ += " requestID=\"" + std::to_string(requestId) + "\"";
  text_ += ">";
  depth_ = 1;

  // The empty fourth text is for the "data" of an event. Texts beyond the row's arguments are
  // dropped, and callRule writes its second one inside "params", in front of the element.
  const std::string texts[] = {first, second, third, ""};
  for (int i = 0; form_.arguments[i]; ++i) {
    writeLine(std::string("<arg name=\"") + form_.arguments[i] + "\">" + texts[i]);
    bool staysOpen = form_.takesElement && !form_.arguments[i + 1];
    if (!staysOpen) text_ += "</arg>";
  }
  // Only an event indents its element below the open argument, by four blanks; the others stay at
  // 1, which gives two.
  if (kind == kEvent) depth_ = 2;
}

std::string XMLVisitor::finish() {
  // An event goes from 2 to 1 for `</arg>` and to 0 for `</method>`. A callMethod goes from 1 to 0
  // and then to -1, which writeLine treats as 0, so both tags stand at the margin.
  --depth_;
  if (form_.takesElement) {
    writeLine("</arg>");
    --depth_;
  }
  writeLine(std::string("</") + form_.tag + ">\r\n");
  return std::move(text_);
}

void XMLVisitor::writeLine(const std::string& text) {
  // The line break goes in front of the line, so the constructor can still append `</arg>` to it.
  text_ += "\r\n" + std::string(2 * std::max(depth_, 0), ' ') + text;
}

void XMLVisitor::writeValue(const std::string& tag, const std::string& value, const std::string& attributes) {
  writeLine("<" + tag + attributes + ">" + value + "</" + tag + ">");
}

void XMLVisitor::visit(const MapElem& map) {
  writeLine("<MapElem>");
  ++depth_;
  for (auto i = map.iterator(); i->hasNext();) {
    std::string name = i->nextName();
    Element& child = i->next();
    // The child is skipped only after `next` has moved the iterator on; otherwise the loop would
    // never get past it.
    if (name.starts_with('_')) continue;
    writeLine("<child name=\"" + name + "\">");
    ++depth_;
    child.accept(*this);
    --depth_;
    writeLine("</child>");
  }
  --depth_;
  writeLine("</MapElem>");
}

void XMLVisitor::visit(const ListElem& list) {
  writeLine("<ListElem>");
  ++depth_;
  for (auto i = list.iterator(); i->hasNext();) i->next().accept(*this);
  --depth_;
  writeLine("</ListElem>");
}

void XMLVisitor::visit(const IntegerElem& element) {
  writeValue(element.kName, element.stringValue());
}

void XMLVisitor::visit(const BooleanElem& element) {
  writeValue(element.kName, element.stringValue());
}

void XMLVisitor::visit(const DoubleElem& element) {
  // std::to_string writes six decimals, so 1.5 becomes 1.500000.
  writeValue(element.kName, std::to_string(element.doubleValue()));
}

void XMLVisitor::visit(const StringElem& element) {
  const std::string& encoding = element.encoding();
  writeValue(element.kName, element.stringValue(),
             encoding.empty() ? "" : "  encoding=\"" + encoding + "\"");  // scanners know it with two blanks
}

void XMLVisitor::visit(const BinaryElem& element) {
  writeValue(element.kName, Base64::encode(element.binaryValue(), element.binaryLength()));
}

void XMLVisitor::visit(const NullElem&) {
  writeLine("<NullElem/>");
}

void XMLVisitor::visit(const Exception& failure) {
  writeValue("message", failure.getMessage());
}

}  // namespace kiv
