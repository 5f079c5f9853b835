// Paper runs out on the last page, or somebody opens the cover: the printer has every byte of the document, and says
// nothing until it can go on. Nobody may take that for a failure, and print the page again.

#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::HasSubstr;

struct Road {
  const char* name;
  std::string_view transport;
  const char *printer, *folder;
  const char *off, *on, *restart;  // what the device is told
};
void PrintTo(const Road& road, std::ostream* out) {
  *out << road.name;
}
constexpr Road kRoads[] = {
    {"Usb1", "USB1", "8193", "allinone\\AB12", "unplug", "plug", "power on"},
    {"Vud3", "VUD3", "18433", "netdev\\0200001A2B3C", "off silent", "on", "restart"},
    {"Zez1", "ZEZ1", "16385", "zez1dev\\0200001A2B3C", "off", "on", "restart"},
};

/// On each road, and the printer is asked to report the end of each job, or not.
class LastPageStory : public PrintStory, public testing::WithParamInterface<std::tuple<Road, bool>> {
protected:
  LastPageStory() {
    connect();
    if (std::get<bool>(GetParam())) askForTrueEnd(road_.transport.data(), road_.printer);
    for (int line = 0; document_.size() < 50'000; ++line) document_ += "line " + std::to_string(line) + "\n";
    document_ += kEnd;
  }

  void printUntilItStops() {
    device_->order("jam " + std::to_string(document_.size()));
    spool("print Office " + write("last.prn", document_));
    device_->waitForOutput("printer: jammed");
  }
  void waitFor(const std::string& text) { waitForJobs(text, std::chrono::milliseconds(500)); }
  /// What comes behind it is not held up, and not damaged.
  void expectNextIsWhole() {
    const std::string next = "next" + kEnd;
    spool("print Office " + write("next.prn", next));
    waitFor("next.prn                 12 of 12                 printed\n");
    EXPECT_EQ(getDocumentsIn(road_.folder).back(), next);
  }
  long countPrinted() { return std::ranges::count(getDocumentsIn(road_.folder), document_); }

  inline static const std::string kEnd = "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  const Road& road_ = std::get<Road>(GetParam());
  std::string document_;

private:
  void connect() {
    if (road_.transport == "USB1") plugIn();
    if (road_.transport == "VUD3") connectToNetwork();
    if (road_.transport == "ZEZ1") connectToOlderNetwork("Office");
  }
};

std::string nameOf(const testing::TestParamInfo<std::tuple<Road, bool>>& info) {
  const auto& [road, isReported] = info.param;
  return road.name + std::string(isReported ? "Reported" : "Unreported");
}

using NoPaperStory = LastPageStory;
INSTANTIATE_TEST_SUITE_P(, NoPaperStory, testing::Combine(testing::ValuesIn(kRoads), testing::Bool()),
                         nameOf);

TEST_P(NoPaperStory, SomebodyBringsSome) {
  printUntilItStops();
  expectToWait(3);
  EXPECT_EQ(spool("hold 1"), "exit 1");  // the printer has all of it
  EXPECT_THAT(spool("jobs"), HasSubstr(" printing: Waiting for the printer"));
  device_->order("jam 0");
  waitFor(" printed\n");
  EXPECT_EQ(countPrinted(), 1);
  expectNextIsWhole();
}

INSTANTIATE_TEST_SUITE_P(, LastPageStory,
                         testing::Values(std::tuple(kRoads[0], false), std::tuple(kRoads[1], true),
                                         std::tuple(kRoads[2], false)),
                         nameOf);

TEST_P(LastPageStory, ItIsCancelled) {
  printUntilItStops();
  EXPECT_EQ(spool("cancel 1"), "");
  letPass(std::chrono::minutes(3));
  EXPECT_THAT(spool("jobs"), HasSubstr(" deleting: Waiting for the printer"));
  device_->order("jam 0");
  waitFor(" cancelled\n");
  expectNextIsWhole();
}

/// The next one asks for a new job again and again, and hears of all of them when there is paper.
TEST_P(LastPageStory, TheHostIsKilled) {
  printUntilItStops();
  killHost();
  letPass(std::chrono::minutes(3));
  device_->order("jam 0");
  waitFor("50008 of 50008           printed\n");
  EXPECT_EQ(countPrinted(), 2);
  expectNextIsWhole();
}

/// In the evening; and in the morning somebody brings paper. All programs are told to end, and the host may be quicker.
TEST_P(LastPageStory, TheComputerIsSwitchedOff) {
  printUntilItStops();
  expectToWait(3);
  killHost();
  spooler_->end();
  device_->order("jam 0");
  spooler_.emplace(startSpooler());
  waitFor("error: not marked as printed");
  EXPECT_EQ(countPrinted(), 1);
  expectNextIsWhole();
}

/// It works, but says nothing of this job: all others would wait for it for good.
TEST_P(LastPageStory, ThePrinterAnswersAllButTheEnd) {
  device_->order("ends off");
  spool("print Office " + write("last.prn", document_));
  waitFor("error: not marked as printed");
  device_->order("ends on");
  expectNextIsWhole();
}

TEST_P(LastPageStory, ThePrinterIsSwitchedOffAndOn) {
  printUntilItStops();
  device_->order(road_.restart);
  waitFor("error: not marked as printed");
  expectNextIsWhole();
}

/// One that speaks in numbered datagrams cannot be told from one without paper.
TEST_P(LastPageStory, ThePrinterIsAway) {
  printUntilItStops();
  device_->order(road_.off);
  const bool isWaitedFor = road_.transport == "ZEZ1";
  if (isWaitedFor)
    expectToWait(3);
  else
    waitFor("error: not marked as printed");
  device_->order("jam 0");
  device_->order(road_.on);
  if (isWaitedFor) waitFor(" printed\n");
  expectNextIsWhole();
}

}  // namespace
}  // namespace kiv
