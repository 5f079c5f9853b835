#include "core/printing/CpdPrinter.h"

#include <gmock/gmock.h>
#include <sysinfoapi.h>

#include <chrono>
#include <deque>

#include "core/standin/PrinterFixture.h"
#include "framework/devices/DamagedJob.h"
#include "protocols/npa/CpdPrinterCache.h"

namespace kiv {
namespace {

using platform::Computer;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kQuery[] = "a5 00 08 50 05 02 00 00 00 00 01";
constexpr char kGetCache[] = "a5 00 05 50 e0 81 00 ff";
constexpr char kLastBlock[] = "48 65 6c 6c 6f 20 21 0a 1b 2a 82 00 00 00 00 ac";

class CpdPrinterTest : public PrinterFixture {
protected:
  CpdPrinterTest() : PrinterFixture("CpdPrinter") { sim_.answer(kQuery, {"a5 00 17 50 05 02 20 * 00"}); }

  static int getCache(std::string& cache) {
    Data data(1024, 0xFF);
    auto printer = Printers::getInstance().acquire(8193);
    int code = printer->getCache(7, data);
    cache = showBytes(data.data(), data.size());
    return code;
  }
};

TEST_F(CpdPrinterTest, PrintsAJob) {
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(listen(7), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(write(7, "4096 * 41"), 0);
  EXPECT_EQ(write(7, kLastBlock), 0);
  EXPECT_EQ(end(7), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre(visited(kStart), "write 4096 * 41", std::string("write ") + kLastBlock,
                          visited(kEnd), visited(kQuery)));
  EXPECT_THAT(told(), ElementsAre("4", "1", "5", "6", "8 0c 00", "3"));
  EXPECT_EQ(close(7, 8193), 0);
  struct {
    const char* name;
    DWORD value;
  } const kSettings[] = {{"MwoBufferHwm", 10},  {"MwoBufferLwm", 5},    {"CpdPrinterMwo", 1},
                         {"CpdPrinterDate", 0}, {"TeojInterval", 1000}, {"TeojDuration", 60000}};
  for (auto& each : kSettings) EXPECT_EQ(get(each.name), each.value) << each.name;
}

// The transport tells it once: at a block that was queued long ago, or at the command behind the last one.
TEST_F(CpdPrinterTest, EndsNoJobWellThatWasDamagedOnItsWay) {
  EXPECT_EQ(open(7, 8193), 0);
  sim_.answer("4096 * 00", {"a5 00 09 40 f0 73 01 01 08 01 08 00"});
  for (std::string where : {"write", "npaDataVisitor", ""}) {
    EXPECT_EQ(start(7), 0);
    if (!where.empty()) sim_.setResults(where, {where == "write" ? 0 : kDamagedJob, kDamagedJob, 0});
    for (const char* block : {"4096 * 41", "4096 * 42", kLastBlock}) EXPECT_EQ(write(7, block), 0);
    Computer::own().setClockSpeed(50);
    EXPECT_EQ(end(7), where.empty() ? 0 : kDamagedJob) << where;
    Computer::own().setClockSpeed(1);
  }
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(CpdPrinterTest, LogsTheEndOfTheData) {
  set("CpdPrinterMwo", 0);
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(start(7), 0);
  set("startLog", 1, "Logger");
  set("Clocktime_In_Header", 0, "Logger");
  Computer::own().jumpClock(std::chrono::milliseconds(10001));  // the master switch is read so often
  EXPECT_EQ(write(7, kLastBlock), 0);
  set("startLog", 0, "Logger");
  Computer::own().jumpClock(std::chrono::milliseconds(10001));
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7, 8193), 0);
  std::string log = Computer::own().read("C:\\vr__.log");
  EXPECT_THAT(
      log, testing::HasSubstr("Server" + std::string(20, ' ') +
                              "+CpdPrinterPrinting::doPrint(handle=8193)\r\nServer" + std::string(21, ' ') +
                              "Got EOJ marker in print data, handle=8193\r\n"));
}

TEST_F(CpdPrinterTest, TellsThePrinterTheDate) {
  using namespace std::chrono;
  set("CpdPrinterDate", 1);
  RegistryKey(std::string(kProduct) + "Settings", true).setValue("CpdPrinterHostId", Data("\1\2\3\4\5\6", 6));
  SYSTEMTIME now;
  GetSystemTime(&now);
  sys_days today = year_month_day(year(now.wYear), month(now.wMonth), day(now.wDay));
  Computer::own().jumpClock(sys_days(2024y / March / 1) - today);
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre(visited("a5 00 0d 50 e0 84 00 01 1f 9f 01 02 03 04 05 06"), visited(kStart)));
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(CpdPrinterTest, GivesEachClientItsAlerts) {
  const std::string panel = "a5 00 05 50 f0 e1 00 00", extension = "a5 00 05 50 f0 03 01 00";
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(open(9, 8193), 0);
  EXPECT_EQ(registerForAlerts(7, 0), 87);
  EXPECT_EQ(registerForAlerts(7, 0x80000), 0);
  EXPECT_EQ(registerForAlerts(9, 0x400), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre(visited("a5 00 05 50 e0 e1 03 01"), visited("a5 00 04 50 e0 03 01")));
  EXPECT_TRUE(sim_.say(8193, panel));
  EXPECT_TRUE(sim_.say(8193, extension));
  EXPECT_THAT(told(), ElementsAre("7: " + panel, "9: " + extension));

  EXPECT_EQ(printer(8193)->unregisterForAlerts(9), 0);
  EXPECT_TRUE(sim_.say(8193, "a5 00 05 50 ff 01 00 00"));
  EXPECT_THAT(told(), IsEmpty());
  EXPECT_EQ(registerForAlerts(7, 0x80000), 0);
  EXPECT_EQ(registerForAlerts(7, 0x80000), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre(visited("a5 00 04 50 e0 03 00"), visited("a5 00 05 50 e0 e1 03 01")));

  EXPECT_EQ(close(9, 8193), 0);
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_EQ(sim_.countConnections(), 0);
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_TRUE(sim_.say(8193, panel));
  EXPECT_THAT(told(), IsEmpty());
  for (int times = 0; times < 2; ++times) EXPECT_EQ(printer(8193)->unregisterForAlerts(7), 1);
  std::string reply;
  EXPECT_EQ(exchange("a5 00 03 50 01 00", reply), 0);
  EXPECT_EQ(reply, "a5 00 03 40 01 00");
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(CpdPrinterTest, KeepsTheAlertsOfAClientWhoAsksForMoreWhileItPrints) {
  const std::string panel = "a5 00 05 50 f0 e1 00 00";
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(registerForAlerts(7, 0x80000), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(registerForAlerts(7, 0x400), 1);
  EXPECT_EQ(registerForAlerts(9, 0x400), 1);
  EXPECT_TRUE(sim_.say(8193, panel));
  EXPECT_TRUE(sim_.say(8193, "a5 00 05 50 f0 03 01 00"));
  EXPECT_THAT(told(), ElementsAre("7: " + panel));
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST(PrinterAlertTask, KnowsTheAlerts) {
  struct {
    const char* alert;
    DWORD type;
  } const kCases[] = {
      {"a5 00 05 50 f0 01 00 00", 0x100000},
      {"a5 00 05 50 f0 80 00 00", 0x100000},
      {"a5 00 05 50 f0 03 80 00", 0x20000},
      {"a5 00 05 50 f0 03 03 00", 0},
      {"a5 00 03 50 f0 03", 0},
      {"a5 00 08 50 f0 73 00 01 00 00 00", 0x100000},
      {"a5 00 08 50 f0 73 00 00 00 01 02", 0x200000},
      {"a5 00 08 50 f0 73 00 00 00 00 02", 0x800000},
      {"a5 00 08 50 f0 73 00 00 00 00 04", 0x1000000},
      {"a5 00 08 50 f0 73 00 00 00 00 03", 0},
      {"a5 00 05 50 f0 e1 00 00", 0x80000},
      {"a5 00 05 50 f0 02 00 00", 0},
      {"a5 00 05 50 e5 e1 00 00", 0},
      {"a4 00 05 50 f0 e1 00 00", 0},
      {"a5 00 02 50 f0", 0},
  };
  for (auto& each : kCases)
    EXPECT_EQ(PrinterAlertTask::getAlertType(Data(parseBytes(each.alert))), each.type);
}

TEST_F(CpdPrinterTest, LetsOnlyTheOwnerPrint) {
  const std::string zeros = "write 4096 * 00";
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(open(9, 8193), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(start(7), 5);
  EXPECT_EQ(start(9), 5);
  EXPECT_EQ(write(9, "8 * 41"), 5);
  EXPECT_EQ(write(7, "41 41 41 41 41 41 41 41"), 0);
  EXPECT_THAT(sim_.heard(8193), ElementsAre(visited(kStart), "write 41 41 41 41 41 41 41 41"));
  int blocks = 0;
  sim_.onCall([&](StandInCall& call) {
    if (call.size == 4096 && ++blocks == 3) sim_.say(8193, "a5 00 09 50 f0 73 01 01 08 01 08 00");
  });
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre("flushPrintBufferVisitor", zeros, zeros, zeros, visited(kEnd), visited(kQuery)));
  EXPECT_EQ(start(9), 0);
  EXPECT_EQ(close(7, 8193), 1);
  EXPECT_EQ(write(9, kLastBlock), 0);
  EXPECT_EQ(end(9), 0);
  EXPECT_EQ(close(9, 8193), 0);
}

/// It is out of paper, and takes nothing of the job. Whoever comes is answered all the same.
TEST_F(CpdPrinterTest, KeepsNobodyWaitingForAnotherOnesJob) {
  set("CpdPrinterMwo", 0);
  Event isFull, hasPaper;
  sim_.onCall([&](StandInCall& call) {
    if (call.what != std::string("write")) return;
    isFull.set();
    hasPaper.wait(INFINITE);
  });
  std::string cache, reply;
  sim_.setResults(visitor::kCacheData, {1});
  sim_.answer(kGetCache, {"a5 00 12 40 e0 81 00 f0 00 00 00 00 00 00 00 00 11 01 00"});
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(getCache(cache), 0);
  EXPECT_EQ(start(7), 0);
  Thread writer([](ThreadRun&) -> DWORD { return write(7, kLastBlock); });
  writer.launch();
  EXPECT_TRUE(isFull.wait(600'000));
  EXPECT_EQ(open(9, 8193), 0);
  EXPECT_EQ(state(), 1);
  EXPECT_EQ(getCache(cache), 0);
  EXPECT_EQ(cache, "00 00 00 00 00 00 00 00 11 01 01") << "as it was, but printing";
  EXPECT_EQ(exchange("a5 00 03 50 01 00", reply), 1);
  EXPECT_EQ(registerForAlerts(9, 0x80000), 1);
  EXPECT_EQ(listen(9), 0);
  EXPECT_EQ(printer(8193)->unregisterForNotifications(9), 0);
  EXPECT_EQ(close(9, 8193), 0);
  EXPECT_FALSE(writer.join(0)) << "he still waits for paper";
  hasPaper.set();
  EXPECT_TRUE(writer.join(600'000));
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_EQ(sim_.countConnections(), 0);
}

/// The printer does not answer the start, and what is written too early must not keep the printer.
TEST_F(CpdPrinterTest, TakesNoDataBeforeTheJobHasStarted) {
  Event isAsked, answers;
  sim_.onCall([&](StandInCall& call) {
    if (call.what != std::string("npaDataVisitor") || isAsked.wait(0)) return;
    isAsked.set();
    answers.wait(INFINITE);
  });
  EXPECT_EQ(open(7, 8193), 0);
  Thread starter([](ThreadRun&) -> DWORD { return start(7); });
  starter.launch();
  EXPECT_TRUE(isAsked.wait(600'000));
  EXPECT_EQ(write(7, kLastBlock), 5);
  EXPECT_EQ(open(9, 8193), 0);
  EXPECT_EQ(close(9, 8193), 0);
  answers.set();
  EXPECT_TRUE(starter.join(600'000));
  EXPECT_EQ(write(7, kLastBlock), 0);
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(CpdPrinterTest, IsOpenWhenItRefusesAJob) {
  sim_.answer(kStart, {"a5 00 06 d0 05 00 00 00 00"});
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(start(7), 0);  // the first one is taken
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(listen(7), 0);
  int connections = sim_.countConnections();
  EXPECT_EQ(start(7), 22);
  EXPECT_EQ(write(7, kLastBlock), 5);
  EXPECT_EQ(end(7), 5);
  EXPECT_THAT(told(), ElementsAre("4", "7"));
  EXPECT_EQ(sim_.countConnections(), connections);
  std::string reply;
  EXPECT_EQ(exchange("a5 00 03 50 01 00", reply), 0);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(CpdPrinterTest, TellsWhatBecameOfADocument) {
  sim_.answer("4096 * 00", {"a5 00 09 40 f0 73 01 01 08 01 08 00"});
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(open(9, 8193), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(write(7, kLastBlock), 0);  // the first one of all goes past the queue
  EXPECT_EQ(end(7), 0);
  constexpr DWORD kFirst = 1, kLast = 16;  // blocks, by their size
  auto mix = [](int code, size_t times, std::deque<int> then) {
    then.insert(then.begin(), times, code);
    return then;
  };
  const struct {
    const char* what;
    std::deque<int> ends;  // what the attempts to end the job get; the last code stays
    int code;
    LONG canceller = 0;
    DWORD canceledIn = kFirst;
  } kCases[] = {
      {"printed", {0}, 0},
      {"confirmed in the end", {22, 31, 0}, 0},
      {"confirmed when there is paper again: it has taken no command", mix(997, 50, {0}), 0},
      {"and it was full", mix(122, 50, {0}), 0},
      {"and it has answered none", mix(1460, 50, {0}), 0},
      // It gets paper while it is asked how it is, and prints what it has before it goes on.
      {"confirmed when it takes a command again", mix(997, 19, mix(0, 1, mix(997, 50, {0}))), 0},
      {"and when it answers one again", mix(1460, 19, mix(0, 1, mix(1460, 5, {0}))), 0},
      {"and was asked early", mix(1460, 10, mix(0, 1, mix(1460, 5, {0}))), 0},
      {"not confirmed by a printer that works", mix(1460, 10, mix(0, 1, mix(1460, 9, {0, 1460}))),
       kDamagedJob},
      {"forgotten by the printer", {22}, kDamagedJob},
      {"its printer has gone", {31}, kDamagedJob},
      {"its printer was off, and has gone then", {22, 31}, kDamagedJob},
      {"canceled by its owner", {31}, 0, 7},
      {"canceled by somebody else", {31}, ERROR_CANCELLED, 9},
      {"canceled too late", {0}, 0, 9, kLast},
  };
  Computer::own().setClockSpeed(200);
  for (auto& each : kCases) {
    EXPECT_EQ(start(7), 0);
    Event isWriting, mayGoOn(true, each.canceller == 0);
    sim_.onCall([&](StandInCall& call) {
      if (call.what != std::string("write") || call.size != each.canceledIn) return;
      isWriting.set();
      mayGoOn.wait(INFINITE);
    });
    for (const char* block : {"41", "41 41", kLastBlock}) EXPECT_EQ(write(7, block), 0);
    if (each.canceller) {
      isWriting.wait(INFINITE);
      printer(8193)->requestCancel(each.canceller);
      mayGoOn.set();
    }
    sim_.setResults("npaDataVisitor", each.ends);
    EXPECT_EQ(end(7), each.code) << each.what;
    sim_.setResults("npaDataVisitor", {0});
    sim_.onCall([](StandInCall&) {});
  }
  Computer::own().setClockSpeed(1);
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_EQ(close(9, 8193), 0);
}

/// Without paper it has answered none of the starts.
TEST_F(CpdPrinterTest, EndsTheLastJobThatThePrinterHasStarted) {
  sim_.answer(kStart, {"a5 00 06 40 05 00 00 00 08", "a5 00 06 40 05 00 00 00 09"});
  EXPECT_EQ(open(7, 8193), 0);
  for (const char* ended : {kEnd, "a5 00 06 50 05 01 00 00 09"}) {
    EXPECT_EQ(start(7), 0);
    EXPECT_EQ(write(7, kLastBlock), 0);
    EXPECT_EQ(end(7), 0);
    EXPECT_THAT(sim_.heard(8193), testing::Contains(visited(ended)));
  }
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(CpdPrinterTest, EndsAtOnceWhenTheCableWasOutBeforeTheLastData) {
  set("CpdPrinterMwo", 0);
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(start(7), 0);
  for (const char* what : {"write", "npaDataVisitor"}) sim_.setResults(what, {2});
  EXPECT_EQ(write(7, kLastBlock), 2);
  sim_.heard(8193);
  EXPECT_EQ(end(7), kDamagedJob);
  EXPECT_EQ(std::ranges::count(sim_.heard(8193), visited(kEnd)), 1);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(CpdPrinterTest, GoesOnAfterAnError) {
  set("CpdPrinterMwo", 0);
  sim_.setResults("write", {31, 33, 0});
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(listen(7), 0);
  EXPECT_EQ(state(), 3);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(state(), 1);
  EXPECT_EQ(write(7, kLastBlock), 31);
  EXPECT_EQ(state(), 2);
  EXPECT_EQ(write(7, kLastBlock), 33);
  EXPECT_EQ(write(7, kLastBlock), 0);
  EXPECT_EQ(state(), 1);
  EXPECT_EQ(write(7, kLastBlock), 0);
  EXPECT_EQ(end(7), 0);
  EXPECT_THAT(told(), ElementsAre("4", "1", "5", "2", "1", "6", "8 0c 00", "3"));
  EXPECT_EQ(close(7, 8193), 0);
}

/// One without is pushed out with zeros, or the printer would wait for the rest. Nothing may follow a whole one.
TEST_F(CpdPrinterTest, KnowsWhetherThePrinterHasADocumentsEnd) {
  set("CpdPrinterMwo", 0);
  const struct {
    const char* what;
    std::vector<std::pair<std::string, DWORD>> blocks;  // with how many bytes the printer takes
    bool isWhole;
  } kCases[] = {
      {"behind a refusal", {{"4096 * 41", 0}, {kLastBlock, 16}}, true},
      {"in two pieces", {{"41 1b 2a 82", 4}, {"00 00 00 00 ac", 5}}, true},
      {"refused, and again in two pieces", {{kLastBlock, 0}, {"1b 2a 82 00", 4}, {"00 00 00 ac", 4}}, true},
      {"but for a byte that comes later", {{kLastBlock, 15}, {"ac", 1}}, true},
      {"but for a byte", {{kLastBlock, 15}}, false},
      {"refused, and something else came", {{kLastBlock, 0}, {"41", 1}}, false},
      {"and more behind it", {{kLastBlock, 16}, {"0a", 1}}, false},
  };
  EXPECT_EQ(open(7, 8193), 0);
  for (auto& each : kCases) {
    EXPECT_EQ(start(7), 0);
    for (const auto& [block, taken] : each.blocks) {
      sim_.onCall([taken = taken](StandInCall& call) {
        call.taken = taken;
        call.result = taken < call.size ? ERROR_INSUFFICIENT_BUFFER : 0;
      });
      write(7, block);
    }
    sim_.onCall([this](StandInCall& call) {
      if (call.size == 4096) sim_.say(8193, "a5 00 09 50 f0 73 01 01 08 01 08 00");
    });
    sim_.heard(8193);
    EXPECT_EQ(end(7), 0);
    Lines heard = {"write 4096 * 00", visited(kEnd), visited(kQuery)};
    if (each.isWhole) heard.erase(heard.begin());
    EXPECT_EQ(sim_.heard(8193), heard) << each.what;
  }
  EXPECT_EQ(close(7, 8193), 0);
}

/// The queue's writer tells him, and the end waits for the queue.
TEST_F(CpdPrinterTest, LetsAClientEndHisJobWhenHeIsToldOfIt) {
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(write(7, kLastBlock), 0);  // the first one of all goes past the queue
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(listen(7), 0);
  for (bool alsoCloses : {false, true}) {
    Event isQueued, isOver;
    sim_.onCall([&](StandInCall& call) {
      if (call.what == std::string("write")) isQueued.wait(INFINITE);
    });
    onNotified_ = [&](DWORD id) {
      if (id != NOTIFICATION_FIRST_WRITE) return;
      EXPECT_EQ(end(7), 0);
      if (alsoCloses) {
        EXPECT_EQ(close(7, 8193), 0);
      }
      isOver.set();
    };
    EXPECT_EQ(start(7), 0);
    sim_.heard(8193);
    for (const char* block : {"02", "03", kLastBlock}) EXPECT_EQ(write(7, block), 0);
    isQueued.set();
    EXPECT_TRUE(isOver.wait(60000));
    EXPECT_THAT(sim_.heard(8193), ElementsAre("write 02", "write 03", std::string("write ") + kLastBlock,
                                              visited(kEnd), visited(kQuery)));
    EXPECT_THAT(told(), ElementsAre("4", "1", "5", "6", "8 0c 00", "3"));
  }
}

TEST_F(CpdPrinterTest, BearsAClientWhoLeavesWhenHeIsToldOfTheEnd) {
  for (DWORD moment : {NOTIFICATION_END_JOB_REQUESTED, NOTIFICATION_TRUE_END_OF_JOB, PRINTER_IDLE_AND_OKAY}) {
    EXPECT_EQ(open(7, 8193), 0);
    EXPECT_EQ(listen(7), 0);
    EXPECT_EQ(start(7), 0);
    EXPECT_EQ(write(7, kLastBlock), 0);
    auto device = printer(8193);
    onNotified_ = [&](DWORD id) {
      if (id != moment) return;
      EXPECT_NE(end(7), 0);
      EXPECT_EQ(close(7, 8193), 0);
    };
    EXPECT_EQ(end(7), 0);
    EXPECT_EQ(sim_.countConnections(), 0);
    Lines heard = sim_.heard(8193);
    EXPECT_EQ(std::ranges::count(heard, visited(kEnd)), 1);
  }
}

/// He is told on the other client's thread, and the queue's writer waits for the same lock.
TEST_F(CpdPrinterTest, LetsAClientEndHisJobWhenAnotherCancelsIt) {
  sim_.onCall([&](StandInCall& call) {
    if (call.size == 4096) sim_.say(8193, "a5 00 09 50 f0 73 01 01 08 01 08 00");
  });
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(open(9, 8193), 0);
  EXPECT_EQ(listen(7), 0);
  int ends = 0;
  onNotified_ = [&](DWORD id) {
    if (id == NOTIFICATION_JOB_CANCELED && end(7) == 0) ++ends;
  };
  const int rounds = getenv("TEST_LONG") ? 1000 : 50;
  for (int round = 0; round < rounds; ++round) {
    EXPECT_EQ(start(7), 0);
    for (int block = 0; block < 9; ++block) EXPECT_EQ(write(7, "100 * 41"), 0);
    EXPECT_EQ(printer(8193)->cancelPrint(9), 0);
  }
  EXPECT_EQ(ends, rounds);
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_EQ(close(9, 8193), 0);
}

TEST_F(CpdPrinterTest, AsksUntilTheJobIsCompleted) {
  set("TeojDuration", 10000);
  for (const char* reply : {"a5 00 16 50 05 02 19 * 00", "a5 00 18 50 05 02 21 * 00",
                            "a5 00 17 50 05 02 20 * 00", "a5 00 16 50 05 02 19 * 00"})
    sim_.answer(kQuery, {reply});
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(end(7), 0);
  sim_.heard(8193);

  // The second job ends while the tick count wraps.
  EXPECT_EQ(start(7), 0);
  Computer::own().setClockSpeed(20);
  Computer::own().jumpClock(std::chrono::milliseconds(0xFFFFFFFF - GetTickCount() - 500));
  EXPECT_EQ(end(7), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre(visited(kStart), visited(kEnd), visited(kQuery), visited(kQuery), visited(kQuery)));

  // The third one never does, for all that the printer says.
  EXPECT_EQ(start(7), 0);
  DWORD before = GetTickCount();
  EXPECT_EQ(end(7), 0);
  EXPECT_GE(GetTickCount() - before, 10000u);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(CpdPrinterTest, RemembersItsCache) {
  const std::string header = "a5 00 12 40 e0 81 00 f0 ", rest = "00 00 00 00 00 00 00 00 11 01 00";
  const std::string printing = "00 00 00 00 00 00 00 00 11 01 01";
  sim_.setResults(visitor::kCacheData, {1});
  sim_.answer(kGetCache, {header + rest});
  std::string cache;
  EXPECT_EQ(getCache(cache), 0);
  EXPECT_EQ(cache, rest);
  EXPECT_EQ(sim_.countConnections(), 0);

  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(exchange(kGetCache, cache), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(exchange(kGetCache, cache), 0);
  EXPECT_EQ(cache, header + printing);
  EXPECT_EQ(exchange("a5 00 03 50 01 00", cache), 1);
  EXPECT_EQ(getCache(cache), 0);
  EXPECT_EQ(cache, printing);
  EXPECT_EQ(end(7), 0);

  const std::string alert = "a5 00 15 50 f0 73 01 01 10 01 10 00 00 00 00 00 00 00 05 00 00 00 01 02";
  Printer& device = *printer(8193)->getDevice();
  EXPECT_EQ(registerForAlerts(7, 0x100000), 0);
  EXPECT_TRUE(sim_.say(8193, alert));
  EXPECT_EQ(device.getCacheData().data()[18], 5);
  device.setCacheData(Data(parseBytes(header)));  // what some printers answer; it tells nothing
  EXPECT_TRUE(sim_.say(8193, alert));
  EXPECT_EQ(device.getCacheData().size(), 8u);
  EXPECT_THAT(told(), ElementsAre("7: " + alert, "7: " + alert));
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(CpdPrinterTest, ReadsTheCacheFromItsChannel) {
  std::string reply = "a5 00 c5 40 e0 81 00 f0 192 * 07", cache;
  sim_.onCall([&](StandInCall& call) {
    if (std::string_view(call.what) == visitor::kCacheData && !reply.empty()) sim_.say(8193, reply);
  });
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(getCache(cache), 0);
  EXPECT_EQ(cache, "192 * 07");
  reply = "a5 04 00 40 e0 81 00 f0 1017 * 07";
  EXPECT_EQ(getCache(cache), 1460);
  reply = "";
  EXPECT_EQ(getCache(cache), 1460);
  EXPECT_EQ(close(7, 8193), 0);
}

/// Clients that leave while their data is still on its way, and while others call.
TEST_F(CpdPrinterTest, BearsClientsThatLeaveInTheMiddle) {
  sim_.onCall([&](StandInCall& call) {
    if (call.size == 4096) sim_.say(8193, "a5 00 09 50 f0 73 01 01 08 01 08 00");
  });
  Computer::own().setClockSpeed(100);
  EXPECT_EQ(open(9, 8193), 0);
  const int rounds = getenv("TEST_LONG") ? 1000 : 30;
  for (int round = 0; round < rounds; ++round) {
    EXPECT_EQ(open(7, 8193), 0);
    EXPECT_EQ(start(7), 0);
    EXPECT_EQ(write(7, "01"), 0);
    Thread owner([&](ThreadRun&) -> DWORD {
      for (int block = 0; block < 4; ++block) write(7, "02 03");
      return end(7);
    });
    owner.start();
    if (round % 2) Sleep(round);
    EXPECT_EQ(close(7, 8193), 0);
    owner.join(INFINITE);
  }
  EXPECT_EQ(start(9), 0);
  sim_.heard(8193);
  EXPECT_EQ(write(9, kLastBlock), 0);
  EXPECT_EQ(end(9), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre(std::string("write ") + kLastBlock, visited(kEnd), visited(kQuery)));
  EXPECT_EQ(close(9, 8193), 0);
}

}  // namespace
}  // namespace kiv
