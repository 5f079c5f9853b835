// The buttons of a device on the network, which come in datagrams.

#include "platform/computer/Growth.h"
#include "tests/network/NetStory.h"

namespace kiv {
namespace {

class NetPanelStory : public NetStory {
protected:
  NetPanelStory() {
    set("Vud3\\Settings", "HidUdpPort", DWORD{5001});
    const BYTE id[] = {2, 0, 0, 0, 0, 1};
    RegistryKey(kRoot + "Shared\\Settings", true).setValue("UniqueId", Data(id, sizeof id));
  }
  void press(const std::string& button) {
    device_.order("button " + button);
    EXPECT_EQ(take(1), Lines{"report of 18433: 01 " + button + " 00 00 00 00 00 00 "});
  }
  std::string own() { return computer().address(1) + ":5001"; }
};

TEST_F(NetPanelStory, TellsTheButtonsOfARegisteredHost) {
  const std::string registration =
      "56 55 44 33 00 00 00 01 00 00 00 02 00 00 00 00 00 00 00 04 00 00 00 15 00 00 00 01 30 30 30 30 02 00 "
      "00 "
      "00 00 01 04 E4 00 03 50 43 31";
  Library system;
  find(system);
  EXPECT_EQ(system.call<api::KivOpenHid>(7, kDevice), 0);
  EXPECT_EQ(sent(own()), registration);
  EXPECT_EQ(sent("connection 1"), "");
  EXPECT_EQ(system.call<api::KivRegisterForReportsHid>(7, kDevice, onReport), 0);
  press("02");
  device_.waitForOutput("PC1 knows of the button");

  const std::string name = "PC2";
  EXPECT_EQ(
      system.call<api::KivSetHostInfo>(7, "<Name>PcName</Name><Type>String</Type><Access>Writeable</Access>",
                                       name.c_str(), LONG(name.size())),
      0);
  device_.waitForOutput("registration of PC2");
  press("04");
  EXPECT_EQ(system.call<api::KivCloseHid>(7, kDevice), 0);
}

// The system comes and goes with its clients.
TEST_F(NetPanelStory, LeavesNothingBehind) {
  {
    Library system;
    find(system);
  }
  auto step = [&] {
    {
      Library system;
      EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
      EXPECT_EQ(system.call<api::KivOpenHid>(7, kDevice), 0);
      EXPECT_EQ(system.call<api::KivCloseHid>(7, kDevice), 0);
      EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
    }
    EXPECT_EQ(GetModuleHandleA("VR__vud3.dll"), nullptr);
  };
  step();
  computer().setClockSpeed(10);
  const long before = platform::countThreadsAndFiles();
  const int rounds = getenv("TEST_LONG") ? 100 : 20;
  for (int round = 0; round < rounds; ++round) step();
  // The last thread may still be on its way out.
  for (int i = 0; i < 100 && platform::countThreadsAndFiles() > before; ++i) Sleep(100);
  EXPECT_LE(platform::countThreadsAndFiles(), before);
  computer().setClockSpeed(1);
}

}  // namespace
}  // namespace kiv
