// Strangers and a broken device say whatever they like, as fast as they can.

#include <fstream>

#include "platform/computer/Growth.h"
#include "platform/devices/network/DeviceSocket.h"
#include "tests/network/NetStory.h"

namespace kiv {
namespace {

class NetHostileStory : public NetStory {
protected:
  NetHostileStory() {
    set("Vud3\\Settings", "HidUdpPort", DWORD{5001});
    set("Vud3\\Settings", "HcpPort", DWORD{5002});
    std::ofstream(computer().file("C:\\page.raw"), std::ios::binary) << std::string(10'000, 'p');
    device_.order("scan C:\\page.raw");
    // What still looks like a button is confirmed to its sender, in 24 bytes that are his own. Nothing else may be
    // said.
    isExcused_ = [](const std::string& complaint) {
      return testing::Value(complaint,
                            testing::ContainsRegex("(stranger [0-9.:]+|datagram) 56 55 44 33( ..){12} "
                                                   "80 00 00 05 00 00 00 00$"));
    };
  }

  /// Random, damaged, torn and oversized datagrams: from a stranger, and from somebody who poses as the device.
  void storm(const char* port) {
    for (int from : {66, 20})
      device_.order("storm " + computer().address(from) + ":9100 " + ownAddress() + port + " 400");
  }

  /// The devices are used in earnest first, for the nonsense is made of what they have said. No channel survives it,
  /// since a frame may claim to have megabytes: so each round has its own.
  void takeRound(Library& system) {
    ASSERT_EQ(system.call<api::KivOpenHid>(7, kDevice), 0);
    device_.order("button 02");
    ASSERT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
    ASSERT_EQ(system.call<api::KivOpenScanner>(7, kDevice), 0);
    EXPECT_EQ(system.call<api::KivRegisterForAlertsPrinter>(7, kDevice, 0x100000, onAlert), 0);
    EXPECT_EQ(system.call<api::KivRegisterForReportsHid>(7, kDevice, onReport), 0);
    EXPECT_EQ(system.call<api::KivRegisterForAsyncDataScanner>(7, kDevice, 1, onAsyncData), 0);
    EXPECT_EQ(system.print(kDevice, kDocument), 0);
    EXPECT_EQ(getDocument(++documents_), kDocument);
    scan(system);

    storm(":5001");
    for (const char* function : {"printer", "scanner", "panel"})
      device_.order(std::string("noise ") + function + " 100");
    const size_t before = device_.output().size();
    computer().setClockSpeed(30);  // its last questions may be in vain
    system.call<api::KivCloseScanner>(7, kDevice);
    system.call<api::KivClosePrinter>(7, kDevice);
    EXPECT_EQ(system.call<api::KivCloseHid>(7, kDevice), 0);
    computer().setClockSpeed(1);
    for (int look = 0; look < 1000 && told("1: connection", before).size() < 3; ++look) Sleep(10);
    take();
  }
  void scan(Library& system) {
    ASSERT_EQ(system.call<api::KivStartJobScanner>(7, kDevice, ""), 0);
    auto isStatus = [](const std::string& told) { return told.starts_with("data 1 of 18433: 1b 53 53 "); };
    while (std::ranges::none_of(take(1), isStatus)) continue;
    EXPECT_EQ(system.call<api::KivEndJobScanner>(7, kDevice), 0);
  }
  void searchInAStorm(Library& system) {
    Thread client([&](ThreadRun&) {
      find(system);
      return ERROR_SUCCESS;
    });
    client.start();
    while (!client.join(200)) storm(":5002");
  }

private:
  int documents_ = 0;
};
ON_BOTH_NETWORKS(NetHostileStory);

TEST_P(NetHostileStory, EndsNothingFillsNoMemoryAndLearnsNothing) {
  using std::chrono::steady_clock;
  platform::DeviceSocket stranger = platform::DeviceSocket::listener({numberOf(66), 9100});
  Library system;
  find(system);
  takeRound(system);
  const platform::Usage before = platform::measureUsage();

  const auto end = steady_clock::now() + std::chrono::seconds(getenv("TEST_LONG") ? 60 : 0);
  do {
    for (int round = 0; round < 2 && !HasFailure(); ++round) takeRound(system);
    searchInAStorm(system);
    // Nothing proves who has sent an answer: a damaged one may have moved a device, until the next search.
    Sleep(500);
    find(system);
  } while (steady_clock::now() < end && !HasFailure());

  const platform::Usage after = platform::measureUsage();
  EXPECT_LT(after.heap, before.heap + (1 << 20));
  EXPECT_LE(after.files, before.files);
  takeRound(system);
  EXPECT_FALSE(stranger.accept()) << "somebody wanted to print there";
}

}  // namespace
}  // namespace kiv
