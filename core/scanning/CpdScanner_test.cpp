/*
 * Drives the scanner through its client calls against a simulated device and checks three things:
 * the codes returned, the commands the device heard, and what the clients were told. The device
 * answers by itself where a test gave it answers for a command. Elsewhere the test lets it speak
 * at a chosen moment, which is how late, missing and colliding answers are produced. Callbacks
 * collect their events in the fixture, and reading them also empties the list, so each check
 * covers only what came since the last one.
 */
#include "core/scanning/CpdScanner.h"

#include <gmock/gmock.h>
#include <sysinfoapi.h>

#include "core/printing/CpdPrinter.h"
#include "core/standin/CoreFixture.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr DWORD kHandle = 8593;
constexpr char kGo[] = "1b 53 47 00 00 00 00 00";
constexpr char kAbort[] = "1b 53 41 00 00 00 00 00";
constexpr char kStatus[] = "1b 53 53 00 00 00 00 00";
constexpr char kVersionQuestion[] = "1b 53 56 00 00 00 00 00";
constexpr char kVersion[] = "1b 73 76 00 00 00 00 00";
constexpr char kScanData[] = "1b 73 64 04 00 00 00 00 de ad be ef";

std::string written(const std::string& command) {
  return "write " + command;
}

// The callbacks are static and get no pointer to the test, so they find it through current. They
// may run on another thread than the test, which is why the list of events is guarded.
class CpdScannerTest : public CoreFixture {
protected:
  CpdScannerTest() {
    current = this;
    addDevice(CpdScanner::kName, kHandle);
  }

  // The scanner keeps its settings in const members, fixed when it is constructed. A test
  // therefore calls this before the first open.
  static void set(const char* name, DWORD value) {
    RegistryKey(std::string(kProduct) + "Settings", true).setValue(name, value);
  }
  static int open(LONG clientId) { return CoreFixture::open<Scanners>(clientId, kHandle); }
  static int close(LONG clientId) { return CoreFixture::close<Scanners>(clientId, kHandle); }
  static int start(LONG clientId) { return scanner(kHandle)->startJob(clientId, nullptr); }
  static int end(LONG clientId) { return scanner(kHandle)->endJob(clientId); }
  static int cancel(LONG clientId) { return scanner(kHandle)->cancelJob(clientId); }
  // The mask 1 comes back as kind in onData, which checks it.
  static int listen(LONG clientId) { return scanner(kHandle)->registerForAsyncData({clientId, 1, onData}); }
  static int exchange(const std::string& frame, std::string& reply) {
    // Starts with "old" so that a reply left untouched would show up in the tests that expect an
    // empty one.
    Data request(parseBytes(frame)), answer("old");
    int code = scanner(kHandle)->exchangeData(7, request, answer);
    reply = showBytes(answer.data(), answer.size());
    return code;
  }

  static int onData(LONG clientId, LONG value, DWORD handle, DWORD kind, const BYTE* data, DWORD size) {
    EXPECT_EQ(value, 0);
    EXPECT_EQ(handle, kHandle);
    EXPECT_EQ(kind, 1u);
    std::string block = showBytes(data, size);
    current->add(clientId, block);
    // Set only after the block was added, so a test that wakes up finds the status among the
    // events.
    if (block == kStatus) current->isScanned_.set();
    return 0;
  }
  static int onNotification(DWORD handle, DWORD category, DWORD id, const BYTE*, DWORD, LONG clientId) {
    EXPECT_EQ(handle, 8193u);
    EXPECT_EQ(category, 3u);
    current->add(clientId, std::to_string(id));
    return 0;
  }
  void add(LONG clientId, const std::string& event) {
    told_.change([&](Lines& told) { told.push_back(std::to_string(clientId) + ": " + event); });
  }
  /// What the clients were told since the last time.
  Lines told() {
    return told_.change([](Lines& told) { return std::exchange(told, {}); });
  }

  static inline CpdScannerTest* current;
  Guarded<Lines> told_;
  Event isScanned_{false};
};

TEST_F(CpdScannerTest, Scans) {
  set("CpdScanPerformanceNotifications", 1);
  // Performance notifications go to clients of the printer in the same device, so client 9 listens
  // there while client 7 scans.
  addDevice(CpdPrinter::kName, 8193);
  sim_.answer(kGo, {kScanData, kStatus});
  bool waits = true;
  sim_.onCall([&](StandInCall& call) { call.waits = waits; });
  const int rounds = getenv("TEST_LONG") ? 1000 : 50;
  for (int round = 0; round < rounds; ++round) {
    // Captured by reference above, so the handler sees the new value: false in even rounds, true
    // in odd ones.
    waits = round % 2;
    EXPECT_EQ(CoreFixture::open(9, 8193), 0);
    EXPECT_EQ(printer(8193)->registerForNotifications({9, 1, 0, onNotification, nullptr}), 0);
    EXPECT_EQ(open(7), 0);
    EXPECT_EQ(listen(7), 0);
    EXPECT_EQ(start(7), 0);
    EXPECT_TRUE(isScanned_.wait(60000));
    EXPECT_EQ(end(7), 0);
    EXPECT_THAT(sim_.heard(kHandle), ElementsAre(written(kGo)));
    // The order follows the states: 50 on entering Scanning, 51 on entering EndJobPending and so
    // before the status itself, and 53 when the job ends.
    EXPECT_THAT(told(), ElementsAre("9: 50", std::string("7: ") + kScanData, "9: 51",
                                    std::string("7: ") + kStatus, "9: 53"));
    EXPECT_EQ(close(7), 0);
    EXPECT_EQ(CoreFixture::close(9, 8193), 0);
  }
}

TEST_F(CpdScannerTest, IsFreeAgainWhenTheScanProgramLeaves) {
  DWORD before = GetTickCount();
  sim_.answer(kAbort, {kScanData, kStatus});
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(open(9), 0);
  EXPECT_EQ(listen(9), 0);
  EXPECT_EQ(start(7), 0);
  // The owner leaves during his scan, which cancels and ends the job for him. Client 9 keeps the
  // connection open.
  EXPECT_EQ(close(7), 0);
  EXPECT_THAT(sim_.heard(kHandle), ElementsAre(written(kGo), written(kAbort)));
  // The scan data sent after the abort is dropped, and only the status arrives.
  EXPECT_THAT(told(), ElementsAre(std::string("9: ") + kStatus));
  EXPECT_EQ(start(9), 0);
  // Nothing answers the go command here, so the scan still runs and its end is refused until it is
  // canceled.
  EXPECT_EQ(end(9), 1);
  EXPECT_EQ(cancel(9), 0);
  EXPECT_EQ(end(9), 0);
  EXPECT_EQ(close(9), 0);
  EXPECT_LT(GetTickCount() - before, 60000u);
}

TEST_F(CpdScannerTest, WaitsForTheEndOfACanceledScan) {
  set("ScanCancelWaitDuration", 300);
  auto timeEnd = [] {
    DWORD before = GetTickCount();
    EXPECT_EQ(end(7), 0);
    return GetTickCount() - before;
  };
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(cancel(7), 0);
  // The scanner stays silent, so the end of the job takes the whole wait of 300 ms and still
  // succeeds.
  EXPECT_GE(timeEnd(), 300u);

  // A second cancel forgets that the scan has ended.
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(cancel(7), 0);
  EXPECT_TRUE(sim_.say(kHandle, kStatus));
  EXPECT_EQ(cancel(7), 0);
  EXPECT_GE(timeEnd(), 300u);
  // The question before the second go follows from the first scan, whose end was not seen. The two
  // cancels of the second scan send a single abort.
  EXPECT_THAT(sim_.heard(kHandle), ElementsAre(written(kGo), written(kAbort), written(kVersionQuestion),
                                               written(kGo), written(kAbort)));
  EXPECT_EQ(close(7), 0);
}

TEST_F(CpdScannerTest, ClosesSoonWhenACanceledScanReportsNoEnd) {
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(open(9), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(cancel(7), 0);
  // Only the close runs with the changed clock. No wait duration is set in this test, so the
  // scanner's own applies.
  platform::Computer::own().setClockSpeed(20);
  const DWORD before = GetTickCount();
  EXPECT_EQ(close(7), 0);
  EXPECT_LT(GetTickCount() - before, 30'000u);
  platform::Computer::own().setClockSpeed(1);
  EXPECT_EQ(start(9), 0);
  // The version answers the question that the start sent because of the scan given up before. Only
  // after it does the status count as the end of the new scan.
  for (const char* block : {kVersion, kStatus}) EXPECT_TRUE(sim_.say(kHandle, block));
  EXPECT_EQ(close(9), 0);
}

/// The program that scans next gets its own picture, whatever comes before that. All may have closed the scanner.
TEST_F(CpdScannerTest, TakesNothingOfAScanThatWasGivenUp) {
  set("ScanCancelWaitDuration", 10);
  // Each case lists what arrives after the next start and must reach nobody. With {kStatus,
  // kVersion}, the status would end the new scan at once if it were taken for its own.
  const struct {
    bool hasEnded;  // before it was closed
    Lines late;
  } kCases[] = {{true, {kVersion}},
                {true, {kStatus, kVersion}},  // the abort came as the scan ended by itself: both are answered
                {false, {kVersion}},
                {false, {kStatus, kVersion}},
                {false, {kScanData, kStatus, kStatus, kVersion}},
                {false, {kScanData, kStatus}}};  // a scanner that does not know the question
  for (const auto& [hasEnded, late] : kCases) {
    SCOPED_TRACE(testing::PrintToString(late));
    EXPECT_EQ(open(7), 0);
    EXPECT_EQ(start(7), 0);
    EXPECT_EQ(cancel(7), 0);
    // Speaks only if hasEnded is set. Otherwise both sides are false and nothing is sent.
    EXPECT_EQ(hasEnded && sim_.say(kHandle, kStatus), hasEnded);
    // This is the last close, so the connection goes too. What is still expected must outlast it.
    EXPECT_EQ(close(7), 0);
    EXPECT_EQ(open(9), 0);
    EXPECT_EQ(listen(9), 0);
    // Client 9 stays registered from the round before and may have heard the status of client 7's
    // scan. That is cleared here.
    told();
    EXPECT_EQ(start(9), 0);
    // Question and go are both out before a late block arrives, so it meets a scan that is already
    // running.
    EXPECT_THAT(sim_.heard(kHandle),
                ElementsAre(written(kGo), written(kAbort), written(kVersionQuestion), written(kGo)));
    for (const std::string& block : late) EXPECT_TRUE(sim_.say(kHandle, block));
    EXPECT_THAT(told(), IsEmpty());
    EXPECT_TRUE(sim_.say(kHandle, kScanData));
    EXPECT_TRUE(sim_.say(kHandle, kStatus));
    EXPECT_THAT(told(), ElementsAre(std::string("9: ") + kScanData, std::string("9: ") + kStatus));
    EXPECT_EQ(end(9), 0);
    EXPECT_EQ(close(9), 0);
  }
}

TEST_F(CpdScannerTest, AbortsAScanUntilTheScannerHearsIt) {
  set("ScanCancelWaitDuration", 10);
  // The results are used up in order: the go succeeds, then the aborts of the cancel, of the end
  // and of the first new start fail with 1460. The abort of the second start succeeds, and only
  // then do the question and the go follow.
  sim_.setResults("write", {0, 1460, 1460, 1460, 0});
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(cancel(7), 0);
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(start(7), 1460) << "it still scans";
  EXPECT_EQ(start(7), 0);
  EXPECT_THAT(sim_.heard(kHandle),
              ElementsAre(written(kGo), written(kAbort), written(kAbort), written(kAbort), written(kAbort),
                          written(kVersionQuestion), written(kGo)));
  EXPECT_EQ(close(7), 0);
}

TEST_F(CpdScannerTest, WaitsForNoAnswerOfAScannerThatIsGone) {
  DWORD before = GetTickCount();
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(cancel(7), 0);
  // The loss sets the cancel event, so the end of the job does not wait for a status that cannot
  // come.
  EXPECT_TRUE(sim_.loseConnection(kHandle));
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7), 0);
  EXPECT_LT(GetTickCount() - before, 60000u);
}

TEST_F(CpdScannerTest, StaysOpenWhenAScanCannotStart) {
  sim_.setResults("write", {31, 0});
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(start(7), 31);
  // The failed write led back to Open, so there is no job to end.
  EXPECT_EQ(end(7), 5);
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(sim_.say(kHandle, kStatus));
  // The scan has already ended by itself. The cancel succeeds and the end of the job follows
  // without a wait.
  EXPECT_EQ(cancel(7), 0);
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7), 0);
}

TEST_F(CpdScannerTest, TellsItsClientsThatTheConnectionIsLost) {
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(listen(7), 0);
  EXPECT_TRUE(sim_.loseConnection(kHandle));
  // Without a job a lost connection is refused by the state, and the clients hear nothing.
  EXPECT_THAT(told(), IsEmpty());
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(sim_.loseConnection(kHandle));
  EXPECT_TRUE(sim_.say(kHandle, kScanData));
  // The status made up for the loss differs from kStatus in its fourth byte, 0b. The scan data
  // sent after it is missing, as the scan is over by then.
  EXPECT_THAT(told(), ElementsAre("7: 1b 53 53 0b 00 00 00 00"));
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(scanner(kHandle)->unregisterForAsyncData(7), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(sim_.say(kHandle, kStatus));
  // The client took his registration back, so the second scan runs without telling him.
  EXPECT_THAT(told(), IsEmpty());
  EXPECT_EQ(close(7), 0);
}

TEST_F(CpdScannerTest, ExchangesCommandsBetweenItsJobs) {
  const std::string dpi = "1b 53 44 01 02 00 00 00", version = "1b 53 56 00 00 00 00 00";
  std::string reply;
  sim_.answer(dpi, {kScanData, kStatus, "1b 53 53 05 00 00 00 00"});
  sim_.answer(kGo, {kStatus});
  sim_.answer("1b 53", {kStatus});
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(exchange(dpi, reply), 0);
  // The reply is the status. The scan data before it is skipped, and the second status after it
  // does not replace it.
  EXPECT_EQ(reply, kStatus);
  for (const char* unanswered : {kGo, "1b 53"}) {
    // The device has answers for these two as well, yet the exchange succeeds with an empty reply.
    EXPECT_EQ(exchange(unanswered, reply), 0);
    EXPECT_EQ(reply, "");
  }
  // 1460 is ERROR_TIMEOUT, the one code after which the leftovers are told to expect a late
  // answer.
  sim_.onCall([](StandInCall& call) { call.status = 1460; });
  EXPECT_EQ(exchange(version, reply), 1460);
  EXPECT_EQ(reply, "");
  Data lock(parseBytes("1b 44 53 4c 00 00 00 00"));
  EXPECT_EQ(scanner(kHandle)->exchangeData(7, lock), 0);
  EXPECT_THAT(sim_.heard(kHandle),
              ElementsAre("escCommandVisitor " + dpi, std::string("escCommandVisitor ") + kGo,
                          "escCommandVisitor 1b 53", "escCommandVisitor " + version,
                          "write 1b 44 53 4c 00 00 00 00"));
  EXPECT_EQ(start(7), 0);
  // Neither Scanning nor EndJobPending offers an exchange, so it does not matter whether the scan
  // has already ended.
  EXPECT_EQ(exchange(dpi, reply), 1);
  EXPECT_EQ(scanner(kHandle)->exchangeData(7, lock), 1);
  EXPECT_EQ(close(7), 0);
}

TEST_F(CpdScannerTest, DoesNothingWhileItIsClosed) {
  // Constructed directly and not opened, so it is still in its first state. Operations that need
  // an open scanner answer 1, ERROR_INVALID_FUNCTION, while a close and the question for the state
  // succeed.
  CpdScanner scanner;
  Data data(kStatus);
  LONG state = -1;
  EXPECT_EQ(scanner.doClose(), 0);
  EXPECT_EQ(scanner.startJob(7, ""), 1);
  EXPECT_EQ(scanner.endJob(7), 1);
  EXPECT_EQ(scanner.cancelJob(7), 1);
  EXPECT_EQ(scanner.exchangeData(7, data), 1);
  EXPECT_EQ(scanner.registerForAsyncData({7, 1, onData}), 1);
  EXPECT_EQ(scanner.unregisterForAsyncData(7), 1);
  EXPECT_EQ(scanner.getCurrentState(state), 0);
  EXPECT_EQ(state, 0);
  scanner.doAccept(data);
  EXPECT_EQ(data.getStatus(), 1);
}

/// However they meet, the end of the job must not wait for another answer.
TEST_F(CpdScannerTest, BearsACancelThatMeetsTheEndOfTheScan) {
  DWORD before = GetTickCount();
  EXPECT_EQ(open(7), 0);
  // The second client keeps the connection open when the owner closes in every third round.
  EXPECT_EQ(open(9), 0);
  const int rounds = getenv("TEST_LONG") ? 1000 : 100;
  for (int round = 0; round < rounds; ++round) {
    EXPECT_EQ(start(7), 0);
    // The test does not wait for these blocks to be handled, so the status and the cancel below
    // race to leave Scanning. Either may win, and the codes must be the same.
    EXPECT_TRUE(sim_.sayAndGoOn(kHandle, kScanData));
    EXPECT_TRUE(sim_.sayAndGoOn(kHandle, kStatus));
    if (round % 3 == 0) {
      EXPECT_EQ(close(7), 0);
      EXPECT_EQ(open(7), 0);
      continue;
    }
    EXPECT_EQ(cancel(9), 0);
    EXPECT_EQ(end(7), 0);
  }
  EXPECT_EQ(close(7), 0);
  EXPECT_EQ(close(9), 0);
  // A limit for all rounds together: waits for an answer that does not come would add up.
  EXPECT_LT(GetTickCount() - before, 60000u);
}

}  // namespace
}  // namespace kiv
