#include "transports/vud3/connections/Vud3HidReportListener.h"

#include "transports/vud3/connections/PlayedDevice.h"

namespace kiv {
namespace {

constexpr WORD kPort = 5001;
const std::string kHead = "56 55 44 33 00 00 00 01 00 00 00 02 00 00 00 ",
                  kReport = kHead + "2a 00 00 00 05 00 00 00 08 01 02 00 00 00 00 00 00",
                  kConfirmation = kHead + "2a 80 00 00 05 00 00 00 00",
                  kRegistered = kHead + "00 80 00 00 04 00 00 00 04 00 00 00 0";

class Vud3HidReportListenerTest : public ConnectionFixture {
protected:
  Vud3HidReportListenerTest() {
    RegistryKey(kProduct + "Vud3\\Settings", true).setValue("HidUdpPort", DWORD{kPort});
    RegistryKey(kRoot + "Shared\\Settings", true).setValue("UniqueId", Data("abc"));
    connections().doGet(&device_, panel_, "alert");
  }
  static Vud3HidReportListener& listener() { return Vud3HidReportListener::getInstance(); }
  void waitForReport() {
    EXPECT_TRUE(device_.arrived.wait(60'000));
    EXPECT_EQ(takeReceived(), Lines{"01 02 00 00 00 00 00 00"});
  }

  PlayedDevice printer_{20}, stranger_{66};
  const std::string panel_ = describe("CpdHid", 20, 18433);
};

// It may be somebody's computer, which is to learn neither the name nor the PIN of this one.
TEST_F(Vud3HidReportListenerTest, TalksOnlyToTheDeviceThatIsAsked) {
  std::atomic<int> code = -1;
  Thread client([&](ThreadRun&) {
    code = listener().registerHost(panel_);
    return ERROR_SUCCESS;
  });
  client.start();
  const std::string request = printer_.hear();
  EXPECT_TRUE(request.starts_with(kHead + "00 00 00 00 04")) << request;
  EXPECT_EQ(request.find("61 62 63"), request.npos) << "too short for an id";

  for (const std::string& bytes : {kRegistered + "1", std::string("56 55 44 33 00 ff ff ff ff"),
                                   std::string("56 55 44 33 00 00 00 00 00")})
    stranger_.sayTo(kPort, bytes);
  // Somebody presses a button while the device holds its answer back.
  printer_.say(kReport);
  waitForReport();
  EXPECT_EQ(printer_.hear(), kConfirmation);
  EXPECT_EQ(code, -1);
  printer_.say(kRegistered + "2");
  client.join(INFINITE);
  EXPECT_EQ(code, 122);
  EXPECT_TRUE(stranger_.hasHeardNothing());
}

TEST_F(Vud3HidReportListenerTest, DropsReportsOfOthers) {
  PlayedDevice otherPort(20, 9200);
  otherPort.sayTo(kPort, kReport);
  stranger_.sayTo(kPort, kReport);
  EXPECT_EQ(stranger_.hear(), kConfirmation);
  std::string tooLong = "01";
  for (int i = 0; i < 5000; ++i) tooLong += " 01";
  stranger_.sayTo(kPort, tooLong);
  printer_.sayTo(kPort, kReport);
  waitForReport();
  EXPECT_TRUE(otherPort.hasHeardNothing());
}

TEST_F(Vud3HidReportListenerTest, TakesItsRegistrationsBack) {
  platform::Computer::own().setClockSpeed(20);
  EXPECT_EQ(listener().registerHost(panel_), 1460);
  EXPECT_EQ(listener().registerHost(describe("CpdHid", 21)), 0) << "has no handle";
  printer_.hear();
  EXPECT_EQ(listener().unregisterAll(), 0);
  const std::string request = printer_.hear();
  EXPECT_EQ(request.substr(3 * 24, 11), "00 00 00 00");
  platform::Computer::own().setClockSpeed(1);
}

}  // namespace
}  // namespace kiv
