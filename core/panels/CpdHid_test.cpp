#include "core/panels/CpdHid.h"

#include <gmock/gmock.h>

#include "core/panels/HidNotificationManager.h"
#include "core/panels/HidReportManager.h"
#include "core/standin/CoreFixture.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr DWORD kHandle = 8993;
constexpr DWORD kCategory = 2;

class CpdHidTest : public CoreFixture {
protected:
  CpdHidTest() {
    current = this;
    addDevice(CpdHid::kName, kHandle);
  }

  static int open(LONG clientId) { return CoreFixture::open<Hids>(clientId, kHandle); }
  static int close(LONG clientId) { return CoreFixture::close<Hids>(clientId, kHandle); }
  static std::shared_ptr<HidHandle> hid() { return Hids::getInstance().find(kHandle); }
  static LONG state() {
    LONG state = -1;
    EXPECT_EQ(hid()->getCurrentState(state), 0);
    return state;
  }

  static void registerForReports(LONG clientId) {
    ReportRegistration client{clientId, onReport};
    EXPECT_EQ(HidReportManager::getInstance().registerForReports(kHandle, client), 0);
    EXPECT_EQ(hid()->registerForReports(client), 0);
  }
  static void unregisterForReports(LONG clientId) {
    HidReportManager::getInstance().unregisterForReports(clientId, kHandle);
  }
  static void listen(LONG clientId, DWORD category = kCategory) {
    NotificationRegistration client{clientId, category, 0, onNotification, nullptr};
    EXPECT_EQ(HidNotificationManager::getInstance().registerForNotifications(kHandle, client), 0);
  }
  static void stopListening(LONG clientId) {
    EXPECT_EQ(HidNotificationManager::getInstance().unregisterForNotifications(clientId, kHandle), 0);
  }

  static int onReport(LONG clientId, DWORD handle, const BYTE* report, DWORD size) {
    EXPECT_EQ(handle, kHandle);
    return current->add(clientId, showBytes(report, size));
  }
  static int onNotification(DWORD handle, DWORD category, DWORD id, const BYTE* data, DWORD size,
                            LONG clientId) {
    EXPECT_EQ(handle, kHandle);
    EXPECT_EQ(category, kCategory);
    EXPECT_TRUE(!data && size == 0);
    return current->add(clientId, std::to_string(id));
  }
  int add(LONG clientId, const std::string& event) {
    told_.change([&](Lines& told) { told.push_back(std::to_string(clientId) + ": " + event); });
    onTold_(clientId);
    return 0;
  }
  /// What the clients were told since the last time.
  Lines told() {
    return told_.change([](Lines& told) { return std::exchange(told, {}); });
  }

  static inline CpdHidTest* current;
  Guarded<Lines> told_;
  std::function<void(LONG clientId)> onTold_ = [](LONG) {};
};

TEST_F(CpdHidTest, IsOpenForAllItsClientsAtOnce) {
  sim_.setResults("open", {31, 0});
  sim_.setResults(visitor::kOpenHid, {0, 1, 33});
  sim_.setResults("close", {34});
  EXPECT_EQ(open(7), 31);
  EXPECT_EQ(sim_.countConnections(), 0);
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(open(9), 0);
  EXPECT_EQ(open(9), 33);
  EXPECT_THAT(sim_.heard(kHandle), ElementsAre("openHidVisitor", "openHidVisitor", "openHidVisitor"));
  EXPECT_EQ(close(7), 0);
  EXPECT_EQ(close(9), 0);
  EXPECT_EQ(close(9), 1);
  EXPECT_TRUE(sim_.loseConnection(kHandle));
  EXPECT_EQ(close(7), 34);
  EXPECT_EQ(sim_.countConnections(), 0);
}

TEST_F(CpdHidTest, AllowsReportsOnlyWhileItIsOpen) {
  CpdHid hid;
  EXPECT_EQ(hid.registerForReports({7, onReport}), 1);
  EXPECT_EQ(hid.unregisterForReports(7), 1);
  EXPECT_EQ(hid.doClose(), 0);
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(CpdHidTest::hid()->registerForReports({7, onReport}), 0);
  EXPECT_EQ(CpdHidTest::hid()->unregisterForReports(7), 0);
  EXPECT_EQ(close(7), 0);
}

TEST_F(CpdHidTest, HandsItsReportsToEachClientOnce) {
  const std::string nothing = "01 01 00 00 00 00 00 00", button = "01 01 00 00 00 00 00 00 00";
  EXPECT_EQ(open(7), 0);
  registerForReports(9);
  registerForReports(7);
  registerForReports(9);
  EXPECT_TRUE(sim_.say(kHandle, nothing));
  EXPECT_TRUE(sim_.say(kHandle, ""));
  EXPECT_THAT(told(), IsEmpty());
  EXPECT_TRUE(sim_.say(kHandle, button));
  EXPECT_THAT(told(), ElementsAre("9: " + button, "7: " + button));
  unregisterForReports(9);
  EXPECT_TRUE(sim_.say(kHandle, "02"));
  EXPECT_THAT(told(), ElementsAre("7: 02"));
  EXPECT_EQ(close(7), 0);
}

TEST_F(CpdHidTest, TellsEachChangeOnce) {
  listen(7);
  listen(9, 3);
  EXPECT_EQ(open(7), 0);
  EXPECT_EQ(state(), 0);
  for (DWORD id : {1, 1, 2, 1}) EXPECT_TRUE(sim_.notify(kHandle, kCategory, id));
  EXPECT_THAT(told(), ElementsAre("7: 1", "7: 2", "7: 1"));
  EXPECT_TRUE(sim_.notify(kHandle, 4, 5));
  EXPECT_EQ(state(), 5);

  EXPECT_EQ(close(7), 0);
  EXPECT_EQ(open(7), 0);
  EXPECT_TRUE(sim_.notify(kHandle, kCategory, 1));
  EXPECT_THAT(told(), IsEmpty());
  stopListening(7);
  EXPECT_TRUE(sim_.notify(kHandle, kCategory, 2));
  EXPECT_THAT(told(), IsEmpty());
  EXPECT_EQ(close(7), 0);
}

TEST_F(CpdHidTest, BearsClientsThatLeaveOrFailWhenTheyAreTold) {
  EXPECT_EQ(open(7), 0);
  for (LONG clientId : {1, 2, 3, 4}) {
    registerForReports(clientId);
    listen(clientId);
  }
  onTold_ = [](LONG clientId) {
    if (clientId == 2) throw Win32Exception("it is broken", 5);
    if (clientId != 1) return;
    for (LONG leaving : {1, 3}) {
      unregisterForReports(leaving);
      stopListening(leaving);
    }
    registerForReports(5);
    listen(5);
  };
  EXPECT_TRUE(sim_.say(kHandle, "02"));
  EXPECT_THAT(told(), ElementsAre("1: 02", "2: 02", "4: 02"));
  EXPECT_TRUE(sim_.say(kHandle, "03"));
  EXPECT_THAT(told(), ElementsAre("4: 03", "5: 03"));
  EXPECT_TRUE(sim_.notify(kHandle, kCategory, 1));
  EXPECT_THAT(told(), ElementsAre("2: 1", "4: 1", "5: 1"));

  // Whatever else a client raises: the panel goes on.
  onTold_ = [](LONG) { throw 1; };
  EXPECT_TRUE(sim_.notify(kHandle, kCategory, 2));
  EXPECT_EQ(state(), 2);
  EXPECT_TRUE(sim_.say(kHandle, "04"));
  onTold_ = [](LONG) {};
  told();
  EXPECT_TRUE(sim_.say(kHandle, "05"));
  EXPECT_THAT(told(), ElementsAre("4: 05", "5: 05"));
  EXPECT_EQ(close(7), 0);
}

}  // namespace
}  // namespace kiv
