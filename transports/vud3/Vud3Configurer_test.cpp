#include "transports/vud3/Vud3Configurer.h"

#include "protocols/ByteReader.h"
#include "transports/vud3/HcpDiscoverer.h"
#include "transports/vud3/PlayedHcpDevice.h"
#include "transports/vud3/Vud3Pinger.h"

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

  /// Has a device take the address it is told, or another one, and answers what the configurer does.
  int setAddress(DWORD address, int takes, const std::string& mac = "0200001A2B3C") {
    std::atomic<int> place = 20;
    PlayedNetwork searched({addressOf(255), 5353}, [&](const std::string&, InternetPlace host) {
      std::vector<std::string> texts = describeDevice(place);
      if (place != 20) texts.push_back("IPADDRSOURCE 1");
      PlayedNetwork::send(makeHcpAnswer(texts), place, host);
    });
    PlayedNetwork configured({addressOf(255), 9580}, [&](const std::string& request, InternetPlace host) {
      texts_.push_back(request.substr(34));
      PlayedNetwork::send(toText(ByteWriter().text(request.substr(0, 12)).zeros(16).data()), place, host);
      place = takes;
    });
    PlayedFactory nobody(0);
    return Vud3Configurer(nobody, nobody)
        .setIpAddress("<Address>" + mac + "</Address><IpAddress>" + std::to_string(address) + "</IpAddress>");
  }

  std::vector<std::string> texts_;
};

TEST_F(Vud3ConfigurerTest, GivesADeviceAnotherAddress) {
  platform::Computer::own().setClockSpeed(5);
  EXPECT_EQ(setAddress(addressOf(50), 50), 0);
  EXPECT_EQ(texts_,
            std::vector{"IPADDRESS " + formatIpAddress(addressOf(50)) +
                        "\nIPNETMASK 255.255.255.0\nIPGATEWAY " + formatIpAddress(addressOf(1)) + "\n"});
  EXPECT_EQ(setAddress(addressOf(51), 52), 1241);
}

TEST_F(Vud3ConfigurerTest, HasADeviceAskForItsAddress) {
  platform::Computer::own().setClockSpeed(5);
  EXPECT_EQ(setAddress(kDhcpAddress, 50), 0);
  EXPECT_EQ(texts_, std::vector<std::string>{"IPDHCPENABLE 1\n"});
  EXPECT_EQ(setAddress(kDhcpAddress, 50, "0200001A2B3D"), 1168);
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
