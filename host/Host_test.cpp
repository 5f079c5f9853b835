#include "client/loader/recorder/RecorderFixture.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/log/BasicLogger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"
#include "host/CoKiv.h"
#include "host/EventClients.h"
#include "host/KivSystem.h"
#include "platform/computer/Growth.h"
#include "tests/kit/Watched.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The host's object is called directly; the recorder plays the system library. Each test has a product of its own,
/// because a host never lets go of the library that is loaded at its end.
class HostTest : public RecorderFixture {
protected:
  HostTest() : RecorderFixture("vr" + std::to_string(++products) + "dude.dll") {
    Localize::createInstance(module_);
    RegistryKey ids(Localize::getInstance().getKeyPath(kProductKey) + "Runtime", true);
    std::string id = "{12345678-0001-0001-0102-030405060708}";
    for (const char* name : {"ServerCLSID", "ServerIID", "EventSinkIID"}) {
      ids.setValue(name, id);
      ++id[1];
    }
  }
  ~HostTest() override {
    KivSystem::destroyInstance();
    ServerGuids::destroyInstance();
    Localize::destroyInstance();
    RegistryKey::recurseDeleteKey("Software\\VornInkJet");
  }

  /// Gives the client his id.
  void start() {
    ASSERT_EQ(kiv_->getClientId(&result_, &id_, ""), S_OK);
    ASSERT_EQ(result_, 0);
    called();
  }

  static inline int products = 10;

  ComInitialize apartment_;
  ComPointer<CoKiv> kiv_ = ComPointer<CoKiv>::share(new CoKiv);
  LONG result_ = -1;
  LONG id_ = 0;
};

TEST_F(HostTest, ClosesWhatAClientLeavesOpen) {
  start();
  EXPECT_EQ(kiv_->openPrinter(&result_, id_, 8193), S_OK);
  EXPECT_EQ(kiv_->openPrinter(&result_, id_, 8193), S_OK);
  EXPECT_EQ(kiv_->openHid(&result_, id_, 8393), S_OK);
  EXPECT_EQ(kiv_->closePrinter(&result_, id_, 8193), S_OK);
  EXPECT_EQ(result_, 0);
  EXPECT_EQ(kiv_->closePrinter(&result_, id_, 8194), S_OK);
  EXPECT_EQ(result_, 6);
  called();
  kiv_ = {};
  EXPECT_THAT(called(), testing::UnorderedElementsAre("ClosePrinter 4711 8193", "CloseHid 4711 8393"));
}

TEST_F(HostTest, TellsWhatTheLibraryLacks) {
  start();
  EXPECT_EQ(kiv_->openScanner(&result_, id_, 8593), S_OK);
  EXPECT_EQ(result_, 127);
  part_ = [](const RecordedCall&) { return 170; };
  EXPECT_EQ(kiv_->openPrinter(&result_, id_, 8193), S_OK);
  EXPECT_EQ(result_, 170);
}

TEST_F(HostTest, LetsNobodyActUnderAnotherOnesId) {
  start();
  auto other = ComPointer<CoKiv>::share(new CoKiv);
  LONG written = -1;
  EXPECT_EQ(other->openPrinter(&result_, id_, 8193), S_OK);
  EXPECT_EQ(result_, 1722);
  EXPECT_EQ(other->writePrinter(&result_, id_, 8193, reinterpret_cast<const BYTE*>("x"), 1, &written), S_OK);
  EXPECT_EQ(result_, 1722);
  EXPECT_THAT(called(), IsEmpty());
  EXPECT_EQ(other->cancelJobPrinter(&result_, id_, 8193), S_OK);
  EXPECT_EQ(result_, 0);
  EXPECT_THAT(called(), ElementsAre("CancelJobPrinter 4711 8193"));
}

TEST_F(HostTest, StartsTheLibraryAgainWhenItHasFailed) {
  part_ = [](const RecordedCall& call) {
    SetLastError(0);
    return call.name == std::string("KivInitialize") ? 21 : 0;
  };
  LONG clientId;
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(kiv_->getClientId(&result_, &clientId, ""), S_OK);
    EXPECT_EQ(result_, 21);
  }
  EXPECT_THAT(called(), ElementsAre("Initialize", "Initialize"));
}

TEST_F(HostTest, LetsTheLibraryGoWhenNothingIsOpen) {
  start();
  kiv_->openPrinter(&result_, id_, 8193);
  platform::Computer::own().setClockSpeed(100);
  Sleep(40000);
  EXPECT_THAT(called(), ElementsAre("OpenPrinter 4711 8193"));
  kiv_->closePrinter(&result_, id_, 8193);
  for (int look = 0; look < 100 && called() != Lines{"Uninitialize"}; ++look) {
    ASSERT_LT(look, 99);
    Sleep(1000);
  }
  kiv_->openPrinter(&result_, id_, 8193);
  EXPECT_THAT(called(), ElementsAre("Initialize", "OpenPrinter 4711 8193"));
  kiv_->closePrinter(&result_, id_, 8193);
}

/// Calls the library's callback for each device that there is.
LONG reportDevices(const RecordedCall& call) {
  if (call.callback)
    for (DWORD handle : {8193, 8194}) reinterpret_cast<EnumPrintersCallback*>(call.callback)(7, handle);
  return 0;
}

TEST_F(HostTest, AnswersListsThatFit) {
  part_ = reportDevices;
  char list[12] = "untouched";
  auto ask = [&](LONG size) {
    EXPECT_EQ(
        kiv_->Enumprinters(&result_, 7, "ALL_TRANSPORT", nullptr, {reinterpret_cast<BYTE*>(list), size}),
        S_OK);
    return result_;
  };
  EXPECT_EQ(ask(10), 122);
  EXPECT_STREQ(list, "untouched");
  EXPECT_EQ(ask(0), 122);
  EXPECT_EQ(ask(-1), 122);
  EXPECT_EQ(ask(11), 0);
  EXPECT_STREQ(list, "8193:8194:");
}

TEST_F(HostTest, LeavesOutPrintersThatTheListHasNoFormFor) {
  part_ = [](const RecordedCall& call) {
    auto report = reinterpret_cast<EnumWindowsCallback*>(call.callback);
    if (!report) return 0;
    report(7, std::string(256, 'x').c_str(), "USB002");
    report(7, "", "USB003");
    return report(7, "Office", "USB001");
  };
  std::string list(15, '?');
  auto ask = [&](LONG size) {
    EXPECT_EQ(kiv_->enumWindowsScanners(&result_, 7, "USB1", {reinterpret_cast<BYTE*>(list.data()), size}),
              S_OK);
    return result_;
  };
  EXPECT_EQ(ask(14), 122);
  EXPECT_EQ(list, std::string(14, '\0') + "?");
  EXPECT_EQ(ask(15), 0);
  EXPECT_EQ(list, std::string("\6Office\6USB001\0", 15));
}

/// A client's sink, which fails as often as it is told, and stands still while its program is stopped.
class Sink final : public IEvents {
public:
  HRESULT QueryInterface(REFIID, void**) override { return E_NOINTERFACE; }
  ULONG AddRef() override { return count(1); }
  ULONG Release() override { return count(-1); }
  HRESULT onAlert(DWORD handle, const BYTE*, LONG, LONG) override { return answer(handle); }
  HRESULT onNotification(DWORD, LONG, LONG id, const BYTE* data, LONG, LONG) override {
    return data ? answer(static_cast<DWORD>(id)) : E_FAIL;
  }
  HRESULT onAsyncData(DWORD, LONG kind, const BYTE*, LONG, LONG, LONG) override {
    return answer(static_cast<DWORD>(kind));
  }
  HRESULT onReport(LONG, DWORD, const BYTE*, LONG) override { return S_OK; }

  /// All events since the last time, once there are so many.
  std::vector<DWORD> take(size_t count) {
    return events_.waitUntil([=](auto& events) { return events.size() >= count; },
                             [](auto& events) { return std::exchange(events, {}); });
  }
  void waitUntilFree() {
    EXPECT_EQ(references_.waitUntil([](int count) { return count == 0; }, [](int count) { return count; }),
              0);
  }

  std::vector<HRESULT> failures;
  Event goesOn{true, true};

private:
  HRESULT answer(DWORD event) {
    events_.change([=](auto& events) { events.push_back(event); });
    goesOn.wait(INFINITE);
    if (failures.empty()) return S_OK;
    HRESULT failure = failures.back();
    failures.pop_back();
    return failure;
  }
  ULONG count(int change) {
    ULONG now = 0;
    references_.change([&](int& count) { now = static_cast<ULONG>(count += change); });
    return now;
  }

  Watched<std::vector<DWORD>> events_;
  Watched<int> references_{0};
};

class HostEventsTest : public HostTest {
protected:
  HostEventsTest() { start(); }
  ~HostEventsTest() override {
    sink_.goesOn.set();
    kiv_ = {};
    sink_.waitUntilFree();
  }
  EventTarget target() { return {ServerGuids::getInstance().eventSink, &sink_}; }
  void listenToPrinter(DWORD handle) {
    kiv_->registerForAlertsPrinter(&result_, id_, handle, 1, target());
    kiv_->registerForNotificationsPrinter(&result_, id_, handle, 1, target());
  }
  /// Stands still in a call, and for so long that it is noticed.
  void stopClient() {
    sink_.goesOn.reset();
    EventClients::onAlert(8193, nullptr, 0, id_);
    EXPECT_THAT(sink_.take(1), ElementsAre(8193u));
    platform::Computer::own().jumpClock(std::chrono::seconds(10));
  }
  void notify(DWORD event) { EventClients::onNotification(8193, 1, event, nullptr, 0, id_); }
  /// A megabyte of a scan.
  void scan(LONG clientId, DWORD part) {
    static const std::vector<BYTE> data(1 << 20);
    EventClients::onAsyncData(clientId, 0, 8593, part, data.data(), 1 << 20);
  }

  Sink sink_;
};

TEST_F(HostEventsTest, KeepAClientUntilHisLastDeviceGoes) {
  listenToPrinter(8193);
  listenToPrinter(8194);
  kiv_->unregisterForAlertsPrinter(&result_, id_, 8193);
  EventClients::onAlert(8193, nullptr, 0, id_);
  EventClients::onAlert(8194, nullptr, 0, id_);
  EventClients::onAlert(8194, nullptr, 0, id_ + 1);
  EXPECT_THAT(sink_.take(1), ElementsAre(8194u));
  kiv_->unregisterForAlertsPrinter(&result_, id_, 8194);
  EventClients::onAlert(8194, nullptr, 0, id_);
  notify(5);
  EXPECT_THAT(sink_.take(1), ElementsAre(5u));
}

TEST_F(HostEventsTest, AreTriedTwiceAndForgetWhoHasDied) {
  constexpr HRESULT kGone = static_cast<HRESULT>(0x800706BA);
  platform::Computer::own().setClockSpeed(20);
  kiv_->registerForNotificationsPrinter(&result_, id_, 8193, 1, target());
  sink_.failures = {kGone, kGone, E_FAIL, kGone, S_OK, E_FAIL};
  for (DWORD event = 1; event <= 4; ++event) notify(event);
  sink_.waitUntilFree();
  EXPECT_THAT(sink_.take(6), ElementsAre(1u, 1u, 2u, 2u, 3u, 3u));
}

TEST_F(HostEventsTest, WaitForAStoppedClientButNotAll) {
  listenToPrinter(8193);
  stopClient();
  for (DWORD event = 1; event <= 1200; ++event) notify(event);
  sink_.goesOn.set();
  std::vector<DWORD> told = sink_.take(1000);
  EXPECT_EQ(told.size(), 1000u);
  EXPECT_EQ(told.front(), 201u);
  EXPECT_EQ(told.back(), 1200u);
}

/// His scan waits for him; where he only listens, it goes on without him.
TEST_F(HostEventsTest, HoldUpNobodyElsesScan) {
  LONG listener = 0;
  kiv_->getClientId(&result_, &listener, "");
  for (LONG clientId : {id_, listener})
    kiv_->registerForAsyncDataScanner(&result_, clientId, 8593, 1, target());
  kiv_->registerForAlertsPrinter(&result_, id_, 8193, 1, target());
  kiv_->startJobScanner(&result_, id_, 8593, "");
  ASSERT_EQ(result_, 0);
  stopClient();
  Watched<DWORD> scanned{0};
  Thread scanner([&](ThreadRun&) -> DWORD {
    for (DWORD part = 1; part <= 10; ++part) {
      scan(listener, 100 + part);
      scan(id_, part);
      scanned.change([=](DWORD& parts) { parts = part; });
    }
    return 0;
  });
  scanner.launch();
  auto isAt = [&](DWORD part) {
    return scanned.waitUntil([=](DWORD parts) { return parts >= part; }, [](DWORD parts) { return parts; });
  };
  EXPECT_EQ(isAt(4), 4u);
  EXPECT_FALSE(scanner.join(200)) << "4 MB wait";
  sink_.goesOn.set();
  EXPECT_EQ(isAt(10), 10u);
  std::vector<DWORD> told = sink_.take(10);
  std::erase_if(told, [](DWORD part) { return part > 100; });
  EXPECT_THAT(told, ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10));
}

/// Nor does the end of his connection wait for the call, though his scan does.
TEST_F(HostEventsTest, AreDroppedWhenTheClientLeaves) {
  kiv_->openPrinter(&result_, id_, 8193);
  kiv_->registerForAsyncDataScanner(&result_, id_, 8593, 1, target());
  kiv_->registerForAlertsPrinter(&result_, id_, 8193, 1, target());
  kiv_->startJobScanner(&result_, id_, 8593, "");
  stopClient();
  called();
  Thread scanner([&](ThreadRun&) -> DWORD {
    for (DWORD part = 1; part <= 10; ++part) scan(id_, part);
    return 0;
  });
  scanner.launch();
  kiv_ = {};
  auto calls = called();  // in order for each device
  std::ranges::stable_sort(calls, {}, [](const std::string& call) { return call.substr(call.size() - 4); });
  EXPECT_THAT(calls, ElementsAre("UnregisterForAlertsPrinter 4711 8193", "ClosePrinter 4711 8193",
                                 "UnregisterForAsyncDataScanner 4711 8593"));
  EXPECT_TRUE(scanner.join(600'000));
  sink_.goesOn.set();
  sink_.waitUntilFree();
  EXPECT_THAT(sink_.take(0), IsEmpty());
}

TEST_F(HostEventsTest, AnswerWhenAnUnregisteredClientHasHeardTheLast) {
  listenToPrinter(8193);
  sink_.goesOn.reset();
  notify(1);
  notify(2);
  EXPECT_THAT(sink_.take(1), ElementsAre(1u));
  Thread leaving([&](ThreadRun&) -> DWORD {
    LONG code = -1;
    kiv_->unregisterForNotificationsPrinter(&code, id_, 8193);
    return static_cast<DWORD>(code);
  });
  leaving.launch();
  EXPECT_FALSE(leaving.join(200));
  sink_.goesOn.set();
  EXPECT_TRUE(leaving.join(600'000));
  notify(3);
  EventClients::onAlert(8193, nullptr, 0, id_);
  EXPECT_THAT(sink_.take(1), ElementsAre(8193u));
}

/// The spooler's monitor takes a new id for each document.
TEST_F(HostEventsTest, LeaveNothingOfADocumentBehind) {
  platform::expectNoGrowth(
      [&] {
        kiv_->getClientId(&result_, &id_, "");
        kiv_->openPrinter(&result_, id_, 8193);
        kiv_->registerForNotificationsPrinter(&result_, id_, 8193, 1, target());
        notify(8);
        EXPECT_THAT(sink_.take(1), ElementsAre(8u));
        kiv_->unregisterForNotificationsPrinter(&result_, id_, 8193);
        kiv_->closePrinter(&result_, id_, 8193);
        called();
      },
      16);
}

TEST_F(HostEventsTest, GoOnlyToSinksOfOurOwn) {
  EventTarget foreign = target(), none = target();
  foreign.iid.Data1 = 0;
  none.sink = nullptr;
  result_ = 55;
  EXPECT_EQ(kiv_->registerForAlertsPrinter(&result_, id_, 8193, 1, foreign),
            static_cast<HRESULT>(0x80004020));
  EXPECT_EQ(kiv_->registerForNotificationsHid(&result_, 7, 8393, foreign), E_NOINTERFACE);
  EXPECT_EQ(kiv_->registerForReprotsHid(&result_, 7, 8393, none), E_INVALIDARG);
  EXPECT_EQ(result_, 55);
  EXPECT_THAT(called(), IsEmpty());
}

}  // namespace
}  // namespace kiv
