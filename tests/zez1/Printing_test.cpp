// From the calls of a program to a printer that may lose any datagram, and back.

#include <algorithm>
#include <deque>
#include <map>

#include "framework/devices/DamagedJob.h"
#include "platform/computer/Growth.h"
#include "platform/computer/TestProgram.h"
#include "tests/zez1/Zez1Story.h"

namespace kiv {
namespace {

using testing::AnyOf;
using testing::HasSubstr;
using testing::Not;

class Zez1PrintStory : public Zez1Story {
protected:
  /// A job has begun on an open printer whose client hears of everything.
  void begin(Library& system) {
    EXPECT_EQ(open(system), 0);
    EXPECT_EQ(system.call<api::KivRegisterForNotificationsPrinter>(7, kPrinter, 1, onNotification), 0);
    EXPECT_EQ(startJob(system), 0);
  }
  /// The chunks that the printer has heard since the last time, with their sizes: "05: 200".
  Lines takeChunks() {
    Lines chunks;
    for (const std::string& line : takeHeard())
      if (line.starts_with("20 "))
        chunks.push_back(line.substr(3, 2) + ": " + std::to_string((line.size() - 5) / 3));
    return chunks;
  }
  void listenForAlerts(Library& system) {
    EXPECT_EQ(open(system), 0);
    EXPECT_EQ(system.call<api::KivRegisterForAlertsPrinter>(7, kPrinter, 0x100000, onAlert), 0);
  }
};

TEST_F(Zez1PrintStory, PrintsAJob) {
  set("Logger", "startLog", DWORD{1});
  set("Logger", "All", DWORD{0});
  set("Logger", "Zez1Transport", DWORD{8});
  set("Logger", "Clocktime_In_Header", DWORD{0});
  device_.order("job 7");
  Library system;
  find(system);
  takeHeard();
  begin(system);
  std::string document = makeDocument(1000);
  EXPECT_EQ(write(system, document), 0);
  EXPECT_EQ(document, "");
  EXPECT_EQ(endJob(system), 0);
  EXPECT_EQ(close(system), 0);
  EXPECT_EQ(takeHeard(),
            (Lines{"03 00", "20 01 A5 00 06 50 05 00 00 00 00", "50 01", "20 02 " + showPart(0, 100),
                   "20 03 " + showPart(100, 200), "20 04 " + showPart(300, 300),
                   "20 05 " + showPart(600, 400), "20 06 A5 00 06 50 05 01 00 00 07", "50 02",
                   "20 07 A5 00 08 50 05 02 00 00 00 00 01", "50 03", "04 00"}));
  EXPECT_EQ(takeNotified(), "415683");
  EXPECT_EQ(getDocument(1), makeDocument(1000));
  EXPECT_THAT(log(),
              HasSubstr("\nZez1Transport" + std::string(13, ' ') + "Zez1Protocol::doWrite() seq=2,0\r\n"));
}

// A chunk of 300 bytes, or the word that it has arrived.
TEST_F(Zez1PrintStory, GoesOnAfterALoss) {
  const struct {
    std::string lost;
    Lines rest;
  } cases[] = {{"acknowledgement", {"05: 200", "06: 200", "07: 9", "08: 11"}},
               {"data", {"04: 200", "05: 200", "06: 200", "07: 100", "08: 9", "09: 11"}}};
  Library system;
  find(system);
  int job = 0;
  for (const auto& known : cases) {
    begin(system);
    device_.order("lose " + known.lost + " 4");
    std::string document = makeDocument(1000);
    computer().setClockSpeed(5);
    const DWORD start = GetTickCount();
    EXPECT_EQ(write(system, document), 1460);
    computer().setClockSpeed(1);
    EXPECT_GE(GetTickCount() - start, 3990u);
    EXPECT_EQ(document.size(), 700u);
    EXPECT_EQ(takeNotified(), "4152");
    EXPECT_EQ(write(system, document), 0);
    EXPECT_EQ(document, "");
    EXPECT_EQ(takeNotified(), "1");
    EXPECT_EQ(endJob(system), 0);
    EXPECT_EQ(close(system), 0);
    take();
    Lines chunks = takeChunks();
    chunks.erase(chunks.begin(), std::ranges::find(chunks, "04: 0"));
    EXPECT_THAT(std::ranges::count(chunks, "04: 0"), AnyOf(1, 2));
    std::erase_if(chunks, [](const std::string& chunk) { return chunk.ends_with(": 0"); });
    // On a busy machine an acknowledgement is late, and its chunk comes once more.
    chunks.erase(std::ranges::unique(chunks).begin(), chunks.end());
    EXPECT_EQ(chunks, known.rest);
    EXPECT_EQ(getDocument(++job), makeDocument(1000)) << known.lost;
  }
}

// The printer takes the 300 bytes after all, in the place of the 200 that follow under their number.
TEST_F(Zez1PrintStory, CallsNoDocumentPrintedThatALateChunkHasDamaged) {
  Library system;
  find(system);
  begin(system);
  device_.order("hold 4");
  std::string document = makeDocument(1000);
  computer().setClockSpeed(10);
  EXPECT_EQ(write(system, document), 1460);
  computer().setClockSpeed(1);
  EXPECT_EQ(write(system, document), kDamagedJob);
  EXPECT_EQ(write(system, document), 0) << "the rest is dropped";
  EXPECT_EQ(endJob(system), kDamagedJob);
  device_.waitForOutput("pushed out with zeros");
  expectToPrint(system, 2);
  EXPECT_EQ(close(system), 0);
}

TEST_F(Zez1PrintStory, WaitsForAPrinterThatSomebodyElseHas) {
  Library system;
  find(system);
  listenForAlerts(system);
  device_.order("off");
  device_.order("owner " + computer().address(9) + ":1234");
  computer().setClockSpeed(20);
  Sleep(20'000);
  takeHeard();
  const DWORD start = GetTickCount();
  device_.order("on");
  Sleep(20'000);
  const size_t asked = std::ranges::count(takeHeard(), "03 00");
  EXPECT_GE(asked, 2u);
  EXPECT_LE(asked, (GetTickCount() - start) / 1000 + 1);
  EXPECT_EQ(take(), Lines());
  device_.order("owner 0.0.0.0:0");
  EXPECT_EQ(take(1), Lines{kSwitchedOn});
  EXPECT_EQ(close(system), 0);
}

TEST_F(Zez1PrintStory, GetsASessionAgainFromAPrinterThatHasRestarted) {
  Library system;
  find(system);
  listenForAlerts(system);
  device_.order("restart");
  computer().setClockSpeed(20);
  EXPECT_EQ(take(1), Lines{kSwitchedOn});
  computer().setClockSpeed(1);
  expectToPrint(system);
  EXPECT_EQ(close(system), 0);
  EXPECT_EQ(take(), Lines());
}

TEST_F(Zez1PrintStory, FindsAPrinterThatHasMovedWhileItWasOpen) {
  Library system;
  find(system);
  EXPECT_EQ(open(system), 0);
  device_.order("restart");
  device_.order("move " + computer().address(61));
  computer().setClockSpeed(10);
  Sleep(30'000);
  EXPECT_EQ(close(system), 0);
  expectToPrint(system);
}

// With or without a chunk that has got no answer.
TEST_F(Zez1PrintStory, ClosesAPrinterThatIsGone) {
  std::optional<Library> system(std::in_place);
  find(*system);
  system.reset();
  const long before = platform::countThreadsAndFiles();
  for (bool isAsked : {false, true}) {
    system.emplace();
    device_.order("on");
    device_.order("restart");
    EXPECT_EQ(open(*system), 0);
    device_.order("off");
    computer().setClockSpeed(20);
    if (isAsked) {
      EXPECT_EQ(startJob(*system), 1460);
    }
    Sleep(30'000);
    computer().setClockSpeed(1);
    const DWORD start = GetTickCount();
    EXPECT_EQ(close(*system), 0);
    EXPECT_LT(GetTickCount() - start, 5000u);
    system.reset();
    EXPECT_EQ(GetModuleHandleA("VR__zez1.dll"), nullptr);
  }
  // The last thread may still be on its way out.
  for (int i = 0; i < 100 && platform::countThreadsAndFiles() > before; ++i) Sleep(100);
  EXPECT_LE(platform::countThreadsAndFiles(), before);
}

// The answer to an open is lost, and the close behind it.
TEST_F(Zez1PrintStory, EndsASessionThatNobodyHasAnyMore) {
  Library system;
  find(system);
  device_.order("lose status");
  device_.order("lose close");
  computer().setClockSpeed(5);
  EXPECT_EQ(open(system), 170) << "its second attempt meets the first one's session";
  computer().setClockSpeed(1);
  device_.waitForOutput("end of the session");
  Sleep(1000);  // printers dislike more than two attempts in a second
  expectToPrint(system);
}

TEST_PROGRAM(holder) {
  SystemLibrary system;
  if (system.call<api::KivInitialize>() || system.call<api::KivOpenPrinter>(7, 16385)) return 1;
  puts("has it");
  Sleep(INFINITE);
  return 0;
}

TEST_F(Zez1PrintStory, LeavesAnotherProgramItsSessionAsLongAsItLives) {
  Library system;
  find(system);
  platform::Program holder = computer().start("holder");
  holder.waitForOutput("has it");
  auto tryOpen = [&] {
    Sleep(1000);
    return open(system);
  };
  EXPECT_EQ(tryOpen(), 170);
  EXPECT_EQ(tryOpen(), 170);
  holder.kill();
  EXPECT_EQ(tryOpen(), 170);
  EXPECT_EQ(tryOpen(), 0);
  EXPECT_EQ(close(system), 0);
}

// A stranger is not heard, and hears nothing. What comes in the printer's name cannot be told from its own words: that
// may confuse a session, but no more.
TEST_F(Zez1PrintStory, BearsAStormOfNonsense) {
  const int rounds = getenv("TEST_LONG") ? 500 : 20;
  Library system;
  find(system);
  begin(system);
  const std::string host = " " + getHost() + " 200", document = makeDocument(rounds * 4096);
  for (std::string rest = document; !rest.empty();) {
    device_.order("storm " + computer().address(66) + ":38184" + host);
    device_.order("storm " + computer().address(50) + ":38185" + host);
    ASSERT_EQ(write(system, rest), 0);
  }
  EXPECT_EQ(endJob(system), 0);
  EXPECT_TRUE(getDocument(1) == document);
  EXPECT_THAT(device_.output(), Not(HasSubstr("FAILURE")));

  const long heap = platform::measureUsage().heap;
  mayComplain_ = true;  // of acknowledgements for what it has never sent
  for (int i = 0; i < rounds; ++i) {
    device_.order("storm " + computer().address(50) + ":38184" + host);
    Sleep(50);
  }
  Sleep(500);
  EXPECT_LT(platform::measureUsage().heap, heap + (1 << 20));
  EXPECT_EQ(close(system), 0);
  expectToPrint(system, 2);
}

/// With the queue in front of the printer, which tries again by itself.
class Zez1CableStory : public Zez1PrintStory {
protected:
  Zez1CableStory() { set("Settings", "CpdPrinterMwo", DWORD{1}); }

  /// A document of which a third is printed before something happens to the printer for a time. Every byte comes, once.
  void printDespite(const std::string& trouble, const std::string& end, DWORD milliseconds,
                    const Lines& alerts) {
    Library system;
    find(system);
    listenForAlerts(system);
    EXPECT_EQ(startJob(system), 0);
    const std::string document = makeDocument(300'000);
    std::string rest = document;
    auto writeUntil = [&](size_t left) {
      while (rest.size() > left)
        if (int code = write(system, rest)) {
          ASSERT_EQ(code, ERROR_INSUFFICIENT_BUFFER);
          Sleep(100);
        }
    };
    computer().setClockSpeed(10);
    writeUntil(200'000);
    takeHeard();
    device_.order(trouble);
    Thread meanwhile([&](ThreadRun&) {
      Sleep(milliseconds);
      device_.order(end);
      return 0;
    });
    meanwhile.start();
    writeUntil(0);
    EXPECT_EQ(endJob(system), 0);
    EXPECT_EQ(close(system), 0);
    EXPECT_EQ(take(), alerts);
    EXPECT_TRUE(getDocument(1) == document);
  }
};

TEST_F(Zez1CableStory, GoesOnWhenTheCableIsBack) {
  printDespite("off", "on", 40'000, {kSwitchedOn});
}

// The printer has the chunk, and only the lost session knows that.
TEST_F(Zez1CableStory, PrintsNothingTwiceThatWasLastBeforeTheCableWasPulled) {
  printDespite("mute", "on", 40'000, {kSwitchedOn});
}

TEST_F(Zez1CableStory, GoesOnWhenThereIsPaperAgain) {
  printDespite("full", "empty", 30'000, {});
  EXPECT_EQ(std::ranges::count(takeHeard(), "03 00"), 0);
}

/// Many printers, since each of them spends its time waiting for what is lost.
class Zez1WeatherStory : public Zez1Story {
protected:
  static constexpr int kPrinters = 20;

  Zez1WeatherStory() : Zez1Story(listOthers()) {
    set("Settings", "CpdPrinterMwo", DWORD{1});
    device_.waitForOutput(std::to_string(kPrinters) + ": on");
    mayComplain_ = true;
  }
  static std::string numberOf(int printer) {
    return printer ? "0200001A2C" + std::to_string(10 + printer) : kNumber;
  }
  static std::string listOthers() {
    std::string others;
    for (int i = 1; i < kPrinters; ++i)
      others += " " + computer().address(50 + i) + "," + numberOf(i) + ",HALL,12AB3456";
    return others;
  }

  /// As a spooler does it: tries again to begin, and writes again what was not taken. Whether it is told that all is
  /// printed.
  static bool print(Library& system, DWORD printer, std::string document) {
    auto succeeds = [&](int (*step)(Library&, DWORD)) {
      for (int attempt = 0; attempt < 10; ++attempt, Sleep(1000))
        if (step(system, printer) == 0) return true;
      return false;
    };
    if (!succeeds(open)) return false;
    // Of a job that the printer refuses a client learns in no other way.
    static std::atomic<bool> isCanceled[kPrinters];
    isCanceled[printer - kPrinter] = false;
    system.call<api::KivRegisterForNotificationsPrinter>(
        7, printer, 1, +[](DWORD handle, DWORD, DWORD id, const BYTE*, DWORD, LONG) {
          constexpr DWORD kJobCanceled = 7;
          if (id == kJobCanceled) isCanceled[handle - kPrinter] = true;
          return 0;
        });
    bool isPrinted = succeeds(startJob);
    if (isPrinted) {
      while (!document.empty())
        if (write(system, document, printer)) Sleep(100);
      isPrinted = endJob(system, printer) == 0;
    }
    close(system, printer);
    return isPrinted && !isCanceled[printer - kPrinter];
  }

  /// Lets time run as fast as this machine can follow, for a moment. Where each answer is heard too late, little is
  /// printed, and nobody is to blame.
  void keepPace(double fastest) {
    using std::chrono::steady_clock;
    constexpr double kPatience = 400;  // a tenth of the host's
    const auto start = steady_clock::now();
    device_.order("1: weather 5 5 5");  // as it is
    const std::chrono::duration<double, std::milli> answer = steady_clock::now() - start;
    slowest_ = std::max(answer.count(), slowest_ * 0.9);
    const double speed = std::clamp(kPatience / slowest_, 1.0, fastest);
    computer().setClockSpeed(speed);
    Sleep(static_cast<DWORD>(100 * speed));
  }

private:
  double slowest_ = 1;  // milliseconds
};

// 5 of 100 datagrams are lost, 5 come twice, 5 late, in both directions.
TEST_F(Zez1WeatherStory, PrintsDocumentsWholeAndOnceOrSaysThatItHasNot) {
#ifdef HOUSE_SANITIZED
  constexpr int kCount = 20, kSpeed = 15;
#else
  constexpr int kCount = 100, kSpeed = 100;
#endif
  // Each line bears the document's number, so that a piece from its middle is not taken for another one.
  auto make = [](int number) {
    return makeDocument(getenv("TEST_LONG") ? 1'000'000 : 20'000, '\n' + std::to_string(number) + ": ");
  };
  Library system;
  find(system);
  for (int i = 1; i <= kPrinters; ++i) device_.order(std::to_string(i) + ": weather 5 5 5");
  bool isPrinted[kCount] = {};
  {
    std::atomic<int> next = 0;
    std::deque<Thread> clients;
    for (int i = 0; i < kPrinters; ++i)
      clients
          .emplace_back([&, i](ThreadRun&) {
            for (int number; (number = next++) < kCount;)
              isPrinted[number] = print(system, kPrinter + i, make(number));
            return 0;
          })
          .start();
    while (next < kCount + kPrinters) keepPace(kSpeed);  // each client has looked once too often
  }
  computer().setClockSpeed(1);

  std::multimap<int, std::string> arrived;
  for (int i = 0; i < kPrinters; ++i)
    for (int job = 1; job <= kCount; ++job)
      if (std::string document = getDocument(job, numberOf(i)); document.find('\n') != document.npos)
        arrived.emplace(atoi(&document[document.find('\n')]), std::move(document));
  for (int number = 0; number < kCount; ++number) {
    ASSERT_THAT(arrived.count(number), AnyOf(1, isPrinted[number])) << number;
    EXPECT_TRUE(!isPrinted[number] || arrived.find(number)->second == make(number)) << number;
  }
  const auto printed = std::ranges::count(isPrinted, true);
  printf("%td of %d documents are printed\n", printed, kCount);
  EXPECT_GE(printed, kCount * 2 / 3);
}

}  // namespace
}  // namespace kiv
