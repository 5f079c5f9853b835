#include "tools/ToolsStory.h"

namespace kiv {

using FiledTransport = ToolsStory;

TEST_F(FiledTransport, APanelAnswersItsOpeningsInTurnAndTellsWhatItSaw) {
  addLine("C:\\vud3.txt", "<Device>CpdHid</Device><Handle>18433</Handle><Transport>VUD3</Transport>");
  addLine("C:\\vud3.rc", "52 0");
  RegistryKey(kShared + "Settings", true).setValue("HostInfo", std::string("<PcName>ANNA</PcName>"));
  LONG client = 0;
  ASSERT_EQ(call<api::KivInitialize>(), 0);
  EXPECT_EQ(call<api::KivGetClientId>(&client, nullptr), 0);
  EXPECT_EQ(call<api::KivDiscovery>(client, "VUD3", ""), 0);
  EXPECT_EQ(call<api::KivOpenHid>(client, 18433), 52);
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(call<api::KivOpenHid>(client, 18433), 0);
    EXPECT_EQ(call<api::KivCloseHid>(client, 18433), 0);
  }
  EXPECT_EQ(call<api::KivUninitialize>(), 0);
  EXPECT_EQ(readLines("C:\\vud3.log"), Lines(3, "open <PcName>ANNA</PcName>"));
}

}  // namespace kiv
