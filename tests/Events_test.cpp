// Programs that listen, and what becomes of the others when one of them stands still.

#include <algorithm>

#include "api/Events.h"
#include "api/IKiv.h"
#include "framework/libraries/ComInitialize.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/settings/Localize.h"
#include "framework/threads/Event.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "tests/kit/ClientStory.h"
#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

const bool kIsLong = getenv("TEST_LONG");

class EventStory : public ClientStory {
protected:
  EventStory() { log("COMServer", 1); }

  /// Whatever waits for a stopped program has waited long enough by now.
  void passTime(std::chrono::seconds time = std::chrono::seconds(11)) { computer().jumpClock(time); }

  LONG exchange() {
    const BYTE request[] = {0xA5, 0, 7, 0x50, 0xE0, 0x81, 0, 2, 0, 0x16};
    BYTE reply[100];
    LONG length = 0;
    return call_(api::KivExchangeNpaPrinter(), id_, 8193, request, LONG{sizeof request}, reply,
                 LONG{sizeof reply}, &length);
  }
};

/// Writes down the ids of all that it is told.
TEST_PROGRAM(idler) {
  const Caller call;
  LONG id = 0;
  AlertCallback* onAlert = [](DWORD, const BYTE*, DWORD, LONG) { return puts("alert"); };
  NotificationCallback* onNotification = [](DWORD, DWORD, DWORD event, const BYTE*, DWORD, LONG) {
    return printf("%u\n", event);
  };
  if (call.start(id) || call(api::KivOpenPrinter(), id, 8193) ||
      call(api::KivRegisterForAlertsPrinter(), id, 8193, LONG{ALERTS_PRINTER_INKJET}, onAlert) ||
      call(api::KivRegisterForNotificationsPrinter(), id, 8193, 1, onNotification))
    return 1;
  puts("listens");
  Sleep(INFINITE);
  return 0;
}

TEST_F(EventStory, AStoppedListenerHoldsUpNoPrinter) {
  start();
  platform::Program listener = computer().start("idler");
  listener.waitForOutput("listens");
  // Clients are told in the order of their ids: when this one has heard the alert, it waits for the other one, too.
  static Event hasAlert;
  LONG last = 0;
  AlertCallback* onAlert = [](DWORD, const BYTE*, DWORD, LONG) { return hasAlert.set(), 0; };
  ASSERT_EQ(call_(api::KivGetClientId(), &last, nullptr), 0);
  ASSERT_EQ(call_(api::KivOpenPrinter(), last, 8193), 0);
  ASSERT_EQ(call_(api::KivRegisterForAlertsPrinter(), last, 8193, LONG{ALERTS_PRINTER_INKJET}, onAlert), 0);
  listener.halt();
  device_.order("send printer A5 00 05 40 FF 01 00 00");
  EXPECT_TRUE(hasAlert.wait(600'000));
  for (DWORD job = 1; job <= 200; ++job) {
    ASSERT_EQ(call_.print(id_, job, kLetter), 0) << job;
    if (job == 100) {
      EXPECT_EQ(exchange(), 0);
      passTime();
    }
  }
  EXPECT_EQ(call_(api::KivClosePrinter(), last, 8193), 0);
  listener.goOn();
  listener.waitForOutput("alert\n");
  std::vector<std::string> ids;
  for (int look = 0; ids.size() < 1000 && look < 3000; ++look) {
    std::istringstream lines(listener.output());
    ids.clear();
    for (std::string line; lines >> line;)
      if (line != "listens" && line != "alert") ids.push_back(line);
    Sleep(10);
  }
  ASSERT_EQ(ids.size(), 1000u);
  EXPECT_EQ(ids.front(), "5");
  EXPECT_EQ(ids.back(), "3");
  EXPECT_EQ(countLines("is his program stopped?"), 1);
  end();
}

/// Opens the printer on the second port again and again.
TEST_PROGRAM(insister) {
  const Caller call;
  LONG id = 0;
  if (call.start(id)) return 1;
  for (int time = 1;; ++time) {
    if (call(api::KivOpenPrinter(), id, 8194) == 0) return 2;
    printf("%d times\n", time);
  }
}

TEST_F(EventStory, ASilentNeighbourHoldsUpNoPrinter) {
  constexpr DWORD kRest = 60'000, kDocuments = 20;
  platform::Program silent = computer().start("allinone --port 2 --serial CD34");
  silent.waitForOutput("plugged into port");
  silent.order("drop 100000");
  const DWORD begin = GetTickCount();
  start();
  auto countQuestions = [&] {
    DWORD count = 0;
    const std::string said = silent.output();
    for (size_t at = 0; (at = said.find("is dropped", at)) != said.npos; ++at) ++count;
    return count;
  };
  const DWORD atFirst = countQuestions();
  EXPECT_GT(atFirst, 0u);
  platform::Program insister = computer().start("insister");
  insister.waitForOutput("times");
  ASSERT_EQ(call_.print(id_, 1, kLetter), 0);
  const DWORD printing = GetTickCount();
  for (DWORD job = 1; job <= kDocuments; ++job) ASSERT_EQ(call_.print(id_, job, kLetter), 0) << job;
  EXPECT_LT(GetTickCount() - printing, kDocuments * 1000);
  insister.waitForOutput("\n20 times");
  // Also when all this has taken minutes.
  EXPECT_LE(countQuestions(), atFirst * (1 + (GetTickCount() - begin) / kRest));
  insister.kill();
  end();
}

/// Scans to a file of its own, without the frames around the data.
TEST_PROGRAM(scanning) {
  static FILE* file = fopen(platform::Computer::own().file("C:\\scanned.raw").c_str(), "wb");
  static Event isOver;
  const Caller call;
  LONG id = 0;
  AsyncDataCallback* onData = [](LONG, LONG, DWORD, DWORD, const BYTE* data, DWORD size) {
    const bool isData = data[1] == 's' && data[2] == 'd';
    if (isData) fwrite(data + 8, 1, size - 8, file);
    if (static bool isFirst = true; std::exchange(isFirst, false)) puts("scans");
    if (!isData) isOver.set();
    return 0;
  };
  if (call.start(id) || call(api::KivOpenScanner(), id, 8593) ||
      call(api::KivRegisterForAsyncDataScanner(), id, 8593, 1, onData) ||
      call(api::KivStartJobScanner(), id, 8593, ""))
    return 1;
  isOver.wait(INFINITE);
  fclose(file);
  return call(api::KivEndJobScanner(), id, 8593) || call(api::KivCloseScanner(), id, 8593) ||
         call(api::KivUninitialize());
}

TEST_F(EventStory, AScanWaitsForItsStoppedProgramAndNobodyElseDoes) {
  std::string picture(kIsLong ? 100'000'000 : 20'000'000, '\0');
  for (size_t i = 0; i < picture.size(); ++i) picture[i] = static_cast<char>(i * i / 1000);
  std::ofstream(computer().file("C:\\page.raw"), std::ios::binary) << picture;
  start();
  device_.order("scan C:\\page.raw");
  platform::Program scanning = computer().start("scanning");
  scanning.waitForOutput("scans");
  const long before = getMemory(getHost(), "VmRSS");
  scanning.halt();
  AsyncDataCallback* onData = [](LONG, LONG, DWORD, DWORD, const BYTE*, DWORD) { return 0; };
  for (int round = 0; round < 6; ++round) {
    passTime();
    EXPECT_EQ(call_.print(id_, 1, kLetter), 0);
    EXPECT_EQ(call_(api::KivOpenScanner(), id_, 8593), 0);
    EXPECT_EQ(call_(api::KivRegisterForAsyncDataScanner(), id_, 8593, 1, onData), 0);
    EXPECT_EQ(call_(api::KivUnregisterForAsyncDataScanner(), id_, 8593), 0);
    EXPECT_EQ(call_(api::KivCloseScanner(), id_, 8593), 0);
  }
  EXPECT_LT(getMemory(getHost(), "VmRSS") - before, 16'000) << "in KB";
  EXPECT_TRUE(scanning.isRunning());
  scanning.goOn();
  EXPECT_EQ(scanning.wait(std::chrono::minutes(3)), 0u);
  EXPECT_TRUE(computer().read("C:\\scanned.raw") == picture);
  end();
}

/// Tries to write into the documents of others, and to end them: with every id around its own.
TEST_PROGRAM(forger) {
  becomeOrdinaryUser();
  ComInitialize apartment;
  Localize::createInstance(LoadLibraryA("VR__vevo.dll"));
  const ServerGuids& ids = ServerGuids::getInstance();
  void* object = nullptr;
  if (FAILED(CoCreateInstance(ids.serverClass, nullptr, CLSCTX_ALL, ids.serverInterface, &object))) return 1;
  ComPointer<IKiv> host(static_cast<IKiv*>(object));
  LONG own = 0, code = 0, written = 0;
  const BYTE forged[32] = {};
  host->getClientId(&code, &own, "");
  for (LONG id = own - 150; id <= own + 150; ++id) {
    host->writePrinter(&code, id, 8193, forged, sizeof forged, &written);
    if (code != (id == own ? 5 : 1722)) return 2;
    host->endJobPrinter(&code, id, 8193);
    if (code != (id == own ? 5 : 1722)) return 3;
  }
  return 0;
}

TEST_F(PrintStory, NobodyWritesIntoAnotherOnesDocument) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  plugIn();
  const std::string document = std::string(3'000'000, 'x') + "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  device_->order("jam 1000000");
  spool("print Office " + write("long.prn", document));
  device_->waitForOutput("printer: jammed");
  EXPECT_EQ(computer().start("forger").wait(), 0u);
  device_->order("jam 0");
  waitForJobs("printed");
  EXPECT_TRUE(getDocument(1) == document);
}

/// A status window: it gets all that can be known while somebody else's document waits for paper.
TEST_F(PrintStory, WithoutPaperOthersAreStillAnswered) {
  plugIn();
  const Caller call;
  LONG id = 0, state = 0, length = 0;
  ASSERT_EQ(call.start(id), 0);
  ASSERT_EQ(call(api::KivDiscovery(), id, "USB1", ""), 0);
  auto getCache = [&] {
    std::vector<BYTE> cache(1024);
    LONG code = call(api::KivGetCachePrinter(), id, 8193, cache.data(), 1024, &length);
    cache.resize(code ? 0 : static_cast<size_t>(length));
    return cache;
  };
  const std::vector<BYTE> known = getCache();
  EXPECT_FALSE(known.empty());
  device_->order("paper out");
  spool("print Office " + write("long.prn", std::string(3'000'000, 'x')));
  AlertCallback* onAlert = [](DWORD, const BYTE*, DWORD, LONG) { return 0; };
  EXPECT_EQ(call(api::KivOpenPrinter(), id, 8193), 0);
  EXPECT_EQ(call(api::KivGetCurrentStatePrinter(), id, 8193, &state), 0);
  EXPECT_EQ(getCache().size(), known.size());
  EXPECT_EQ(call(api::KivRegisterForAlertsPrinter(), id, 8193, LONG{ALERTS_PRINTER_INKJET}, onAlert), 1);
  EXPECT_EQ(call(api::KivClosePrinter(), id, 8193), 0);
  EXPECT_THAT(spool("jobs"), testing::Not(testing::HasSubstr("printed")))
      << "all before there was paper again";
  device_->order("paper in");
  waitForJobs("printed");
  EXPECT_EQ(call(api::KivUninitialize()), 0);
}

}  // namespace
}  // namespace kiv
