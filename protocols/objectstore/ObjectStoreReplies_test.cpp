/*
 * Checks how blocks from a scanner are classified, matched to requests and taken apart. Each reply
 * case runs through getMessageType, parseResponse and ObjectStoreCommand with the same block,
 * which also shows where they differ: parseResponse does not test the prefix and the length.
 * Events and markers have tests of their own.
 */
#include "protocols/objectstore/ObjectStoreReplies.h"

#include <gtest/gtest.h>

#include "framework/base/Exception.h"
#include "protocols/objectstore/ObjectStoreCommand.h"

namespace kiv {
namespace {

const std::string kDeclaration = "<?xml version=\"1.0\"?>";
const std::string kEventText =
    kDeclaration + "<method name=\"event\" requestID=\"37000\"><arg name=\"objName\">system</arg></method>";

std::string response(const std::string& result) {
  return kDeclaration + "<response requestID=\"37000\">" + result + "</response>";
}

TEST(ObjectStoreReplies, AreToldApart) {
  struct Case {
    std::string block;
    MessageType type;
    int id;
    const char* text;
    int response;
    bool matches;
  };
  const std::string refusal =
      kDeclaration + "<exception requestID=\"37000\"><message>no</message></exception>";
  // The tags and the declaration take 85 characters, so with 9913 x's the message has 9998. The
  // last case pads it with 3 spaces to 10001, one more than getMessageType accepts; parseResponse
  // has no such limit and gives 0 for the x's.
  const std::string longest = response("<StringElem>" + std::string(10000 - 87, 'x') + "</StringElem>");
  using enum MessageType;
  // The cut at 60 takes the '>' off the StringElem tag: a message that breaks off still passes as
  // a method, while a wrong end tag fails the parse and gives kNone.
  const Case kCases[] = {
      {response("<StringElem>job1</StringElem>"), kResponse, 37000, "job1", 0, true},
      {response("<IntegerElem>5</IntegerElem>"), kResponse, 37000, "5", 5, true},
      {response("<MapElem/>"), kResponse, 37000, "", -500001, true},
      {refusal, kException, 37000, "", -500000, true},
      {kEventText, kMethod, 0, "", -500002, false},
      {response("<StringElem>").substr(0, 60), kMethod, 0, "", -500002, false},
      {response("</StringElem>"), kNone, 0, "", -500002, false},
      {"<response requestID=\"37000\"/>", kNone, 0, "", -500001, false},
      {"", kNone, 0, "", -500002, false},
      {longest + std::string(10001 - longest.size(), ' '), kNone, 0, "", 0, false},
  };
  for (const Case& c : kCases) {
    SCOPED_TRACE(c.block.substr(0, 200));
    ObjectStoreReply reply = getMessageType(c.block);
    EXPECT_EQ(reply.type, c.type);
    EXPECT_EQ(reply.id, c.id);
    EXPECT_EQ(reply.text, c.text);
    EXPECT_EQ(parseResponse(c.block), c.response);
    // Starts wrong for the blocks that do not match, so the check below shows that matches()
    // resets it.
    bool isException = !c.matches;
    EXPECT_EQ(ObjectStoreCommand(37000).matches(c.block, isException), c.matches);
    EXPECT_EQ(isException, c.type == kException);
    // Another id must not match, even when the response is well formed.
    EXPECT_FALSE(ObjectStoreCommand(37001).matches(c.block));
  }
}

TEST(ObjectStoreReplies, RaiseABadNumber) {
  try {
    getMessageType(
        "<?xml version=\"1.0\"?><response requestID=\"37003\"><IntegerElem>0x10</IntegerElem></response>");
    // Reached only when the bad number raised nothing.
    FAIL();
  } catch (const Win32Exception& failure) {
    EXPECT_EQ(failure.getMessage(), "StringToi: illegal format: 0x10");
    EXPECT_EQ(failure.getCode(), 0);
  }
}

TEST(ObjectStoreReplies, EventsHaveADetail) {
  auto event = [](const std::string& object, const std::string& name, const std::string& data) {
    EventMessage message = parseEventMessage(
        kDeclaration + "<method name=\"event\"><arg name=\"observer\">O</arg><arg name=\"objName\">" +
        object + "</arg><arg name=\"event\">" + name + "</arg><arg name=\"data\">" + data +
        "</arg></method>");
    // The bars show which field a value has landed in, and that the others are empty.
    return message.observer + "|" + message.objectName + "|" + message.event + "|" + message.detail + "|" +
           message.jobType;
  };
  const std::string data =
      "<MapElem><child name=\"state\"><StringElem>Complete</StringElem></child><child name=\"source\">"
      "<IntegerElem>2</IntegerElem></child><child name=\"job "
      "type\"><StringElem>scan</StringElem></child></MapElem>";
  EXPECT_EQ(event("system", "systemUpdate", "<StringElem>idle</StringElem>"), "O|system|systemUpdate|idle|");
  EXPECT_EQ(event("system", "systemUpdate", "Enter HostSend OK"), "O|system|systemUpdate|Enter HostSend OK|");
  EXPECT_EQ(event("job1", "stateChanged", data), "O|job1|stateChanged|Complete|scan");
  EXPECT_EQ(event("job1", "pageScanned", data), "O|job1|pageScanned|2|scan");
  EXPECT_EQ(event("job1", "pageScanned", ""), "O|job1|pageScanned||");
  // The stray end tag fails the parse, so even the observer that stands before it is lost.
  EXPECT_EQ(event("job1", "pageScanned", "</bad>"), "||||");
}

TEST(ObjectStoreReplies, ScanDataIsMarked) {
  struct Case {
    std::string block, name;
    int code;
    size_t end;  // 0 without a marker
  };
  // With its brackets a name of 30 fills the 32 bytes that are searched; one more x pushes the '>'
  // out.
  const std::string x30(30, 'x');
  const Case kCases[] = {
      {"<Page.End>\x11\x22", "Page.End", 0x2004, 10},
      {"..<Scan.Data>", "Scan.Data", 0x1064, 13},
      {"<Job.Start><Job.End>", "Job.Start", 0x2001, 11},
      {kEventText, "?xml version=\"1.0\"?", 200, 21},
      {"<Scanner.CommError>", "Scanner.CommError", 0, 19},
      {"<>", "", 0, 2},
      {"<" + x30 + ">", x30, 0, 32},
      {"<" + x30 + "x>", "", 0, 0},
      {"><Job.End>", "", 0, 0},
      {"<Job.End", "", 0, 0},
      {"", "", 0, 0},
  };
  for (const Case& c : kCases) {
    // No marker turns into an end of 0, which a found one cannot have: the shortest, just two
    // brackets, ends at 2.
    ScanEvent event = parseScanEvent(c.block).value_or(ScanEvent());
    EXPECT_EQ(event.name, c.name) << c.block;
    EXPECT_EQ(event.code, c.code) << c.block;
    EXPECT_EQ(event.end, c.end) << c.block;
  }
}

}  // namespace
}  // namespace kiv
