/*
 * Runs the client library against a host that the test plays itself. A test puts a function into
 * host_.part, which sees the calls that get through, gives their answers and keeps the event
 * interface that a registration brings along; through this interface the test then sends events as
 * the host would. The client functions leave a line for each call in told, and the test compares
 * these lines with what it expects. Events are delivered on a thread of the library, so a test has
 * to wait for their lines with waitForTold().
 */
#include "client/ClientFixture.h"
#include "framework/base/StringBuilder.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"
#include "platform/computer/Growth.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using Lines = std::vector<std::string>;

/// What the client's functions were told; they have no argument for a test's object.
Guarded<Lines> told;
Event toldOne(false);

// The line must be in the list before the event is set, or the waiting test could wake and count
// one too few.
int tell(const std::string& line) {
  told.change([&](Lines& lines) { lines.push_back(line); });
  toldOne.set();
  return 0;
}
Lines takeTold() {
  return told.change([](Lines& lines) { return std::exchange(lines, {}); });
}
// Counts before it waits, for the event may still be set by lines that were taken long ago. Ten
// seconds without a new line end the wait, and the caller gets what there is: a missing line shows
// as a difference, not as a test that hangs.
Lines waitForTold(size_t count) {
  while (told.get().size() < count && toldOne.wait(10000)) {
  }
  return takeTold();
}

class ClientTest : public ClientFixture {
protected:
  // The list is global, so lines left by one test would otherwise turn up in the next.
  ~ClientTest() override { takeTold(); }
};

TEST_F(ClientTest, NeedsItsStartAndAnIdOfAHost) {
  // 1 is ERROR_INVALID_FUNCTION, the answer for an id that no host has issued. Id 7 is known
  // between start() and end(), id 8 is not.
  EXPECT_EQ(call<api::KivOpenPrinter>(7, 8193), 1);
  start();
  EXPECT_EQ(call<api::KivOpenPrinter>(7, 8193), 0);
  EXPECT_EQ(call<api::KivOpenPrinter>(8, 8193), 1);
  host_.part = [](const HostCall& call) {
    return call.name == "KivOpenPrinter" && call.handle == 5 ? 170 : 0;
  };
  // A code from the host itself, here 170 for handle 5, reaches the program unchanged.
  EXPECT_EQ(call<api::KivOpenPrinter>(7, 5), 170);
  end();
  EXPECT_EQ(call<api::KivOpenPrinter>(7, 8193), 1);
}

TEST_F(ClientTest, RefusesWhatIsMissingOrSenseless) {
  start();
  int calls = 0;
  // Counts what gets through to the host. It has to stay at 0, for the library must refuse these
  // calls, with 87 (ERROR_INVALID_PARAMETER), before it sends anything.
  host_.part = [&](const HostCall&) { return ++calls, 0; };
  char text[4];
  LONG number;
  EXPECT_EQ(call<api::KivGetStringPrinter>(7, 8193, "key", text, -1, &number), 87);
  EXPECT_EQ(call<api::KivGetStringPrinter>(7, 8193, nullptr, text, 4, &number), 87);
  EXPECT_EQ(call<api::KivWritePrinter>(7, 8193, nullptr, 1, &number), 87);
  EXPECT_EQ(call<api::KivSetStringPrinter>(7, 0xFFFFFFFF, "key", "value", 0), 87);
  EXPECT_EQ(call<api::KivRegisterForAlertsPrinter>(7, 8193, 1, nullptr), 87);
  EXPECT_EQ(call<api::KivRegisterForAsyncDataScanner>(0, 8593, 1, nullptr), 87);
  // A transport is refused for its name alone, be it the ending "-uninstall.dll" or a path that
  // leads out of the folder.
  EXPECT_EQ(call<api::KivAddTransport>("x-uninstall.dll"), 87);
  EXPECT_EQ(call<api::KivAddTransport>("..\\x.dll"), 87);
  EXPECT_EQ(calls, 0);
  end();
}

TEST_F(ClientTest, SendsTextsWithTheirNul) {
  start();
  std::string sent;
  host_.part = [&](const HostCall& call) {
    sent = call.getData();
    return 0;
  };
  EXPECT_EQ(call<api::KivSetStringPrinter>(7, 8193, "key", "value", 0), 0);
  // The length 6 takes in the NUL behind the five letters.
  EXPECT_EQ(sent, std::string("value", 6));
  end();
}

std::atomic<DWORD> toldOn = 0;  // the thread

// Answers 5 on purpose: a client's code must not end the list, so the entry after it has to come
// as well.
int onDevice(LONG clientId, DWORD handle) {
  toldOn = GetCurrentThreadId();
  return tell(std::to_string(clientId) + " " + std::to_string(handle)), 5;
}
int onWindowsPrinter(LONG, const char* name, const char* port) {
  return tell(std::string(name) + " on " + port);
}

TEST_F(ClientTest, CallsTheClientForEachEntryOfAList) {
  start();
  std::string list = "12:40:x";
  host_.part = [&](const HostCall& call) {
    // Copies the NUL too, as the list is a text: "12:40:x" holds the handles 12 and 40, and the
    // "x" that no colon closes is told to nobody.
    memcpy(call.list.bytes, list.c_str(), list.size() + 1);
    return 0;
  };
  EXPECT_EQ(call<api::KivEnumPrinters>(7, "ALL_TRANSPORT", nullptr, onDevice), 0);
  // Needs no waiting, unlike events: the call returns after the client has been told of the last
  // entry.
  EXPECT_THAT(takeTold(), ElementsAre("7 12", "7 40"));
  EXPECT_NE(toldOn, GetCurrentThreadId());

  // The last entry says that it is longer than the block.
  host_.part = [&](const HostCall& call) {
    // Each text follows a byte with its length, first a name and then its port: 6 and "Office", 6
    // and "USB001". 255 is the most that such a byte can say, so a longest text takes 256 bytes.
    // Pairs of them, 512 bytes each, fill the block until no further pair fits with room to spare.
    std::string block = "\6Office\6USB001", longest = "\xFF" + std::string(255, 'x');
    while (block.size() + 2 * longest.size() < static_cast<size_t>(call.list.size))
      block += longest + longest;
    // A name without its port, so that the reader comes to the end of the block in the middle of
    // an entry.
    block += longest;
    block.copy(reinterpret_cast<char*>(call.list.bytes), static_cast<size_t>(call.list.size));
    return 0;
  };
  EXPECT_EQ(call<api::KivEnumWindowsScanners>(7, "USB1", onWindowsPrinter), 0);
  Lines printers = takeTold();
  EXPECT_EQ(printers.front(), "Office on USB001");
  EXPECT_EQ(printers.size(), 129u);

  // When the host fails, its code is passed on and the client's function is not called at all.
  host_.part = [](const HostCall&) { return 122; };
  EXPECT_EQ(call<api::KivEnumScanners>(7, "USB1", nullptr, onDevice), 122);
  EXPECT_THAT(takeTold(), ElementsAre());
  end();
}

// Writes the kind and the bytes in hex, the rest in decimal: kind 0x2000 with "Job" gives "2000
// 4a6f62".
int onData(LONG clientId, LONG value, DWORD handle, DWORD kind, const BYTE* data, DWORD size) {
  return tell((StringBuilder() << clientId << " " << value << " " << handle << " "
                               << StringBuilder(kind, 16).str() << " "
                               << toHexString(data, static_cast<int>(size)))
                  .str());
}

// A setting to write, and what the client then gets of the first block that the test sends.
// Without a setting the defaults hold.
struct ScanDataCase {
  const char* setting;
  DWORD value;
  Lines commands;
  const char* key = "Settings";
};

class ClientScanDataTest : public ClientTest, public testing::WithParamInterface<ScanDataCase> {};

TEST_P(ClientScanDataTest, ComesAsTheClientWantsIt) {
  // Must come before the registration, since the handler reads its settings once, when it is made.
  if (GetParam().setting) set(GetParam().setting, GetParam().value, GetParam().key);
  start();
  IEvents* events = nullptr;
  host_.part = [&](const HostCall& call) {
    if (call.events) events = call.events;
    return 0;
  };
  ASSERT_EQ(call<api::KivRegisterForAsyncDataScanner>(7, 8593, 0x7000, onData), 0);
  ASSERT_TRUE(events);

  auto send = [&](LONG value, LONG kind, const std::string& data) {
    EXPECT_EQ(events->onAsyncData(8593, kind, reinterpret_cast<const BYTE*>(data.data()),
                                  static_cast<LONG>(data.size()), 7, value),
              S_OK);
  };
  // 25 bytes: a command of 12 (8 of header, 4 of data), one of 8 without data, and 5 that are too
  // few for a header. The length is given because the text has NULs inside. All three kind bits
  // are set, so this is no plain data and gets split.
  send(0, 0x7000, std::string("\x1Bsd\4\0\0\0\0\xDE\xAD\xBE\xEF\x1BSS\x0B\0\0\0\0\x1Bsd\x40\0", 25));
  send(77, 0x2000, "Job.End");
  // Begins with ESC as a command does, but the value 77 marks it as plain data, so it has to
  // arrive in one piece.
  send(77, 0x1000, "\x1B\1\2\3\4\5\6\7\x8");
  // Has the value 0 like the stream, yet is plain, for it does not begin with ESC.
  send(0, 0x2000, "TimeoutX=1");
  Lines expected = GetParam().commands;
  expected.insert(expected.end(), {"7 77 8593 2000 4a6f622e456e64", "7 77 8593 1000 1b0102030405060708",
                                   "7 0 8593 2000 54696d656f7574583d31"});
  EXPECT_EQ(waitForTold(expected.size()), expected);
  end();
}

// By default both whole commands come and the 5 bytes at the end are dropped. Discarding takes
// away the "sd" command, which holds the scan data. Without splitting, the 25 bytes come as they
// are, the incomplete end included.
INSTANTIATE_TEST_SUITE_P(
    All, ClientScanDataTest,
    testing::Values(
        ScanDataCase{
            nullptr, 0, {"7 0 8593 7000 1b73640400000000deadbeef", "7 0 8593 7000 1b53530b00000000"}},
        ScanDataCase{"ClientDiscardScanData", 1, {"7 0 8593 7000 1b53530b00000000"}, "Runtime"},
        // Everybody writes the usual key: it must not throw away what others scan.
        ScanDataCase{"ClientDiscardScanData",
                     1,
                     {"7 0 8593 7000 1b73640400000000deadbeef", "7 0 8593 7000 1b53530b00000000"}},
        ScanDataCase{"ClientNeedsUnbufferedScanData",
                     0,
                     {"7 0 8593 7000 1b73640400000000deadbeef1b53530b000000001b73644000"}}));

/// A client that registers for more while it is told something, as a program that opens a window for each alert.
TEST_F(ClientTest, MayBeCalledBackWhileItIsTold) {
  // A function without captures can become a plain callback, and a static variable is the one way
  // for it to reach the test.
  static decltype(this) test;
  test = this;
  start();
  IEvents* events = nullptr;
  host_.part = [&](const HostCall& call) {
    if (call.events && !events) events = call.events;  // the client registers again while the test reads it
    return 0;
  };
  AlertCallback* onAlert = [](DWORD handle, const BYTE*, DWORD, LONG) {
    // Runs on the thread that delivers. Were a lock held around the callback that registering
    // needs as well, this call would never return.
    LONG code = test->call<api::KivRegisterForAlertsPrinter>(
        7, 8194, 1, +[](DWORD, const BYTE*, DWORD, LONG) { return 0; });
    return tell(std::to_string(handle) + " " + std::to_string(code));
  };
  ASSERT_EQ(call<api::KivRegisterForAlertsPrinter>(7, 8193, 1, onAlert), 0);
  BYTE alert = 1;
  events->onAlert(8193, &alert, 1, 7);
  events->onAlert(8195, &alert, 1, 7);  // nobody asked for this one
  // An alert without data is still an alert, so the client hears of it: two lines for 8193, none
  // for 8195.
  events->onAlert(8193, nullptr, 0, 7);
  EXPECT_THAT(waitForTold(2), ElementsAre("8193 0", "8193 0"));
  end();
}

/// What the host has sent by then is delivered. A registration that is made meanwhile is another one.
TEST_F(ClientTest, HearsTheLastEventsAfterItHasUnregistered) {
  start();
  IEvents* events = nullptr;
  bool comesBack = false;
  static Event goesOn;
  // Static, so it may still be set from an earlier run of this test in the same process.
  goesOn.reset();
  AlertCallback* onAlert = [](DWORD, const BYTE* alert, DWORD, LONG) {
    // Holds the delivering thread at the first alert, so that the others are still queued when the
    // test unregisters. Once set, the event lets all later alerts pass.
    goesOn.wait(INFINITE);
    return tell(std::to_string(*alert));
  };
  constexpr DWORD kOther = 8195;
  auto listen = [&](DWORD printer = 8193) {
    return call<api::KivRegisterForAlertsPrinter>(7, printer, 1, onAlert);
  };
  host_.part = [&](const HostCall& call) -> LONG {
    if (call.events) events = call.events;
    // Registers anew while the host is still answering the call that unregisters, the moment at
    // which old and new could be confused.
    if (call.name == "KivUnregisterForAlertsPrinter" && comesBack) return listen();
    return 0;
  };
  auto send = [&](BYTE alert, DWORD printer = 8193) { events->onAlert(printer, &alert, 1, 7); };
  ASSERT_EQ(listen(kOther), 0);
  ASSERT_EQ(listen(), 0);
  for (BYTE alert : {1, 2, 3}) send(alert);
  // Alerts 1 to 3 were sent before this and must still come; 4 is sent after it and must not.
  EXPECT_EQ(call<api::KivUnregisterForAlertsPrinter>(7, 8193), 0);
  send(4);
  goesOn.set();
  send(9, kOther);  // behind the one that nobody wants any more
  EXPECT_THAT(waitForTold(4), ElementsAre("1", "2", "3", "9"));
  ASSERT_EQ(listen(), 0);
  comesBack = true;
  EXPECT_EQ(call<api::KivUnregisterForAlertsPrinter>(7, 8193), 0);
  // Arrives only if the end of the old registration has left the new one alone.
  send(5);
  EXPECT_THAT(waitForTold(1), ElementsAre("5"));
  end();
}

TEST_F(ClientTest, KeepsNothingOfAnEarlierRegistration) {
  start();
  LONG id = 100;
  host_.part = [&](const HostCall& call) {
    // Gives out 101, 102 and so on: with a new id in each round, whatever is kept for an id would
    // add up.
    if (call.name == "KivGetClientId") *call.answer = ++id;
    return 0;
  };
  platform::expectNoGrowth(
      [&] {
        LONG own = 0;
        EXPECT_EQ(call<api::KivGetClientId>(&own, nullptr), 0);
        EXPECT_EQ(call<api::KivRegisterForNotificationsPrinter>(
                      own, 8193, 1, +[](DWORD, DWORD, DWORD, const BYTE*, DWORD, LONG) { return 0; }),
                  0);
        EXPECT_EQ(call<api::KivUnregisterForNotificationsPrinter>(own, 8193), 0);
      },
      32);
  end();
}

class ClientPrintTest : public ClientTest {
protected:
  ClientPrintTest() {
    // Plays a printer: it gathers the bytes that it accepts and sets "|" at the end of a job, so
    // received_ shows order and borders at once. While refusals_ lasts, a write is answered with
    // refusal_ and 0 bytes taken.
    host_.part = [this](const HostCall& call) -> LONG {
      if (call.name == "KivEndJobPrinter") received_ += "|";
      if (call.name != "KivWritePrinter") return 0;
      ++writes_;
      if (refusals_ == 0) return received_ += call.getData(), 0;
      --refusals_;
      *call.answer = 0;
      return refusal_;
    };
  }
  LONG startJob() { return call<api::KivStartJobPrinter>(7, 8193, 1, "Office", "PC", "doc", "ann"); }
  LONG write(const std::string& data, LONG& written) {
    return call<api::KivWritePrinter>(7, 8193, reinterpret_cast<const BYTE*>(data.data()),
                                      static_cast<LONG>(data.size()), &written);
  }

  std::string received_;
  std::atomic<int> writes_ = 0, refusals_ = 0;
  LONG refusal_ = 122;
};

TEST_F(ClientPrintTest, GathersWhatTheSpoolerWrites) {
  start();
  ASSERT_EQ(startJob(), 0);
  std::string document;
  for (int i = 0; i < 300; ++i) {
    std::string piece(1000, static_cast<char>('a' + i % 26));
    // Starts with a wrong number, so that the 1000 must come from the library.
    LONG written = 5;
    ASSERT_EQ(write(piece, written), 0);
    ASSERT_EQ(written, 1000);
    document += piece;
  }
  // 300 pieces of 1000 bytes have led to two writes. The rest is sent as a third one by
  // KivEndJobPrinter, before the host hears of the end.
  EXPECT_EQ(writes_, 2);
  EXPECT_EQ(call<api::KivEndJobPrinter>(7, 8193), 0);
  EXPECT_EQ(received_, document + "|");
  EXPECT_EQ(writes_, 3);
  end();
}

TEST_F(ClientPrintTest, WaitsForAPrinterWithoutPaper) {
  platform::Computer::own().setClockSpeed(100);
  start();
  ASSERT_EQ(startJob(), 0);
  std::string document(50000, 'x');
  LONG written;
  ASSERT_EQ(write(document, written), 0);
  // Set after the write has succeeded: the data still waits in the library, and the refusals meet
  // the call that ends the job.
  refusals_ = 25;
  DWORD before = GetTickCount();
  EXPECT_EQ(call<api::KivEndJobPrinter>(7, 8193), 0);
  // 48 seconds for 25 refusals are nearly 2 for each, so the library pauses between its attempts
  // and does not give up.
  EXPECT_GE(GetTickCount() - before, 48000u);
  EXPECT_EQ(received_, document + "|");
  end();
}

/// One printer has no paper until a document has come out of the other.
TEST_F(ClientPrintTest, ServesThePrintersEachForItself) {
  platform::Computer::own().setClockSpeed(100);
  start();
  std::atomic<bool> isRefused = false, hasPaper = false;
  host_.part = [&](const HostCall& call) -> LONG {
    if (call.name != "KivWritePrinter" || call.handle != 8193 || hasPaper) return 0;
    isRefused = true;
    *call.answer = 0;
    return 122;
  };
  auto print = [&](DWORD handle) -> LONG {
    BYTE page[1000] = {};
    LONG written;
    if (LONG code = call<api::KivStartJobPrinter>(7, handle, 1, "Office", "PC", "doc", "ann")) return code;
    if (LONG code = call<api::KivWritePrinter>(7, handle, page, LONG{sizeof page}, &written)) return code;
    return call<api::KivEndJobPrinter>(7, handle);
  };
  Thread waiting([&](ThreadRun&) { return static_cast<DWORD>(print(8193)); });
  waiting.start();
  while (!isRefused) Sleep(100);
  // Printer 8193 gets paper after this line. If its waiting job blocked other printers, this call
  // would never return.
  EXPECT_EQ(print(8194), 0);
  hasPaper = true;
  DWORD code = 1;
  EXPECT_TRUE(waiting.join(INFINITE));
  EXPECT_TRUE(waiting.getExitCode(code));
  EXPECT_EQ(code, 0u);
  end();
}

/// The host may take its time over a start, longer than data may be idle.
TEST_F(ClientPrintTest, BeginsNoJobWithTheRestOfTheLast) {
  start();
  ASSERT_EQ(startJob(), 0);
  platform::Computer::own().setClockSpeed(0);
  LONG written;
  ASSERT_EQ(write("given up", written), 0);
  // Kept so that the calls other than the start still go to the printer of the fixture.
  auto print = host_.part;
  host_.part = [&](const HostCall& call) {
    if (call.name != "KivStartJobPrinter") return print(call);
    platform::Computer::own().setClockSpeed(100);
    Sleep(20000);
    return 0;
  };
  ASSERT_EQ(startJob(), 0);
  ASSERT_EQ(write("document", written), 0);
  EXPECT_EQ(call<api::KivEndJobPrinter>(7, 8193), 0);
  // "given up" must be gone: neither sent during the long start nor put in front of the new
  // document.
  EXPECT_EQ(received_, "document|");
  end();
}

TEST_F(ClientPrintTest, TellsWhenTheEndOfADocumentIsLost) {
  platform::Computer::own().setClockSpeed(100);
  start();
  ASSERT_EQ(startJob(), 0);
  LONG written;
  ASSERT_EQ(write("document", written), 0);
  refusals_ = 1000;
  refusal_ = 5;
  // The write was answered with 0 long ago, so the end of the job is the last chance to report the
  // loss. The host is told of the end all the same, as the "|" shows.
  EXPECT_EQ(call<api::KivEndJobPrinter>(7, 8193), 5);
  EXPECT_EQ(received_, "|");
  end();
}

}  // namespace
}  // namespace kiv
