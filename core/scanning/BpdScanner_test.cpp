/*
 * Runs whole scans of a BpdScanner against a simulated object store. Clients, known by numbers
 * such as 7 and 9, open, listen, start and end through the fixture's short helpers; the store's
 * handler notes each request, and onData notes each event. Reading either list with told() or
 * requests() also empties it, so an expectation covers just what came since the last reading. The
 * news comes from other threads, so the tests wait for an event such as isOver_ before they
 * compare.
 */
#include "core/scanning/BpdScanner.h"

#include <gmock/gmock.h>

#include "core/scanning/BpdScanJobSettings.h"
#include "core/standin/CoreFixture.h"
#include "core/standin/ObjectStore.h"

namespace kiv {
namespace {

using testing::AnyOf;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr DWORD kHandle = 8593;

/// A scanner with its object store, and clients that remember what they are told.
class BpdScannerTest : public CoreFixture {
protected:
  BpdScannerTest() {
    current = this;
    addDevice(BpdScanner::kName, kHandle);
    sim_.onCall([this](StandInCall& call) {
      if (call.what == std::string("objectStoreDataVisitor")) remember(store_.answer(call));
    });
  }

  static int open(LONG clientId) { return CoreFixture::open<Scanners>(clientId, kHandle); }
  static int close(LONG clientId) { return CoreFixture::close<Scanners>(clientId, kHandle); }
  static int start(LONG clientId) { return scanner(kHandle)->startJob(clientId, nullptr); }
  static int end(LONG clientId) { return scanner(kHandle)->endJob(clientId); }
  // The mask picks the kinds a client hears of: 0x7000 is 0x1000 for scan data, with 0x2000 and
  // 0x4000 for texts. With 0x2000 alone, lines such as "Complete" do not come.
  static int listen(LONG clientId, DWORD mask = 0x7000) {
    return scanner(kHandle)->registerForAsyncData({clientId, mask, onData});
  }
  // Name and value go into the tags 0 and 1, where BpdScannerOpen::doExchangeData looks for them.
  static int set(LONG clientId, const std::string& name, const std::string& value) {
    Data setting("<0>" + name + "</0><1>" + value + "</1>");
    return scanner(kHandle)->exchangeData(clientId, setting);
  }

  // Makes requests comparable between runs. Ids count from the first one seen, with 0 in firstId_
  // meaning none yet, and each length is taken as if the id had five digits: 200 characters with
  // the id 98 are noted as 200 - 2 + 5 = 203.
  void remember(const ObjectStore::Request& request) {
    const int id = std::stoi(request.id);
    requests_.change([&](auto& all) {
      if (firstId_ == 0) firstId_ = id;
      all.push_back(std::to_string(id - firstId_) + " " + request.what + " " +
                    std::to_string(request.text.size() - request.id.size() + 5));
    });
    if (request.what == "start") isStarted_.set();
    if (request.what != "enterHostUSBSendMode") return;
    // Stored before the event is set, so that whoever wakes up finds the text.
    entered_.set(request.text);
    isEntering_.set();
  }

  static int onData(LONG clientId, LONG value, DWORD handle, DWORD kind, const BYTE* data, DWORD size) {
    EXPECT_EQ(handle, kHandle);
    std::string text = kind == 0x1000 ? toHexString(data, static_cast<int>(size))
                                      : std::string(reinterpret_cast<const char*>(data), size);
    // A line holds the listening client, the value, the kind in hex and the text. "9 7 2000
    // Job.End" tells client 9 of the job that 7 started.
    current->told_.change([&](Lines& told) {
      told.push_back((StringBuilder() << clientId << " " << value << " "
                                      << StringBuilder(uint32_t{kind}, 16).str() << " " << text)
                         .str());
    });
    // Set after the line is stored, so a test that wakes up finds it in told_.
    if (text == "Complete" || text == "Scanner.CommError") current->isOver_.set();
    // Runs on the thread that brings the news and outside the lock of told_, so a test may block
    // here or call the scanner.
    current->onTold_(text);
    return 0;
  }
  Lines told() {
    return told_.change([](Lines& told) { return std::exchange(told, {}); });
  }
  Lines requests() {
    return requests_.change([](Lines& all) { return std::exchange(all, {}); });
  }

  // onData is a static function and gets no pointer to the fixture, so it finds the running test
  // here.
  static inline BpdScannerTest* current;
  std::function<void(const std::string& text)> onTold_ = [](auto&) {};
  Guarded<Lines> told_, requests_;
  Guarded<std::string> entered_;
  int firstId_ = 0;
  ObjectStore store_{sim_, kHandle};
  // Scans waits for isOver_ in each round without a reset, so a wait has to use up the signal.
  Event isOver_{false}, isStarted_{false}, isEntering_{false}, isTold_{false};
};

TEST_F(BpdScannerTest, Scans) {
  for (int rounds = getenv("TEST_LONG") ? 1000 : 30; rounds > 0; --rounds) {
    // Lets the ids of each round count from 0 again, so the same list fits all rounds.
    firstId_ = 0;
    EXPECT_EQ(open(7), 0);
    EXPECT_EQ(listen(7), 0);
    // The same client cannot register twice.
    EXPECT_EQ(listen(7), 87);
    EXPECT_EQ(set(7, "Scan.Param.Resolution", "300"), 0);
    EXPECT_EQ(start(7), 0);
    EXPECT_TRUE(isOver_.wait(60000));
    EXPECT_THAT(told(), ElementsAre("7 0 2000 TimeoutX=1", "7 7 4000 Enter HostSend OK", "7 7 2000 Job.Start",
                                    "7 7 2000 Page.Start", "7 7 1000 11223344", "7 7 2000 Page.End",
                                    "7 7 2000 Job.End", "7 7 4000 Complete"));
    EXPECT_EQ(end(7), 0);
    // The scanner leaves host mode at the job's end, not when the scan is complete.
    EXPECT_THAT(told(), ElementsAre("7 7 4000 HostSend Exited"));
    EXPECT_THAT(requests(), ElementsAre("0 addObserver 203", "1 enterHostUSBSendMode 640", "2 create 672",
                                        "3 addObserver 199", "4 addObserver 198", "5 start 208",
                                        "6 exitHostUSBSendMode 224", "7 removeObserver 202",
                                        "8 removeObserver 201", "9 removeObserver 206"));
    EXPECT_EQ(close(7), 0);
  }
  ObjectStoreRequest expected =
      makeEnterHostModeMessage("<Scan.Param.Resolution>300</Scan.Param.Resolution>");
  std::string text = expected.text, id = std::to_string(expected.id);
  // The expected message has an id of its own. It is replaced by that of the last round's request
  // 1, the one that entered host mode.
  EXPECT_EQ(entered_.get(), text.replace(text.find(id), id.size(), std::to_string(firstId_ + 1)));
}

TEST_F(BpdScannerTest, IsFreeAgainAfterAStartThatFailed) {
  store_.isBusy = true;
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(listen(7), 0);
  // Succeeds all the same: the worker meets the busy scanner later, and the client hears of it as
  // an event.
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(isOver_.wait(60000));
  EXPECT_THAT(told(), ElementsAre("7 0 2000 TimeoutX=1", "7 7 4000 Scanner.CommError"));
  // The scanner refuses the end too, but with no job active the state still goes back to Open,
  // which the second start below relies on.
  EXPECT_EQ(end(7), 87);
  EXPECT_THAT(told(), ElementsAre("7 7 4000 Scanner.CommError"));
  EXPECT_THAT(requests(),
              ElementsAre("0 addObserver 203", "1 enterHostUSBSendMode 539", "2 exitHostUSBSendMode 224",
                          "3 removeObserver 198", "4 removeObserver 197", "5 removeObserver 206"));
  EXPECT_EQ(scanner(kHandle)->unregisterForAsyncData(7), 0);
  // Still set from the first start; without this the wait below would be over at once.
  isEntering_.reset();
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(isEntering_.wait(60000));
  EXPECT_EQ(close(7), 0);
  EXPECT_THAT(told(), IsEmpty());
  // The numbering goes on from the failed start, which used 0 to 5.
  EXPECT_EQ(requests().front(), "6 addObserver 203");
}

TEST_F(BpdScannerTest, CancelsARunningScanAtItsEnd) {
  store_.scans = false;
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(open(9), 0);
  EXPECT_EQ(listen(9, 0x2000), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(isStarted_.wait(60000));
  // The state's own refusal of a stranger would be 87, so 5 shows that the call is turned away
  // before it gets there.
  EXPECT_EQ(end(9), 5);
  EXPECT_EQ(start(9), 5);
  // The owner's close ends his scan, although 9 keeps the scanner open.
  EXPECT_EQ(close(7), 0);
  EXPECT_THAT(told(), ElementsAre("9 0 2000 TimeoutX=1", "9 7 2000 Job.Cancelling", "9 7 2000 Job.End"));
  EXPECT_EQ(start(9), 0);
  EXPECT_EQ(close(9), 0);
}

/// What that needs of the scanner comes by the thread that brings the news.
TEST_F(BpdScannerTest, LetsAClientEndHisScanWhenHeIsToldOfIt) {
  for (const char* moment : {"TimeoutX=1", "Enter HostSend OK", "Page.Start", "11223344", "Complete"}) {
    for (bool alsoCloses : {false, true}) {
      Event isEnded;
      onTold_ = [&](const std::string& text) {
        // The scan is ended once per pass; later news with the same text is let through.
        if (text != moment || isEnded.wait(0)) return;
        // 87: the start was given up before there was a job.
        EXPECT_THAT(alsoCloses ? close(7) : end(7), AnyOf(0, 87)) << moment;
        isEnded.set();
      };
      DWORD before = GetTickCount();
      EXPECT_EQ(open(7), 0);
      EXPECT_EQ(listen(7), 0);
      EXPECT_EQ(start(7), 0);
      EXPECT_TRUE(isEnded.wait(60000)) << moment;
      // An end that waited for the very thread it runs on would only get away by a timeout, and
      // exceed this.
      EXPECT_LT(GetTickCount() - before, 6000u) << moment;
      if (!alsoCloses) {
        EXPECT_EQ(close(7), 0);
      }
    }
  }
}

/// The copies of its requests come from the thread that starts the scan, and the end waits for that one.
TEST_F(BpdScannerTest, EndsAScanWhileAClientWaitsForTheScanner) {
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(listen(7), 0);
  EXPECT_EQ(set(7, "Track", "1"), 0);
  auto* device = static_cast<BpdScanner*>(scanner(kHandle)->getDevice());
  Event isOpen;
  onTold_ = [&](const std::string& text) {
    if (!text.starts_with("<?Sending>") || isOpen.wait(0)) return;
    // Lets the test go on to end(7). This thread then stays here until that end is under way, so
    // the open below has to get through in the middle of it.
    isTold_.set();
    while (!device->isEndingJob()) Sleep(1);
    EXPECT_EQ(open(9), 0);
    isOpen.set();
  };
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(isTold_.wait(60000));
  // The code depends on how far the start has come, so it is not checked.
  end(7);
  EXPECT_TRUE(isOpen.wait(60000));
  EXPECT_EQ(close(7), 0);
  EXPECT_EQ(close(9), 0);
}

/// He may wait for the very thread that ends the scan.
TEST_F(BpdScannerTest, EndsAScanWhileAClientIsBeingToldOfIt) {
  store_.scans = false;
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(isStarted_.wait(60000));
  EXPECT_EQ(listen(7, 0x2000), 0);
  Event isEnded;
  onTold_ = [&](const std::string& text) {
    if (text != "Page.Start") return;
    isTold_.set();
    // Holds the callback until end(7) has returned. An end that waited for its callbacks would be
    // stuck here.
    EXPECT_TRUE(isEnded.wait(60000));
  };
  store_.say("<Page.Start>");
  EXPECT_TRUE(isTold_.wait(60000));
  EXPECT_EQ(end(7), 0);
  isEnded.set();
  EXPECT_EQ(scanner(kHandle)->unregisterForAsyncData(7), 0);
  EXPECT_EQ(close(7), 0);
}

/// The host would wait 15 s for the scanner to enter host mode.
TEST_F(BpdScannerTest, GivesUpAStartWhoseJobIsEnded) {
  store_.isSilent = true;
  DWORD before = GetTickCount();
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(listen(7), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(isEntering_.wait(60000));
  end(7);
  // Less than the 15 s, so the end cannot have sat out the wait.
  EXPECT_LT(GetTickCount() - before, 14000u);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(close(7), 0);
}

TEST_F(BpdScannerTest, EndsAScanThatDeliversNothing) {
  store_.scans = false;
  RegistryKey(std::string(kProduct) + "Usb1\\Settings", true).setValue("Usb1BpdScanTimeoutMultiplier", 0);
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(listen(7, 0x2000), 0);
  EXPECT_EQ(start(7), 0);
  // "Complete" is of kind 0x4000, which this client does not hear, so isOver_ stays unset and the
  // lines are counted instead, for up to 600 * 100 ms = 60 s.
  for (int i = 0; i < 600 && told_.get().size() < 4; ++i) Sleep(100);
  EXPECT_THAT(told(), ElementsAre("7 0 2000 TimeoutX=0", "7 7 2000 Job.DataTimeout", "7 7 2000 Scan.Error",
                                  "7 7 2000 Job.End"));
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7), 0);
}

/// That goes out in the background, while the scan goes on. A scanner that does not answer is not asked again and
/// again.
TEST_F(BpdScannerTest, AsksForTheNextOriginal) {
  store_.scans = false;
  Event isAsked{false}, answers;
  sim_.onCall([&](StandInCall& call) {
    if (call.what != std::string("objectStoreDataVisitor")) return;
    ObjectStore::Request request = store_.answer(call);
    remember(request);
    if (request.what != "done") return;
    isAsked.set();
    // Plays the scanner that does not answer: the request hangs here while the scan goes on.
    answers.wait(INFINITE);
  });
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(listen(7), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_TRUE(isStarted_.wait(60000));
  requests();
  store_.sayState("Wait Next Original");
  EXPECT_TRUE(isAsked.wait(60000));
  // The first request is still unanswered, so these must not each send another.
  for (int i = 0; i < 50; ++i) store_.sayState("Wait Next Original");
  store_.sayState("Warming");
  store_.sayEnd();
  EXPECT_TRUE(isOver_.wait(60000));
  answers.set();
  EXPECT_TRUE(isAsked.wait(60000));
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7), 0);
  Lines sent = requests();
  // One for the first state, and one more after the answer for all 50 repeats together.
  EXPECT_EQ(std::ranges::count_if(sent, [](auto& line) { return line.find(" done ") != line.npos; }), 2);
}

/// What he sets for his next scan goes with him.
TEST_F(BpdScannerTest, ForgetsTheSettingsOfAClientWhoLeaves) {
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(open(9), 0);
  EXPECT_EQ(set(9, "Scan.Param.Resolution", "300"), 0);
  EXPECT_EQ(set(7, "Scan.Param.Resolution", "600"), 0);
  EXPECT_EQ(close(7), 0);
  EXPECT_EQ(BpdScanJobSettings::getInstance().get(7), "");
  EXPECT_NE(BpdScanJobSettings::getInstance().get(9), "");
  EXPECT_EQ(close(9), 0);
}

}  // namespace
}  // namespace kiv
