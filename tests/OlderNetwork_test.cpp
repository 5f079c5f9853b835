// People print to a printer that speaks in numbered datagrams.

#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

class OlderNetworkStory : public PrintStory {
protected:
  static constexpr DWORD kCellar = 16385;

  OlderNetworkStory() {
    connectToOlderNetwork("Cellar");
    EXPECT_EQ(call<api::KivInitialize>(), 0);
    EXPECT_EQ(call<api::KivGetClientId>(&client_, nullptr), 0);
  }
  ~OlderNetworkStory() override {
    computer().setClockSpeed(1);
    EXPECT_EQ(call<api::KivUninitialize>(), 0);
  }

  static std::string getDocument(int number) {
    return computer().read("C:\\zez1dev\\0200001A2B3C\\document-" + std::to_string(number) + ".prn");
  }
  /// Asks the printer for its serial number, and answers how long that took.
  DWORD askForNumber() {
    const BYTE question[] = {0xA5, 0, 7, 0x50, 0xE0, 0x81, 0, 2, 0, 0x16};
    BYTE answer[32];
    LONG length = 0;
    const DWORD start = GetTickCount();
    EXPECT_EQ(call<api::KivExchangeNpaPrinter>(client_, kCellar, question, LONG{sizeof question}, answer,
                                               LONG{sizeof answer}, &length),
              0);
    EXPECT_EQ(std::string(reinterpret_cast<char*>(answer) + 11, 6), "1A2B3C");
    return GetTickCount() - start;
  }

  LONG client_ = 0;
};

TEST_F(OlderNetworkStory, ADocumentIsCalledPrintedWhenThePrinterHasItWhole) {
  std::string letter;
  while (letter.size() < 200'000) letter += std::to_string(letter.size()) + " ";
  letter += "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  const std::string print = "print Cellar " + write("letter.prn", letter) + " --wait";
  EXPECT_THAT(spool(print), EndsWith("printed\n")) << device_->output();
  EXPECT_TRUE(getDocument(1) == letter);

  // A late chunk takes the place of its smaller repeat.
  device_->order("hold 8");
  computer().setClockSpeed(5);
  EXPECT_THAT(spool(print), HasSubstr("exit 1")) << device_->output();
  EXPECT_LT(getDocument(2).size(), 10'000u);

  EXPECT_THAT(spool(print), EndsWith("printed\n")) << device_->output();
  EXPECT_TRUE(getDocument(3) == letter);
}

TEST_F(OlderNetworkStory, ThereIsNoPaperForAQuarterOfAnHour) {
  std::string letter;
  while (letter.size() < 700'000) letter += std::to_string(letter.size()) + " ";
  letter += "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  device_->order("jam 20000");
  spool("print Cellar " + write("letter.prn", letter));
  expectToWait(15);
  device_->order("jam 0");
  waitForJobs(" printed\n", std::chrono::milliseconds(500));
  EXPECT_TRUE(getDocument(1) == letter);
  EXPECT_EQ(getDocument(2), "");
}

// A command must not be repeated, or swallowed, because the printer's word of having it was lost.
TEST_F(OlderNetworkStory, AnAnswerIsAsGoodAsAnAcknowledgement) {
  EXPECT_EQ(call<api::KivOpenPrinter>(client_, kCellar), 0);
  auto countQuestions = [this] {
    const std::string told = device_->output();
    int count = 0;
    for (size_t at = 0; (at = told.find("serial number?", at)) != told.npos; ++at) ++count;
    return count;
  };
  device_->order("lose acknowledgement");
  // A busy machine may take its time, but nobody may wait for the acknowledgement.
  computer().setClockSpeed(0.05);
  EXPECT_LT(askForNumber(), 1000u);
  EXPECT_EQ(countQuestions(), 1);
  EXPECT_LT(askForNumber(), 1000u);
  EXPECT_EQ(countQuestions(), 2);
  computer().setClockSpeed(1);
  EXPECT_EQ(call<api::KivClosePrinter>(client_, kCellar), 0);
}

/// The printer is off, and a router has given its address to another one.
TEST_F(OlderNetworkStory, AnotherPrinterHasTheAddress) {
  const std::string letter = "HELLO\x1B*\x82" + std::string(4, '\0') + "\xAC";
  replaceDevice("zez1dev " + computer().address(50) + ",0200001A2B3D,OTHER,12AB3456");
  spool("print Cellar " + write("letter.prn", letter));
  expectToWait(2);
  EXPECT_THAT(spool("jobs"), HasSubstr(kReplaced));
  replaceDevice("zez1dev " + computer().address(51) + ",0200001A2B3C,DEMO,12AB3456");
  waitForJobs(" printed\n", std::chrono::milliseconds(500));
  EXPECT_EQ(getDocument(1), letter);
}

/// Routers give addresses anew while a printer has half of a document.
struct Pursuit {
  struct Move {
    const char* printer;
    int address;
  };
  const char* name;
  std::vector<std::vector<Move>> moves;  // a minute passes behind each line of them
};
class PursuitStory : public OlderNetworkStory, public testing::WithParamInterface<Pursuit> {};
INSTANTIATE_TEST_SUITE_P(, PursuitStory,
                         testing::Values(Pursuit{"ToAnother", {{{"1", 52}}}},
                                         Pursuit{"Twice", {{{"1", 52}}, {{"1", 53}}}},
                                         Pursuit{"BothSwap", {{{"1", 52}, {"2", 50}, {"1", 51}}}}),
                         [](auto& story) { return std::string(story.param.name); });

TEST_P(PursuitStory, ADocumentFollowsThePrinter) {
  std::string letter;
  while (letter.size() < 100'000) letter += std::to_string(letter.size()) + " ";
  letter += "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  device_->tell("quit");
  device_->wait();
  device_.emplace(computer().start("zez1dev " + computer().address(50) + ",0200001A2B3C,DEMO,12AB3456 " +
                                   computer().address(51) + ",0200001A2B3D,OTHER,12AB3456"));
  device_->waitForOutput("2: on, at");
  device_->order("jam 20000");
  spool("print Cellar " + write("letter.prn", letter));
  device_->waitForOutput("printer: jammed");
  for (const auto& moves : GetParam().moves) {
    for (auto [printer, address] : moves)
      device_->order(std::string(printer) + ": move " + computer().address(address));
    expectToWait(1);
  }
  device_->order("jam 0");
  waitForJobs(" printed\n", std::chrono::milliseconds(500));
  EXPECT_TRUE(getDocument(1) == letter) << device_->output();
}

using OlderNetworkStoryOnLan = OlderNetworkStory;
TEST_F(OlderNetworkStoryOnLan, ANewPrinterGetsNoAddressUnasked) {
  device_->order("show 0.0.0.0");
  search("ZEZ1");
  EXPECT_THAT(device_->output(), Not(HasSubstr("gets the address")));
}

}  // namespace
}  // namespace kiv
