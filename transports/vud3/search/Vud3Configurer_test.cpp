#include "transports/vud3/search/Vud3Configurer.h"

#include <map>

#include "transports/vud3/hcp/HcpDiscoverer.h"
#include "transports/vud3/hcp/PlayedHcpDevice.h"
#include "transports/vud3/search/Vud3Pinger.h"

namespace kiv {
namespace {

/// Connections of one component that answers to the visitors that it is told.
class PlayedFactory : public ConnectionFactory, public VisitorManager {
public:
  explicit PlayedFactory(int answered) : answered_(answered) {}

  Connectable* doMake(Connectable* owner, const std::string& name,
                      const std::string& transportString) override {
    asked += name + " " + transportString;
    if (answered_ == kNoConnection) return nullptr;
    component_.setSide(0, owner);
    component_.factory = this;
    return &component_;
  }
  void doUnmake(Connectable*) override { asked += " done"; }

  static constexpr int kNoConnection = -1;
  std::string asked;

private:
  struct Component : Connectable {
    using Connectable::doAccept;
    void doAccept(Visitor&) override {
      Data cache("any");
      if (++visits == factory->answered_) getSide(0)->doAccept(cache);
    }
    PlayedFactory* factory = nullptr;
    int visits = 0;
  };

  const int answered_;  // which visit, from 1; 0 for none
  Component component_;
};

TEST(Vud3Pinger, TakesAnyAnswerForSomebody) {
  const struct {
    int answered;
    bool isActive;
  } kCases[] = {{0, false}, {1, true}, {2, true}, {PlayedFactory::kNoConnection, true}};
  for (auto [answered, isActive] : kCases) {
    PlayedFactory factory(answered);
    EXPECT_EQ(std::make_shared<Vud3Pinger>(0xC0A80114)->isNodeActive(factory, factory), isActive) << answered;
    std::string asked =
        "cache <Device>CpdPrinter</Device><IpAddress>3232235796</IpAddress><IpPort>38184</IpPort>";
    EXPECT_EQ(factory.asked, answered == PlayedFactory::kNoConnection ? asked : asked + " done");
  }
}

class Vud3ConfigurerTest : public HcpFixture {
protected:
  ~Vud3ConfigurerTest() override {
    platform::Computer::own().setClockSpeed(1);
    HcpDiscoverer::destroyInstance();
  }

  /// For a device of that number, with an address that nobody else has.
  static int setAddress(DWORD address, const std::string& mac = "0200001A2B3C") {
    PlayedFactory nobody(0);
    return Vud3Configurer(nobody, nobody)
        .setIpAddress("<Address>" + mac + "</Address><IpAddress>" + std::to_string(address) + "</IpAddress>");
  }
};

TEST_F(Vud3ConfigurerTest, GivesADeviceAnotherAddress) {
  platform::Computer& computer = platform::Computer::own();
  auto devices = computer.start("netdev " + computer.address(20) + ",0200001A2B3C,1,12AB3456 " +
                                computer.address(21) + ",0200001A2B3D,1,12AB3456");
  devices.waitForOutput("2: on");
  auto addresses = [] {
    std::map<std::string, DWORD> found;
    for (const HcpDeviceRecord& device : HcpDiscoverer::getInstance().discover(""))
      found[device.macText] = device.ipAddress;
    return found;
  };
  // Any faster, and a search is over before a busy machine has heard the devices.
  computer.setClockSpeed(2);
  EXPECT_EQ(setAddress(addressOf(50)), 0);
  EXPECT_EQ(addresses(),
            (std::map<std::string, DWORD>{{"0200001A2B3C", addressOf(50)}, {"0200001A2B3D", addressOf(21)}}));
  EXPECT_EQ(setAddress(kDhcpAddress), 0);
  EXPECT_NE(addresses()["0200001A2B3C"], addressOf(50));
  EXPECT_EQ(setAddress(kDhcpAddress, "0200001A2B3E"), 1168);
  devices.tell("quit");
  EXPECT_EQ(devices.wait(), 0u) << "nothing to complain about";
}

TEST_F(Vud3ConfigurerTest, TellsWhenADeviceHasTakenAnotherOne) {
  std::atomic<int> place = 20;
  PlayedNetwork searched({addressOf(255), 5353}, [&](const std::string&, InternetPlace host) {
    PlayedNetwork::send(makeHcpAnswer(describeDevice(place)), place, host);
  });
  PlayedNetwork configured({addressOf(255), 9580}, [&](const std::string& request, InternetPlace host) {
    PlayedNetwork::send(toText(ByteWriter().text(request.substr(0, 12)).zeros(16).data()), place, host);
    place = 52;
  });
  platform::Computer::own().setClockSpeed(5);
  EXPECT_EQ(setAddress(addressOf(51)), 1241);
}

TEST_F(Vud3ConfigurerTest, LeavesAddressesAloneThatSomebodyHas) {
  PlayedFactory somebody(1);
  Vud3Configurer configurer(somebody, somebody);
  EXPECT_EQ(configurer.setIpAddress("<IpAddress>" + std::to_string(addressOf(1)) + "</IpAddress>"), 1227);
  EXPECT_EQ(somebody.asked, "") << "the computer answers itself";
  EXPECT_EQ(configurer.setIpAddress("<IpAddress>" + std::to_string(addressOf(98)) + "</IpAddress>"), 1227);
  EXPECT_EQ(configurer.setIpAddress("<Address>0200001A2B3C</Address>"), 87);
}

TEST(Vud3Configurer, TellsConfiguredDevices) {
  auto isConfigured = [](const std::string& address) {
    return Vud3Configurer::isConfigured("<IpAddress>" + address +
                                        "</IpAddress><IpMask>0</IpMask><Subnet>3232235776</Subnet>");
  };
  EXPECT_TRUE(isConfigured("3232235796"));
  EXPECT_FALSE(isConfigured("0"));
  EXPECT_THROW(Vud3Configurer::isConfigured("<IpAddress>1</IpAddress>"), Win32Exception);
}

}  // namespace
}  // namespace kiv
