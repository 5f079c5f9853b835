#include "transports/ip/Networks.h"

#include <gtest/gtest.h>

#include "framework/base/StringBuilder.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/ProductFixture.h"
#include "transports/ip/AdapterAddress.h"
#include "transports/ip/LocalHost.h"
#include "transports/ip/ModelTable.h"
#include "transports/ip/PingCommand.h"
#include "transports/ip/PlayedNetwork.h"
#include "transports/ip/SearchSettings.h"

namespace kiv {
namespace {

using platform::Computer;

TEST(Networks, SearchesTheRemoteOnesTwice) {
  const struct {
    std::string subnets, widened, searched;
  } kTexts[] = {
      {"", "", ""},
      {"10.1.2.0:255.255.255.0", "10.1.2.0:255.255.255.0", ""},
      {"10.1.2.0:255.255.255.0;10.9.9.9", "10.1.2.0:255.255.255.0;10.1.2.0:255.255.254.0;", "10.1.2.255 "},
      {"10.1.2.0:255.255.255.0;", "10.1.2.0:255.255.255.0;10.1.2.0:255.255.254.0;", "10.1.2.255 "},
      {"10.0.0.0:0.0.0.0;", "10.0.0.0:0.0.0.0;10.0.0.0:0.0.0.0;", "255.255.255.255 "},
      {"printer;", "printer;:255.255.255.254;", "255.255.255.255 "},
  };
  for (const auto& [subnets, widened, searched] : kTexts) {
    std::string text = subnets, addresses;
    widenRemoteSubnets(text);
    EXPECT_EQ(text, widened);
    for (const UdpEndpoint& network : getRemoteNetworks(subnets, 5353))
      addresses += formatIpAddress(network.address) + " ";
    EXPECT_EQ(addresses, searched) << subnets;
  }
}

TEST_PROGRAM(host) {
  LocalHost host;
  DWORD address = 0, mask = 0;
  printf("%d %d\n", host.getAddressCount(), host.getAddress(2, address) || host.getNetmask(2, mask));
  for (const UdpEndpoint& network : getLocalNetworks(5353))
    printf("%s/%s\n", formatIpAddress(network.address).c_str(), formatIpAddress(network.mask).c_str());
  printf("%d%d", host.isLocalAddress(parseIpAddress("127.8.3.1")),
         host.isLocalAddress(parseIpAddress("127.8.3.2")));
  for (const char* other : {"127.1.2.3", "10.0.0.1"})
    printf(" %x", host.getHostMaskFor(parseIpAddress(other)));
  return 0;
}

TEST(LocalHost, KnowsItsNetworks) {
  Computer computer;
  computer.set("interface", "127.7.0.1/255.255.255.0 0200000000FE");
  computer.add("interface", "127.8.3.1/255.255.0.0 0200000000FF");
  auto host = computer.start("host");
  EXPECT_EQ(host.wait(), 0u);
  EXPECT_EQ(host.output(), "2 0\n127.7.0.255/255.255.255.0\n127.8.255.255/255.255.0.0\n10 ffff 0");
}

TEST(AdapterAddress, ComesFromTheLibraryThatHasIt) {
  Data address;
  EXPECT_FALSE(NetApiDll().getMacAddress(address));
  EXPECT_TRUE(IpHelperDll().getMacAddress(address));
  EXPECT_EQ(toHexString(address.data(), static_cast<int>(address.size())), "0200000000fe");
}

TEST(PingCommand, HearsWhoIsAlive) {
  Computer::own().add("alive", Computer::own().address(99));
  EXPECT_TRUE(PingCommand().run(addressOf(99)));
  EXPECT_FALSE(PingCommand().run(addressOf(98)));
}

class ProductNetwork : public ProductFixture {};

TEST_F(ProductNetwork, KnowsTheModelsOfAllProducts) {
  auto install = [](const std::string& key, DWORD id, const std::string& name) {
    RegistryKey runtime(key + "\\Runtime", true);
    if (id) runtime.setValue("DefaultModelId", id);
    runtime.setValue("DefaultModelName", name);
  };
  install("Software\\Quenlor\\Rud\\Local\\qnxx", 1, "the maker's");
  install("Software\\Quenlor\\Rud\\Local\\qnyy", 2, "only the maker's");
  install(kRoot + "Local\\vrxx", 1, "the brand's");
  install(kRoot + "Local\\vryy", 0, "without an id");
  install(kRoot + "Local\\vrzz", 3, "");
  ModelTable models;
  std::string name;
  EXPECT_TRUE(models.getModelName(1, name));
  EXPECT_EQ(name, "the brand's");
  EXPECT_TRUE(models.getModelName(2, name));
  EXPECT_FALSE(models.getModelName(0, name) || models.getModelName(3, name));
  EXPECT_EQ(name, "only the maker's");
  RegistryKey::recurseDeleteKey("Software\\Quenlor");
}

TEST_F(ProductNetwork, RemembersWhereToSearch) {
  const std::string kDefault = "<LocalSubnet>1</LocalSubnet><RemoteSubnets></RemoteSubnets>";
  SearchSettings settings("Vud3\\Settings\\");
  auto stored = [] {
    std::string text;
    RegistryKey(kRoot + "Shared\\Vud3\\Settings\\", true).getValue("Search", text);
    return text;
  };
  EXPECT_EQ(settings.read(), kDefault);
  EXPECT_EQ(stored(), "") << "a search asks for nothing";
  char buffer[100] = "x";
  DWORD needed = 0;
  EXPECT_EQ(settings.get(buffer, static_cast<DWORD>(kDefault.size()), &needed), 122);
  EXPECT_EQ(needed, kDefault.size() + 1);
  EXPECT_STREQ(buffer, "x");
  EXPECT_EQ(settings.get(buffer, needed, &needed), 0);
  EXPECT_EQ(buffer, kDefault);
  EXPECT_EQ(stored(), kDefault);

  EXPECT_EQ(settings.set("<RemoteSubnets>10.1.2.0:255.255.255.0;</RemoteSubnets>"), 87);
  EXPECT_EQ(stored(), kDefault);
  EXPECT_EQ(settings.set("<LocalSubnet>0</LocalSubnet>"), 0);
  EXPECT_EQ(stored(), "<LocalSubnet>0</LocalSubnet>");
}

}  // namespace
}  // namespace kiv
