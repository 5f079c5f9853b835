// A scanner on the network, whose panel has to be in use as well.

#include <fstream>

#include "tests/network/NetStory.h"

namespace kiv {
namespace {

class NetScanStory : public NetStory {};
ON_BOTH_NETWORKS(NetScanStory);

TEST_P(NetScanStory, ScansWhileThePanelComesAndGoes) {
  const std::string page(300'000, 'p');
  std::ofstream(computer().file("C:\\page.raw"), std::ios::binary) << page;
  Library system;
  find(system);
  EXPECT_EQ(system.call<api::KivOpenScanner>(7, kDevice), 1);
  EXPECT_EQ(system.call<api::KivOpenHid>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivOpenScanner>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivRegisterForReportsHid>(7, kDevice, onReport), 0);
  device_.order("button 02");  // comes on the channel that the scanner has opened
  EXPECT_EQ(take(1), Lines{"report of 18433: 01 02 00 00 00 00 00 00 "});
  EXPECT_EQ(system.call<api::KivCloseHid>(7, kDevice), 0);

  EXPECT_EQ(system.call<api::KivRegisterForAsyncDataScanner>(7, kDevice, 1, onAsyncData), 0);
  device_.order("scan C:\\page.raw");
  EXPECT_EQ(system.call<api::KivStartJobScanner>(7, kDevice, ""), 0);
  const std::string data = "data 1 of 18433: 1b 73 64 ", status = "data 1 of 18433: 1b 53 53 ";
  size_t pieces = 0, bytes = 0;
  for (bool isOver = false; !isOver;)
    for (const std::string& told : take(1)) {
      isOver = told.starts_with(status);
      EXPECT_TRUE(isOver || told.starts_with(data)) << told.substr(0, 50);
      if (isOver) continue;
      ++pieces;
      bytes += (told.size() - data.size()) / 3 + 3;
    }
  EXPECT_EQ(pieces, 3u);
  EXPECT_EQ(bytes, page.size() + 8 * ((page.size() + 3999) / 4000));
  EXPECT_EQ(system.call<api::KivEndJobScanner>(7, kDevice), 0);

  EXPECT_EQ(system.call<api::KivOpenHid>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivCloseScanner>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivRegisterForReportsHid>(7, kDevice, onReport), 0);
  device_.order("button 04");
  EXPECT_EQ(take(1), Lines{"report of 18433: 01 04 00 00 00 00 00 00 "});
  EXPECT_EQ(system.call<api::KivCloseHid>(7, kDevice), 0);
}

}  // namespace
}  // namespace kiv
