#include "tests/usb/UsbStory.h"

namespace kiv {
namespace {

TEST_F(UsbStory, HearsTheButtonsOfAPanelWheneverItIsThere) {
  platform::Computer::own().setClockSpeed(10);
  Library system;
  auto state = [&] {
    LONG state = 0;
    EXPECT_EQ(system.call<api::KivGetCurrentStateHid>(7, 8393, &state), 0);
    return state;
  };
  auto press = [&](const char* button) { send(platform::kButtons, button); };
  const std::string kThere = "notification 2 1 of 8393", kLost = "notification 2 2 of 8393",
                    kReport = "report of 8393: 01 ", kZeros = " 00 00 00 00 00 00 ";

  EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
  EXPECT_EQ(system.call<api::KivRegisterForNotificationsHid>(7, 8393, onNotification), 0);
  EXPECT_EQ(system.call<api::KivOpenHid>(7, 8393), 0);
  EXPECT_EQ(take(1), Lines{kThere});
  EXPECT_EQ(state(), 1);
  EXPECT_EQ(system.call<api::KivRegisterForReportsHid>(7, 8393, onReport), 0);
  press("01 02 00 00 00 00 00 00");
  press("01 04 00 00 00 00 00 00");
  press("01 01 00 00 00 00 00 00");  // let go: nobody needs to know
  press("01 08 00 00 00 00 00 00");
  EXPECT_EQ(take(3), (Lines{kReport + "02" + kZeros, kReport + "04" + kZeros, kReport + "08" + kZeros}));

  printer_.device.unplug();
  EXPECT_EQ(take(1), Lines{kLost});
  // It changes when all clients have been told.
  for (int tries = 0; state() != 2 && tries < 1000; ++tries) Sleep(100);
  EXPECT_EQ(state(), 2);
  printer_.device.plug(platform::kAllInOne);
  EXPECT_EQ(take(1), Lines{kThere});
  press("01 02 00 00 00 00 00 00");
  EXPECT_EQ(take(1), Lines{kReport + "02" + kZeros});
  EXPECT_EQ(system.call<api::KivCloseHid>(7, 8393), 0);
}

}  // namespace
}  // namespace kiv
