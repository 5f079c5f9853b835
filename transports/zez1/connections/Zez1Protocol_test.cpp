#include "transports/zez1/connections/Zez1Protocol.h"

#include "framework/devices/DamagedJob.h"
#include "framework/threads/Thread.h"
#include "transports/common/protocols/ProtocolFixture.h"
#include "transports/zez1/connections/PlayedZez1Printer.h"
#include "transports/zez1/connections/Zez1NpaProtocol.h"
#include "transports/zez1/connections/Zez1Session.h"
#include "transports/zez1/connections/Zez1Visitors.h"

namespace kiv {
namespace {

using State = PlayedZez1Printer::State;

std::string makeDocument(size_t size) {
  std::string document;
  for (unsigned i = 0; document.size() < size; ++i) document += std::to_string(i * 7919) + " ";
  return document.substr(0, size);
}

class Zez1ProtocolTest : public ProtocolFixture {
protected:
  Zez1ProtocolTest() {
    protocol_.setSide(0, &device_);
    protocol_.setSide(1, &printer_);
    printer_.setSide(0, &protocol_);
  }
  ~Zez1ProtocolTest() override {
    speed(1);
    protocol_.stopReading();
  }
  static void speed(double factor) { platform::Computer::own().setClockSpeed(factor); }
  void open() {
    EXPECT_EQ(protocol_.open(), 0);
    printer_.takeHeard();
  }
  /// Writes it, and answers its status and how much of it was written.
  std::pair<int, int> write(const std::string& text) {
    Data data(text);
    protocol_.doWrite(data);
    EXPECT_EQ(data.size() + data.getAttribute(), text.size());
    return {data.getStatus(), data.getAttribute()};
  }
  void hear(const std::string& datagram) {
    Data data = parseHex(datagram);
    protocol_.doAccept(data);
  }

  PlayedZez1Printer printer_;
  Zez1Protocol protocol_;
};

const std::pair<int, int> kSilent300{1460, 300};

TEST_F(Zez1ProtocolTest, OpensADeviceThatNamesThisComputerAsItsOwner) {
  const Lines once{"open"};
  const struct {
    bool isOn;
    DWORD owner;
    WORD port;
    int code;
    Lines heard;
  } cases[] = {
      {true, addressOf(1), PlayedZez1Printer::kHostPort, 0, once},
      {true, addressOf(1), 50001, 170, once},
      {true, addressOf(9), PlayedZez1Printer::kHostPort, 170, once},
      {true, 0, 0, 170, Lines(5, "open")},
      {false, 0, 0, 29, {"open", "close"}},
  };
  speed(50);
  for (const auto& known : cases) {
    printer_.change([&](State& state) {
      state.isOn = known.isOn;
      state.owner = known.owner;
      state.ownerPort = known.port;
    });
    EXPECT_EQ(protocol_.open(), known.code);
    EXPECT_EQ(printer_.takeHeard(), known.heard);
    if (known.code == 0) protocol_.release();
    printer_.takeHeard();
  }
}

TEST_F(Zez1ProtocolTest, SendsEverLargerChunks) {
  open();
  const std::string document = makeDocument(400'000);
  EXPECT_EQ(write(document.substr(0, 350)), std::pair(0, 350));
  EXPECT_EQ(printer_.takeHeardData(), (Lines{"data 1: 100", "data 2: 200", "data 3: 50"}));
  EXPECT_EQ(write(document.substr(350)), std::pair(0, 399'650));
  const Lines heard = printer_.takeHeardData();
  EXPECT_EQ(heard.front(), "data 4: 300");
  EXPECT_EQ(heard.at(11), "data 15: 1400");
  EXPECT_EQ(heard.at(251), "data 255: 1400");
  EXPECT_EQ(heard.at(252), "data 0: 1400");
  EXPECT_EQ(printer_.getDocument(), document);
  EXPECT_EQ(protocol_.release(), 0);
  EXPECT_EQ(write("late"), std::pair(1460, 0));
}

// The third chunk or its acknowledgement is lost, and the writer goes on with the rest or gives up.
TEST_F(Zez1ProtocolTest, PrintsEveryByteOnceWhateverIsLost) {
  const std::string document = makeDocument(1000), other = "\xA5\x01 the next command";
  const Lines afterAnswer{"data 4: 200", "data 5: 200"},
      afterData{"data 3: 200", "data 4: 200", "data 5: 200", "data 6: 100"};
  const struct {
    int State::*lost;
    std::string next;
    std::string printed;
    Lines heard;
  } cases[] = {
      {&State::lostAnswer, document.substr(300), document, afterAnswer},
      {&State::lostData, document.substr(300), document, afterData},
      {&State::lostAnswer, other, document.substr(0, 600) + other, {"data 4: 19"}},
      {&State::lostData, other, document.substr(0, 300) + other, {"data 3: 19"}},
  };
  for (const auto& known : cases) {
    Zez1Protocol protocol;
    protocol.setSide(0, &device_);
    protocol.setSide(1, &printer_);
    printer_.setSide(0, &protocol);
    printer_.change([&](State& state) {
      state.document.clear();
      state.*known.lost = 3;
    });
    speed(50);
    EXPECT_EQ(protocol.open(), 0);
    Data data(document);
    protocol.doWrite(data);
    EXPECT_EQ(std::pair(data.getStatus(), data.getAttribute()), kSilent300);
    printer_.takeHeard();
    Data next(known.next);
    protocol.doWrite(next);
    EXPECT_EQ(next.getStatus(), 0);
    EXPECT_EQ(next.getAttribute(), static_cast<int>(known.next.size()));
    EXPECT_EQ(printer_.getDocument(), known.printed);
    EXPECT_EQ(printer_.takeHeardData(), known.heard);
    EXPECT_EQ(protocol.release(), 0);
  }
}

TEST_F(Zez1ProtocolTest, SparesAWriterWhatThePrinterHasAlsoInSmallerBlocks) {
  open();
  printer_.change([](State& state) { state.lostAnswer = 1; });
  speed(50);
  EXPECT_EQ(write("a page"), std::pair(1460, 0));
  speed(1);
  for (std::string block : {"a ", "pa", "ge, and a page"})
    EXPECT_EQ(write(block), std::pair(0, int(block.size())));
  EXPECT_EQ(printer_.getDocument(), "a page, and a page");
}

// Whoever sends one again means it. But a document that waits meanwhile is still spared its repeat.
TEST_F(Zez1ProtocolTest, SparesNoCommand) {
  open();
  speed(50);
  auto send = [&](const std::string& text) {
    Data command(text);
    protocol_.writeCommand(command);
    return command.getStatus();
  };
  printer_.change([](State& state) { state.lostAnswer = 1; });
  EXPECT_EQ(write("a page"), std::pair(1460, 0));
  printer_.change([](State& state) { state.lostAnswer = 2; });
  EXPECT_EQ(send("<?>"), 1460);
  speed(1);
  EXPECT_EQ(send("<?>"), 0);
  EXPECT_EQ(write("a page"), std::pair(0, 6));
  EXPECT_EQ(printer_.getDocument(), "a page<?><?>");
}

// Its acknowledgement is lost, and what the printer says next is an old answer, which a busy computer has heard late.
TEST_F(Zez1ProtocolTest, PutsNothingInThePlaceOfAnAnsweredCommand) {
  open();
  EXPECT_EQ(write("a page"), std::pair(0, 6));
  printer_.change([](State& state) {
    state.lostAnswer = 2;
    state.hasOldAnswer = true;
  });
  Thread reader([&](ThreadRun&) {
    while (printer_.getDocument() != "a page<?>") Sleep(10);
    Sleep(100);
    protocol_.noteAnswer();
    return 0;
  });
  reader.start();
  Data command("<?>");
  protocol_.writeCommand(command);
  reader.join(INFINITE);
  EXPECT_EQ(write("another"), std::pair(0, 7));
  EXPECT_EQ(printer_.getDocument(), "a page<?>another");
}

/// The third chunk, of 300 bytes, has got no answer. It may still come.
class Zez1StrayTest : public Zez1ProtocolTest {
protected:
  Zez1StrayTest() {
    open();
    loseData(3);
    EXPECT_EQ(writeUpTo(600), 1460);
  }
  void loseData(int number) {
    printer_.change([=](State& state) { state.lostData = number; });
  }
  int writeUpTo(size_t end) {
    speed(20);
    const auto [code, count] = write(document_.substr(written_, end - written_));
    speed(1);
    written_ += count;
    return code;
  }
  void letItCome() { printer_.hearLate(3, document_.substr(300, 300)); }

  static constexpr size_t kRound = 300 + 256 * 200;  // where its number is due again
  const std::string document_ = makeDocument(kRound + 1000);
  size_t written_ = 0;
};

TEST_F(Zez1StrayTest, GoesOnWhenItComesAfterItsRepeat) {
  EXPECT_EQ(writeUpTo(1000), 0);
  letItCome();
  EXPECT_EQ(writeUpTo(document_.size()), 0);
  EXPECT_EQ(printer_.getDocument(), document_);
}

TEST_F(Zez1StrayTest, GivesUpWhenThePrinterHasOneOfTwoChunks) {
  loseData(3);
  EXPECT_EQ(writeUpTo(1000), 1460);
  letItCome();
  EXPECT_EQ(writeUpTo(1000), kDamagedJob);
}

TEST_F(Zez1StrayTest, GivesUpWhenItComesInTheNextRoundOfNumbers) {
  EXPECT_EQ(writeUpTo(kRound), 0);
  letItCome();
  EXPECT_EQ(writeUpTo(document_.size()), kDamagedJob);
}

TEST_F(Zez1ProtocolTest, RepeatsAChunkAsItWasWhereAnswersComeTwice) {
  const std::string document = makeDocument(800);
  open();
  EXPECT_EQ(write(document.substr(0, 300)), std::pair(0, 300));
  hear("5a 45 5a 31 00 30 02 00 00 00 00 00 00 00");
  printer_.change([](State& state) { state.lostData = 3; });
  speed(20);
  EXPECT_EQ(write(document.substr(300)), std::pair(1460, 0));
  speed(1);
  printer_.takeHeard();
  EXPECT_EQ(write(document.substr(300)), std::pair(0, 500));
  EXPECT_EQ(printer_.takeHeardData(), (Lines{"data 3: 300", "data 4: 200"}));
  EXPECT_EQ(printer_.getDocument(), document);
}

TEST_F(Zez1ProtocolTest, WaitsForAPrinterWithoutPaper) {
  open();
  printer_.change([](State& state) { state.isFull = true; });
  EXPECT_EQ(write("a page"), std::pair(122, 0));
  EXPECT_EQ(write("a page"), std::pair(122, 0));
  speed(100);
  Event().wait(40'000);  // ten questions that it refuses
  speed(1);
  printer_.change([](State& state) { state.isFull = false; });
  EXPECT_EQ(write("a page"), std::pair(0, 6));
  EXPECT_EQ(printer_.getDocument(), "a page");
}

TEST_F(Zez1ProtocolTest, TakesNoAnswerForAnother) {
  open();
  printer_.change([](State& state) { state.mixesUp = true; });
  speed(50);
  EXPECT_EQ(write("a page"), std::pair(1460, 0));
  EXPECT_EQ(protocol_.getCache(), 1460);
}

TEST_F(Zez1ProtocolTest, BringsUpTheCacheAsPrintersOnUsbSendIt) {
  Zez1CacheVisitor visitor;
  visitor.setDevice(&device_);
  protocol_.doAccept(visitor);
  EXPECT_EQ(visitor.getResult(), 0);
  EXPECT_EQ(takeReceived(), Lines{"a5 00 07 50 e0 81 00 ff 11 22"});
}

TEST_F(Zez1ProtocolTest, BringsUpEachReplyOnce) {
  const std::string head = "5a 45 5a 31 00 40 ", tail = " 00 00 00 00 00 00 01 ";
  const struct {
    std::string number, content;
    Lines received;
    std::string acknowledged;
  } cases[] = {{"01", "11", {"11"}, "80 1"},
               {"01", "11", {}, "80 1"},
               {"03", "33", {}, "80 1"},
               {"02", "", {}, "80 2"},
               {"03", "33", {"33"}, "80 3"}};
  for (const auto& known : cases) {
    hear(head + known.number + tail + known.content);
    EXPECT_EQ(takeReceived(), known.received);
    EXPECT_EQ(printer_.takeHeard(), Lines{known.acknowledged});
  }
}

class Zez1SessionTest : public Zez1ProtocolTest {
protected:
  Zez1SessionTest() {
    session_.setSide(0, &client_);
    session_.setSide(1, &npa_);
    npa_.setSide(0, &session_);
    npa_.setSide(1, &protocol_);
    protocol_.setSide(0, &npa_);
    EXPECT_EQ(session_.open(), 0);
    printer_.opened.reset();
  }
  ~Zez1SessionTest() override { session_.stopReading(); }
  /// Returns when the session tries to get the printer back.
  void losePrinter() {
    printer_.change([](State& state) { state.isOn = false; });
    speed(50);
    EXPECT_TRUE(printer_.opened.wait(100'000));
  }

  /// Counts how often the printer was switched on. Its cache comes, too, whenever the session is opened.
  struct Client : Device {
    using Device::doAccept;
    void doAccept(Data& data) override {
      if (showHex(data) != "a5 00 05 40 ff 01 00 00") return;
      ++alerts;
      arrived.set();
    }
    std::atomic<int> alerts = 0;
  };

  Client client_;
  Zez1Session session_{""};
  Zez1NpaProtocol npa_;
};

TEST_F(Zez1SessionTest, GoesOnWhenThePrinterIsBack) {
  const std::string document = makeDocument(5000);
  Data first(document.substr(0, 2000)), rest(document.substr(2000));
  session_.doWrite(first);
  EXPECT_EQ(first.getAttribute(), 2000);
  losePrinter();
  session_.doWrite(rest);
  EXPECT_EQ(rest.getStatus(), 1460);
  EXPECT_EQ(rest.size(), 3000u);
  printer_.change([](State& state) { state.isOn = true; });
  EXPECT_TRUE(client_.arrived.wait(100'000));
  speed(1);
  session_.doWrite(rest);
  EXPECT_EQ(rest.getStatus(), 0);
  EXPECT_EQ(printer_.getDocument(), document);
  EXPECT_EQ(session_.release(), 0);
  EXPECT_EQ(client_.alerts, 1);
}

// The last chunk before the loss has got no answer.
TEST_F(Zez1SessionTest, AsksTheLostSessionWhatItHasTaken) {
  const struct {
    const char* name;
    void (*change)(State& state);
    int code;
  } cases[] = {
      {"lost", [](State& state) { state.lostData = state.expected; }, 0},
      {"taken", [](State& state) { state.lostAnswer = state.expected; }, 0},
      {"it counts otherwise", [](State& state) { state.expected += 7; }, kDamagedJob},
      {"it does not tell", [](State& state) { state.isHung = true; }, kDamagedJob},
  };
  for (const auto& known : cases) {
    printer_.change([&](State& state) {
      state.document.clear();
      state.isOffAfterData = true;
      known.change(state);
    });
    printer_.takeHeard();
    Data first(std::string("a page")), again = first;
    speed(50);
    session_.doWrite(first);
    EXPECT_EQ(first.getStatus(), 1460);
    while (std::ranges::count(printer_.takeHeard(), "2 0") == 0) Sleep(500);  // it is asked for its cache
    client_.arrived.reset();
    printer_.change([](State& state) { state.isOn = true; });
    EXPECT_TRUE(client_.arrived.wait(1'000'000));
    speed(1);
    session_.doWrite(again);
    EXPECT_EQ(again.getStatus(), known.code) << known.name;
    EXPECT_EQ(printer_.getDocument(), "a page") << known.name;
  }
  EXPECT_EQ(session_.release(), 0);
}

// Its opens and closes of the first absence may still have been under way.
TEST_F(Zez1SessionTest, TrustsNoDenialSoonAfterAnOpenWithoutAnAnswer) {
  losePrinter();
  EXPECT_TRUE(printer_.opened.wait(100'000));
  client_.arrived.reset();
  printer_.change([](State& state) { state.isOn = true; });
  EXPECT_TRUE(client_.arrived.wait(100'000));
  printer_.change([](State& state) { state.isOn = false; });
  Data page(std::string("a page"));
  session_.doWrite(page);
  while (std::ranges::count(printer_.takeHeard(), "2 0") == 0) Sleep(500);
  client_.arrived.reset();
  printer_.change([](State& state) { state.isOn = true; });
  EXPECT_TRUE(client_.arrived.wait(100'000));
  speed(1);
  session_.doWrite(page);
  EXPECT_EQ(page.getStatus(), kDamagedJob);
  EXPECT_EQ(session_.release(), 0);
}

TEST_F(Zez1SessionTest, LeavesALostPrinterInPeaceWhenItIsClosed) {
  losePrinter();
  speed(1);
  const DWORD start = GetTickCount();
  EXPECT_EQ(session_.release(), 0);
  EXPECT_LT(GetTickCount() - start, 3000u);
  EXPECT_EQ(printer_.takeHeard().back(), "close");
  printer_.change([](State& state) { state.isOn = true; });
  session_.startSessionRecovery();
  EXPECT_FALSE(printer_.opened.wait(200));
  EXPECT_EQ(client_.alerts, 0);
}

}  // namespace
}  // namespace kiv
