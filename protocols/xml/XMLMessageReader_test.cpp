/*
 * Parses literal messages with XMLMessageReader and compares the tree at `root` with a one-line
 * text that `show` makes of it. The result of `parse` and the tree are checked separately, since a
 * good text may hold no complete message and a bad one may leave a complete one behind. Two more
 * tests cover a number that raises and nesting beyond the limit. The last one turns to
 * ParserSimple, which looks up values by tag in text that need not be well-formed.
 */
#include "protocols/xml/XMLMessageReader.h"

#include <gtest/gtest.h>

#include "framework/base/Exception.h"
#include "protocols/xml/ParserSimple.h"

namespace kiv {
namespace {

// A tree in one line: {name:value ...}, [value ...].
std::string show(const Element& element) {
  bool isMap = element.isA("MapElem");
  // A plain value brings its own colon from toString, as in ": 0" or ":NULL", so nothing is put
  // between a name and its value here.
  if (!isMap && !element.isA("ListElem")) return element.toString();
  std::string text;
  for (auto i = element.iterator(); i->hasNext();) {
    // The name has to be asked for first, because `next` moves on to the following child.
    std::string name = i->nextName();
    text += (text.empty() ? "" : " ") + (isMap ? name : "") + show(i->next());
  }
  return isMap ? "{" + text + "}" : "[" + text + "]";
}

TEST(XMLMessageReader, BuildsTheTreeOfAMessage) {
  struct Case {
    std::string text;
    const char* tree;  // null without a complete message
    bool isGood = true;
  };
  // The children of a map are expected in the order of their names, not of the text: "data" stands
  // before "messageType". A missing requestID or method name still gives an entry, with empty
  // text. "#1F" is hexadecimal, 16 + 15 = 31, and "results" counts as a response by its first two
  // letters.
  const Case kCases[] = {
      {"<response requestID=\"42\"><IntegerElem>0</IntegerElem></response>",
       "{messageType: response requestID: 42 result: 0}"},
      {"<exception><StringElem>no</StringElem></exception>",
       "{messageType: exception requestID:  result: no}"},
      {"<?xml version=\"1.0\"?>\r\n<method name=\"event\">\r\n <arg name=\"objName\">a\n&lt;b</arg>\r\n"
       " <arg name=\"data\">\r\n<MapElem><child "
       "name=\"state\"><StringElem>idle</StringElem></child></MapElem>"
       "</arg></method>\r\n",
       "{data{state: idle} messageType: method objName: a\n<b requestID:  systemRule: event}"},
      {"<results><ListElem><IntegerElem>#1F</IntegerElem><NullElem/><DoubleElem>1.5</DoubleElem>"
       "<BooleanElem>Yes</BooleanElem><BinaryElem>Zm9v</BinaryElem></ListElem></results>",
       "{messageType: response requestID:  result[: 31 :NULL : 1.500000 : true BinaryElem]}"},
      // Each of these drops an element: a doubled name, a second value, a value in a value, an unknown tag, a
      // child without a value, an inner message.
      {"<method><arg name=\"a\">1</arg><arg name=\"a\"><NullElem/><StringElem>2</StringElem></arg></method>",
       "{a: 2 messageType: method requestID:  systemRule: }"},
      {"<response><StringElem>1<StringElem>2</StringElem></StringElem></response>",
       "{messageType: response requestID:  result: 1}"},
      {"<response><strange><StringElem>1</StringElem></strange><MapElem><child "
       "name=\"a\"/></MapElem></response>",
       "{messageType: response requestID:  result{}}"},
      {"<response requestID=\"1\"><response requestID=\"2\"/></response>",
       "{messageType: response requestID: 1}"},
      {"<StringElem>1</StringElem>", nullptr},
      {"<response><StringElem>1</StringElem>", nullptr},
      {"<response><StringElem>1</response>", nullptr, false},
      {"<response/><response>", "{messageType: response requestID: }", false},
      {"", nullptr},
      {"no message", nullptr, false},
  };
  for (const Case& c : kCases) {
    XMLMessageReader reader;
    EXPECT_EQ(reader.parse(c.text), c.isGood) << c.text;
    EXPECT_EQ(reader.root() ? show(*reader.root()) : "none", c.tree ? c.tree : "none") << c.text;
  }
}

TEST(XMLMessageReader, RaisesABadNumberThroughTheParser) {
  XMLMessageReader reader;
  try {
    // Two numbers are bad, but the first one stops the parser, so the message names 0x10 and never
    // abc. The prefix for hexadecimal is "#", not "0x".
    reader.parse(
        "<response><ListElem><NullElem/><IntegerElem>0x10</IntegerElem><IntegerElem>abc</IntegerElem>");
    FAIL();
  } catch (const Win32Exception& failure) {
    EXPECT_EQ(failure.getMessage(), "StringToi: illegal format: 0x10");
    EXPECT_EQ(failure.getCode(), 0);
  }
}

TEST(XMLMessageReader, RefusesAnAbyss) {
  std::string text = "<response>";
  for (int i = 0; i < 100000; ++i) text += "<ListElem>";
  // With its closing tags the text is well-formed, so only the limit on levels can make `parse`
  // return false.
  for (int i = 0; i < 100000; ++i) text += "</ListElem>";
  XMLMessageReader reader;
  EXPECT_FALSE(reader.parse(text + "</response>"));
  EXPECT_EQ(reader.root(), nullptr);
}

TEST(ParserSimple, KeepsTheFirstPieceOfEachValue) {
  // The text has a stray start, a second "a" that must not win, an empty "c", a "d" whose value
  // ends at the line break, and an "f" that is closed but never opened.
  ParserSimple settings(" x<a>1</a><b>2</b><a>3</a><c></c>\n<d>4\n5</d><e>6</e></f>");
  auto valueOf = [&](const char* name) {
    // Stays as it is when the lookup finds nothing, which tells a missing tag from a found one.
    std::string value = "none";
    settings.lookup(name, value);
    return value;
  };
  EXPECT_EQ(valueOf("a"), "1");
  EXPECT_EQ(valueOf("b"), "2");
  EXPECT_EQ(valueOf("c"), "\n") << "what follows an empty value is taken for it";
  EXPECT_EQ(valueOf("d"), "4");
  EXPECT_EQ(valueOf("e"), "6");
  EXPECT_EQ(valueOf("f"), "none");
  EXPECT_EQ(valueOf("zzz_Dummy_zzz"), "none");
}

}  // namespace
}  // namespace kiv
