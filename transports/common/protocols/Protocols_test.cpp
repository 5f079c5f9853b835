/*
 * Runs the protocols between the fixture's device above, which notes what comes up, and its wire
 * below, whose onWrite plays the real device. Most tests answer from within onWrite, on the
 * writer's own thread, so the reply is there before the wait begins; two use a second thread as
 * the reader. Checked are the status left in the request, what came up and what went out. Blocks
 * are written as hex text, in the form that showHex gives.
 */
#include <gmock/gmock.h>

#include "framework/settings/LocalizedSettings.h"
#include "framework/threads/Thread.h"
#include "transports/common/protocols/EscDataProtocol.h"
#include "transports/common/protocols/EscProtocol.h"
#include "transports/common/protocols/NpaProtocol.h"
#include "transports/common/protocols/ObjectStoreProtocol.h"
#include "transports/common/protocols/PrintProtocol.h"
#include "transports/common/protocols/ProtocolFixture.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// What a device answers to a request, and what comes of it.
struct Answer {
  const char* what;
  std::vector<std::string> blocks;
  int status;
  std::vector<std::string> received;
};

// Runs the clock 200 times as fast, so that a limit of 6000 ms passes in 30 ms. The setting
// belongs to the one computer object of the process, which is why the destructor puts it back to
// 1.
class ExchangeTest : public ProtocolFixture {
protected:
  ExchangeTest() { platform::Computer::own().setClockSpeed(200); }
  ~ExchangeTest() override { platform::Computer::own().setClockSpeed(1); }

  // Sends the same request once per answer and compares the status, what came up and what went
  // down. One protocol object serves all rows, so whatever a row leaves behind in it meets the
  // next; the order of the rows can matter.
  template <class Protocol>
  void expect(Protocol& protocol, void (Protocol::*write)(Data&), const std::string& request,
              const std::vector<Answer>& answers) {
    link(protocol);
    for (const Answer& answer : answers) {
      SCOPED_TRACE(answer.what);
      // The blocks arrive while the write is still under way, so a protocol that began to listen
      // only after writing would miss them.
      wire_.onWrite = [&](Data&) {
        for (const std::string& block : answer.blocks) say(block);
      };
      Data data = parseHex(request);
      (protocol.*write)(data);
      EXPECT_EQ(data.getStatus(), answer.status);
      // Taking the lines also empties them, so each row starts afresh.
      EXPECT_EQ(takeReceived(), answer.received);
      EXPECT_EQ(takeSent(), Lines({request}));
    }
  }
};

// The request 53 56 is answered by a frame 73 76. A frame 53 53 goes up as well but does not end
// the wait, which then runs into 1460.
TEST_F(ExchangeTest, EscCommandsWaitForTheFrameThatAnswers) {
  const std::string status = "1b 53 53 00 00 00 00 00", version = "1b 73 76 00 00 00 00 00";
  EscProtocol protocol;
  expect<EscProtocol>(protocol, &EscProtocol::doWriteEsc, "1b 53 56 00 00 00 00 00",
                      {{"answered", {version}, 0, {version}},
                       {"answered, with more behind", {version, status}, 0, {version, status}},
                       {"answered otherwise", {status}, 1460, {status}},
                       {"silent", {}, 1460, {}}});
  expect<EscProtocol>(protocol, &EscProtocol::doWriteEsc, "1b 53 47 00 00 00 00 00",
                      {{"no answer is due", {}, 0, {}}});
}

TEST_F(ExchangeTest, EscCommandsTakeTheirTimeLimitFromTheSettings) {
  LocalizedSettings().setLong("Settings\\", "EscTimeout", 30000, kProductKey);
  // Constructed only after the setting is stored, since nothing later in this test would make the
  // protocol look at it.
  EscProtocol protocol;
  link(protocol);
  const DWORD start = GetTickCount();
  Data command = parseHex("1b 53 56 00 00 00 00 00");
  protocol.doWriteEsc(command);
  EXPECT_EQ(command.getStatus(), 1460);
  // Stays 1000 ms below the limit of 30000 to allow for inexact ticks.
  EXPECT_GE(GetTickCount() - start, 29000u);
  LocalizedSettings().setLong("Settings\\", "EscTimeout", 4000, kProductKey);
  // Needed only for its construction, which follows the return of 4000 to the settings.
  EscProtocol usual;
}

TEST_F(ExchangeTest, NpaCommandsWaitForTheWholeReply) {
  const std::string notice = "a5 00 05 40 ff 80 00 00", reply = "a5 00 04 40 01 00 2a",
                    alert = "a5 00 03 50 f0 01", first = "a5 00 04 60 01 00 2a", last = "a5 00 03 40 01 2b",
                    other = "a5 00 03 40 02 00";
  NpaProtocol protocol;
  // The notice with ff 80 never comes up, while alerts and replies to others do. The parts 60 01
  // 00 2a and 40 01 2b become one message of length 5, without the flag 20 and without a second
  // 01. The row "half" has to stand right before the one after it, which shows that the leftover
  // part does not get into the next reply.
  expect<NpaProtocol>(
      protocol, &NpaProtocol::doWriteNpa, "a5 00 03 50 01 00",
      {{"answered", {reply}, 0, {reply}},
       {"in one transfer with a notice", {notice + " " + reply}, 0, {reply}},
       {"behind a notice and another reply", {notice, other, reply}, 0, {other, reply}},
       {"with an alert behind it", {reply + " " + alert}, 0, {reply, alert}},
       {"in parts, with an alert between", {first, alert, last}, 0, {alert, "a5 00 05 40 01 00 2a 2b"}},
       {"half", {first}, 1460, {}},
       {"after half of one that never came to its end", {reply}, 0, {reply}},
       {"no packets", {"01 02"}, 1460, {"01 02"}},
       {"silent", {}, 1460, {}}});
  // With 40 in place of 50 at byte 3 the command asks for no reply, and the write ends with 0 at
  // once.
  expect<NpaProtocol>(protocol, &NpaProtocol::doWriteNpa, "a5 00 03 40 01 00",
                      {{"no answer is due", {}, 0, {}}});
}

// An alert of many parts must not fill the memory, and what follows is not part of it.
TEST_F(ExchangeTest, NpaMessagesWithoutEndAreDropped) {
  NpaProtocol protocol;
  link(protocol);
  Data part = parseHex("a5 ff ff 70 f0");
  // The length FFFF counts 70, f0 and these 65533 bytes, so each part is a whole packet of the
  // greatest length, flagged 20 as to be continued.
  part.append(Data(0xFFFF - 2, 7));
  for (int i = 0; i < 3; ++i) {
    // A fresh copy each time, since doAccept may consume what it gets.
    Data received(part);
    protocol.doAccept(received);
  }
  // Lacks the flag 20 and so ends the endless message. It is dropped with it, and only the next
  // alert comes up.
  say("a5 00 03 50 f0 01");
  EXPECT_THAT(takeReceived(), IsEmpty());
  say("a5 00 03 50 f0 02");
  EXPECT_THAT(takeReceived(), ElementsAre("a5 00 03 50 f0 02"));
}

TEST_F(ExchangeTest, ObjectStoreRequestsWaitForTheirId) {
  auto hex = [](const std::string& text) { return showHex(Data(text)); };
  const std::string
      event = hex("<?xml version=\"1.0\"?><method name=\"x\"/>"),
      reply = hex("<?xml version=\"1.0\"?><response requestID=\"42\"/>"),
      exception = hex("<?xml version=\"1.0\"?><exception requestID=\"42\"/>"),
      other = hex("<?xml version=\"1.0\"?><response requestID=\"41\"/>"),
      bad = hex("<?xml version=\"1.0\"?><response requestID=\"42\"><IntegerElem>x</IntegerElem></response>");
  ObjectStoreProtocol protocol;
  // The block "bad" has the right id, but its IntegerElem holds no number, so it does not count as
  // a reply: it still goes up, and the writer waits until 1460. The event is no reply either, and
  // the response with 41 belongs to another request.
  expect<ObjectStoreProtocol>(
      protocol, &ObjectStoreProtocol::doWriteObjectStore,
      hex("<?xml version=\"1.0\"?><method requestID=\"42\"/>"),
      {{"answered", {reply}, 0, {reply}},
       {"by an exception", {exception}, 0, {exception}},
       {"behind an event and another reply", {event, other, reply}, 0, {event, other, reply}},
       {"with a number that is none", {bad}, 1460, {bad}},
       {"silent", {}, 1460, {}}});
}

TEST_F(ExchangeTest, RequestsThatWereNotWrittenAreNotWaitedFor) {
  platform::Computer::own().setClockSpeed(5);  // the limit below is most of a second
  NpaProtocol protocol;
  link(protocol);
  const DWORD start = GetTickCount();
  // An error of the wire is kept as it is. Status 0 with only 3 of the 6 bytes written becomes
  // 1460, and the attribute still tells the 3.
  for (auto [status, written, expected] : {std::tuple(5, 0, 5), std::tuple(0, 3, 1460)}) {
    wire_.onWrite = [&](Data& data) {
      data.setStatus(status);
      data.setAttribute(written);
    };
    Data request = parseHex("a5 00 03 50 01 00");
    protocol.doWriteNpa(request);
    EXPECT_EQ(request.getStatus(), expected);
    EXPECT_EQ(request.getAttribute(), written);
  }
  // The status alone would not do, as a wait that ran out would also give 1460; the time shows
  // that there was none.
  EXPECT_LT(GetTickCount() - start, 4000u);
}

// The notice and the reply come on the thread that reads, at any moment of the writer's.
TEST_F(ExchangeTest, NoReplyIsLostBehindANotice) {
  platform::Computer::own().setClockSpeed(1);
  NpaProtocol protocol;
  link(protocol);
  Event written(false);
  Thread reader([&](ThreadRun& run) -> DWORD {
    // The limit lets the reader end by itself when the writer has stopped writing, as after a
    // failed assertion.
    for (int i = 0; !run.isStopping() && written.wait(10000); ++i) {
      if (run.isStopping()) break;
      // Odd rounds bring the notice and the reply as two blocks, even ones as a single block, so
      // both ways are tried against the writer's timing.
      if (i % 2) say("a5 00 05 40 ff 80 00 00");
      say(i % 2 ? "a5 00 04 40 01 00 2a" : "a5 00 05 40 ff 80 00 00 a5 00 04 40 01 00 2a");
    }
    return 0;
  });
  reader.start();
  wire_.onWrite = [&](Data&) { written.set(); };
  const DWORD start = GetTickCount();
  for (int i = 0; i < 1000; ++i) {
    Data request = parseHex("a5 00 03 50 01 00");
    protocol.doWriteNpa(request);
    ASSERT_EQ(request.getStatus(), 0) << i;
  }
  EXPECT_LT(GetTickCount() - start, 4000u);
  // The stop is requested before the event is set, so that the reader, once awake, leaves the loop
  // instead of sending another reply.
  reader.requestStop();
  written.set();
}

// Otherwise it would take the next command for the one that was answered. And where the answer has ended the writing,
// the printer has the command, whatever the wire says.
TEST_F(ExchangeTest, TheWireHearsOfAnAnswerBeforeTheNextCommand) {
  // Draws out onAnswered by 100 ms. Were the writer let go before it returns, isOver would still
  // be false when the test looks at it.
  struct Protocol : NpaProtocol {
    void onAnswered() override {
      hasAnswer.set();
      Sleep(100);
      isOver = true;
    }
    Event hasAnswer;
    std::atomic<bool> isOver = false;
  };
  platform::Computer::own().setClockSpeed(1);
  for (int status : {ERROR_SUCCESS, ERROR_TIMEOUT}) {
    Protocol protocol;
    link(protocol);
    Thread reader([&](ThreadRun&) {
      say("a5 00 04 40 01 00 2a");
      return 0;
    });
    // Starting the reader here ensures that the answer comes only after the request is on its way.
    // In the second round the write does not return until the answer is being handled, and then
    // reports 1460; the request must end with 0 all the same.
    wire_.onWrite = [&](Data& data) {
      reader.start();
      if (status) protocol.hasAnswer.wait(INFINITE);
      data.setStatus(status);
    };
    Data request = parseHex("a5 00 03 50 01 00");
    protocol.doWriteNpa(request);
    EXPECT_EQ(request.getStatus(), 0);
    EXPECT_TRUE(protocol.isOver);
    // The reader may still be inside the protocol when the write returns, and the next round
    // replaces both.
    reader.join(INFINITE);
  }
}

// Uses packets of 4096 bytes, 4091 of them data, with acknowledgement.
class PrintProtocolTest : public ExchangeTest {
protected:
  PrintProtocolTest() { link(protocol_); }

  PrintProtocol protocol_{4096, true, true};
};

TEST_F(PrintProtocolTest, WrapsPrintData) {
  wire_.onWrite = [&](Data&) { say("a5 00 02 00 00"); };
  Data data(10000, 7);
  protocol_.doWrite(data);
  // 4091 + 4091 + 1818 = 10000; the last length is 1818 + 2 = 1820, or 07 1C.
  EXPECT_THAT(takeSent(), ElementsAre("a5 0f fd 10 00 4091 * 07", "a5 0f fd 10 00 4091 * 07",
                                      "a5 07 1c 10 00 1818 * 07"));
  EXPECT_EQ(data.getStatus(), 0);
  EXPECT_EQ(data.getAttribute(), 10000);
  EXPECT_EQ(data.size(), 0u);
  EXPECT_THAT(takeReceived(), IsEmpty());
  // The first block has 01 at byte 4 and the second is shorter than a header, so neither is an
  // acknowledgement and both go up.
  say("a5 00 03 50 01 00");
  say("a5 00 02");
  EXPECT_THAT(takeReceived(), ElementsAre("a5 00 03 50 01 00", "a5 00 02"));
}

TEST_F(PrintProtocolTest, SendsARefusedPacketAgain) {
  int sends = 0;
  // Refuses the second send only, so the packet with the remaining 909 bytes goes out twice, at
  // least the retry pause apart.
  wire_.onWrite = [&](Data&) { say(++sends == 2 ? "a5 00 02 80 00" : "a5 00 02 00 00"); };
  Data data(5000, 7);
  const DWORD start = GetTickCount();
  protocol_.doWrite(data);
  EXPECT_GE(GetTickCount() - start, 1000u);
  EXPECT_THAT(takeSent(),
              ElementsAre("a5 0f fd 10 00 4091 * 07", "a5 03 8f 10 00 909 * 07", "a5 03 8f 10 00 909 * 07"));
  EXPECT_EQ(data.getStatus(), 0);
  EXPECT_EQ(data.getAttribute(), 5000);
}

TEST_F(PrintProtocolTest, KeepsWhatThePrinterDoesNotTake) {
  // The first packet is accepted, then each row answers in its own way. Refusals give 1 + 45 = 46
  // sends. Silence gives 1 + 1 = 2, for it brings no repeat, and a block with 01 at byte 4 counts
  // as silence. What remains is 10000 - 4091 = 5909 bytes.
  for (auto [answer, expected, sends] : {std::tuple("a5 00 02 80 00", 22, 46u), std::tuple("", 1460, 2u),
                                         std::tuple("a5 00 03 50 01 00", 1460, 2u)}) {
    bool isFirst = true;
    wire_.onWrite = [&](Data&) {
      if (std::string block = std::exchange(isFirst, false) ? "a5 00 02 00 00" : answer; !block.empty())
        say(block);
    };
    Data data(10000, 7);
    protocol_.doWrite(data);
    EXPECT_EQ(data.getStatus(), expected);
    EXPECT_EQ(data.getAttribute(), 4091);
    EXPECT_EQ(data.size(), 5909u);
    EXPECT_EQ(takeSent().size(), sends);
  }
}

TEST_F(ProtocolFixture, EscDataComesUpFrameByFrame) {
  EscDataProtocol protocol;
  link(protocol);
  // The leading 01 belongs to no frame and is skipped. The second frame announces two bytes of
  // data and has only aa, so it waits for bb from the next read.
  say("01 1b 53 53 00 00 00 00 00 1b 73 64 02 00 00 00 00 aa");
  EXPECT_THAT(takeReceived(), ElementsAre("1b 53 53 00 00 00 00 00"));
  say("bb 1b 73 64 02 00 00 00 00 cc");
  EXPECT_THAT(takeReceived(), ElementsAre("1b 73 64 02 00 00 00 00 aa bb"));
  // The frame with cc still lacks a byte. Without this call the next frame's first byte would be
  // taken for it.
  protocol.clearPendingData();
  say("1b 53 53 00 00 00 00 00");
  EXPECT_THAT(takeReceived(), ElementsAre("1b 53 53 00 00 00 00 00"));
}

}  // namespace
}  // namespace kiv
