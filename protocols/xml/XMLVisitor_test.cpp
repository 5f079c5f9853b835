/*
 * Checks the exact layout of the messages that XMLVisitor writes, blanks included. `write` goes
 * through the whole sequence of constructor, `accept` and `finish`, then strips the declaration
 * and the carriage returns, so the expected texts need only LF. One test goes through the kinds of
 * message with a NullElem as content. The other keeps to a response and fills it with a list of
 * different values.
 */
#include "protocols/xml/XMLVisitor.h"

#include <gtest/gtest.h>

#include "protocols/xml/DataElem.h"
#include "protocols/xml/ListElem.h"
#include "protocols/xml/MapElem.h"

namespace kiv {
namespace {

// The message behind its declaration, with plain line ends.
std::string write(XMLVisitor::Kind kind, const Element* element, const std::string& third = "") {
  // Both texts are passed for each kind, even for kResponse, which has no arguments and ignores
  // them.
  XMLVisitor visitor(kind, 37000, "T1", "T2", third);
  // Null goes with the kinds whose arguments are all closed by the constructor, such as
  // kGetAttribute.
  if (element) element->accept(visitor);
  std::string text = visitor.finish();
  const std::string declaration = "<?xml version=\"1.0\"?>\r\n";
  EXPECT_EQ(text.substr(0, declaration.size()), declaration);
  text.erase(0, declaration.size());
  // Erasing one character takes the CR and leaves the LF. Each round removes one match, so
  // searching from the start again comes to an end.
  for (size_t at; (at = text.find("\r\n")) != text.npos;) text.erase(at, 1);
  return text;
}

TEST(XMLVisitor, LaysOutEachKindOfMessage) {
  const std::string null = "  <NullElem/>\n";
  // The closing `</arg>` stands at the margin although its opening tag is indented by two blanks;
  // scanners expect it that way.
  const std::string params = "  <arg name=\"params\">\n" + null + "</arg>\n</method>\n";
  const std::string object = "  <arg name=\"objName\">T1</arg>\n";
  const std::string call = object + "  <arg name=\"method\">T2</arg>\n" + params;
  const std::string observer =
      object + "  <arg name=\"event\">T2</arg>\n  <arg name=\"observer\">T3</arg>\n</method>\n";
  auto method = [](const char* name) {
    return "<method name=\"" + std::string(name) + "\" requestID=\"37000\">\n";
  };
  const NullElem element;
  EXPECT_EQ(write(XMLVisitor::kResponse, &element),
            "<response requestID=\"37000\">\n" + null + "</response>\n");
  EXPECT_EQ(write(XMLVisitor::kException, &element),
            "<exception requestID=\"37000\">\n" + null + "</exception>\n");
  EXPECT_EQ(write(XMLVisitor::kGetAttribute, nullptr),
            method("getAttribute") + object + "  <arg name=\"attribName\">T2</arg>\n</method>\n");
  EXPECT_EQ(write(XMLVisitor::kSetAttribute, &element),
            method("setAttribute") + object +
                "  <arg name=\"attribName\">T2</arg>\n  <arg name=\"value\">\n" + null +
                "</arg>\n</method>\n");
  EXPECT_EQ(write(XMLVisitor::kCallMethod, &element), method("callMethod") + call);
  EXPECT_EQ(write(XMLVisitor::kCallVoidMethod, &element), method("callVoidMethod") + call);
  // The second text lands inside "params", before the element, because callRule has only one
  // argument in front of it.
  EXPECT_EQ(write(XMLVisitor::kCallRule, &element),
            method("callRule") + "  <arg name=\"ruleName\">T1</arg>\n  <arg name=\"params\">T2\n" + null +
                "</arg>\n</method>\n");
  EXPECT_EQ(write(XMLVisitor::kAddObserver, nullptr, "T3"), method("addObserver") + observer);
  EXPECT_EQ(write(XMLVisitor::kRemoveObserver, nullptr, "T3"), method("removeObserver") + observer);
  EXPECT_EQ(write(XMLVisitor::kInstantiate, &element),
            method("instantiate") + "  <arg name=\"className\">T1</arg>\n  <arg name=\"objName\">T2</arg>\n" +
                params);
  // An event carries no requestID, though 37000 is passed here too. Its element stands at four
  // blanks and `</arg>` at two, where callMethod has two and none.
  EXPECT_EQ(write(XMLVisitor::kEvent, &element, "T3"),
            "<method name=\"event\">\n  <arg name=\"observer\">T1</arg>\n  <arg name=\"objName\">T2</arg>\n"
            "  <arg name=\"event\">T3</arg>\n  <arg name=\"data\">\n    <NullElem/>\n  </arg>\n</method>\n");
}

TEST(XMLVisitor, WritesEveryValue) {
  ListElem list;
  list.appendChild(std::make_unique<IntegerElem>(-5));
  list.appendChild(std::make_unique<DoubleElem>(1.5));
  list.appendChild(std::make_unique<BooleanElem>(false));
  // The `<` must come out unchanged, since the visitor does not escape.
  list.appendString("a<b");
  list.appendChild(std::make_unique<StringElem>("x", "utf-8"));
  // Four bytes make one full Base64 group, "foo" as Zm9v, and a rest of one byte, "b" as Yg==.
  list.appendChild(std::make_unique<BinaryElem>(reinterpret_cast<const BYTE*>("foob"), 4));
  auto map = std::make_unique<MapElem>();
  // A name with a leading underscore must leave no trace in the text, not even an empty child.
  map->addChild("_hidden", std::make_unique<NullElem>());
  map->addChild("resolution", std::make_unique<IntegerElem>(300));
  list.appendChild(std::move(map));
  // Each level adds two blanks: the list stands at 2, its values at 4, the map's child at 6 and
  // the number inside at 8.
  std::string text = write(XMLVisitor::kResponse, &list);
  EXPECT_EQ(text,
            "<response requestID=\"37000\">\n"
            "  <ListElem>\n"
            "    <IntegerElem>-5</IntegerElem>\n"
            "    <DoubleElem>1.500000</DoubleElem>\n"
            "    <BooleanElem>false</BooleanElem>\n"
            "    <StringElem>a<b</StringElem>\n"
            "    <StringElem  encoding=\"utf-8\">x</StringElem>\n"
            "    <BinaryElem>Zm9vYg==</BinaryElem>\n"
            "    <MapElem>\n"
            "      <child name=\"resolution\">\n"
            "        <IntegerElem>300</IntegerElem>\n"
            "      </child>\n"
            "    </MapElem>\n"
            "  </ListElem>\n"
            "</response>\n");
}

}  // namespace
}  // namespace kiv
