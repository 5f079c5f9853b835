#include "client/loader/recorder/RecorderFixture.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/log/BasicLogger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"
#include "host/CoKiv.h"
#include "host/EventClients.h"
#include "host/KivSystem.h"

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
  EXPECT_THAT(called(), ElementsAre("ClosePrinter 4711 8193", "CloseHid 4711 8393"));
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

/// A client's sink, which fails as often as it is told.
class Sink final : public IEvents {
public:
  HRESULT QueryInterface(REFIID, void**) override { return E_NOINTERFACE; }
  ULONG AddRef() override { return ++references; }
  ULONG Release() override { return --references; }
  HRESULT onAlert(DWORD handle, const BYTE*, LONG, LONG) override { return answer(handle); }
  HRESULT onNotification(DWORD handle, LONG, LONG, const BYTE* data, LONG size, LONG) override {
    EXPECT_TRUE(data && size == 0);
    return answer(handle);
  }
  HRESULT onAsyncData(DWORD handle, LONG, const BYTE*, LONG, LONG, LONG) override { return answer(handle); }
  HRESULT onReport(LONG, DWORD handle, const BYTE*, LONG) override { return answer(handle); }

  std::vector<DWORD> events;
  std::vector<HRESULT> failures;
  ULONG references = 0;

private:
  HRESULT answer(DWORD handle) {
    events.push_back(handle);
    if (failures.empty()) return S_OK;
    HRESULT failure = failures.back();
    failures.pop_back();
    return failure;
  }
};

class HostEventsTest : public HostTest {
protected:
  HostEventsTest() {
    start();
    platform::Computer::own().setClockSpeed(1000);
  }
  ~HostEventsTest() override {
    EventClients::alerts.clear();
    EventClients::notifications.clear();
    EXPECT_EQ(sink_.references, 0u);
  }
  EventTarget target() { return {ServerGuids::getInstance().eventSink, &sink_}; }

  Sink sink_;
};

TEST_F(HostEventsTest, KeepAClientUntilHisLastDeviceGoes) {
  for (DWORD handle : {8193, 8194}) kiv_->registerForAlertsPrinter(&result_, id_, handle, 1, target());
  kiv_->unregisterForAlertsPrinter(&result_, id_, 8193);
  EventClients::onAlert(8194, nullptr, 0, id_);
  EventClients::onAlert(8194, nullptr, 0, id_ + 1);
  EXPECT_THAT(sink_.events, ElementsAre(8194u));
  kiv_->unregisterForAlertsPrinter(&result_, id_, 8194);
  EventClients::onAlert(8194, nullptr, 0, id_);
  EXPECT_THAT(sink_.events, ElementsAre(8194u));
}

TEST_F(HostEventsTest, AreTriedTwiceAndForgetWhoHasDied) {
  constexpr HRESULT kGone = static_cast<HRESULT>(0x800706BA);
  kiv_->registerForNotificationsPrinter(&result_, id_, 8193, 1, target());
  sink_.failures = {E_FAIL};
  EventClients::onNotification(1, 1, 4, nullptr, 0, id_);
  sink_.failures = {E_FAIL, kGone};
  EventClients::onNotification(2, 1, 4, nullptr, 0, id_);
  platform::Computer::own().setClockSpeed(0);  // whoever waits now waits for ever
  sink_.failures = {kGone, kGone};
  EventClients::onNotification(3, 1, 4, nullptr, 0, id_);
  EventClients::onNotification(4, 1, 4, nullptr, 0, id_);
  EXPECT_THAT(sink_.events, ElementsAre(1u, 1u, 2u, 2u, 3u, 3u));
  EXPECT_EQ(sink_.references, 0u);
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
