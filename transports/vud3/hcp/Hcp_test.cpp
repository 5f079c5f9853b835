#include "transports/common/protocols/ProtocolFixture.h"
#include "transports/vud3/hcp/HcpConfigurationSession.h"
#include "transports/vud3/hcp/HcpDiscoveryProtocol.h"
#include "transports/vud3/hcp/PlayedHcpDevice.h"

namespace kiv {
namespace {

Data fromText(const std::string& text) {
  return Data(text);
}

TEST(HcpDiscoveryProtocol, AsksAsADnsToolWould) {
  EXPECT_EQ(
      toHexString(HcpDiscoveryProtocol::buildQuery().data(), 41, true),
      "00 00 00 00 00 01 00 00 00 00 00 00 0c 5f 68 6f 73 74 2d 63 6f 6e 66 69 67 04 5f 75 64 70 05 6c 6f 63 "
      "61 6c 00 00 21 00 01 ");
}

TEST(HcpDiscoveryProtocol, ReadsAllThatADeviceSays) {
  HcpDeviceRecord device;
  std::vector<std::string> texts = describeDevice(20);
  for (const char* text :
       {"IPNAME \"hall\"", "ipname \"lower case\"", "IPNAME", "MACLAA x", "ADAPTERNAME \"a \"b\" c\"",
        "IPADDRSOURCE 1", "PASSWORDSET TRUE", "1284STRID 1 \"MFG:Vorn;\"", "1284STRID nothing",
        "CPDATTACHED \"1 1\"", "CPDATTACHED \"2 0\"", "CPDATTACHED 3"})
    texts.push_back(text);
  std::string answer = makeHcpAnswer(texts);
  ASSERT_TRUE(HcpDiscoveryProtocol::parseReply(fromText(answer), device));
  EXPECT_EQ(device.ipAddress, addressOf(20));
  EXPECT_EQ(device.ipMask, 0xFFFFFF00);
  EXPECT_EQ(device.ipGateway, addressOf(1));
  EXPECT_EQ(device.macText, "0200001A2B3C");
  EXPECT_EQ(device.vendorId, 0x12AB);
  EXPECT_EQ(device.productId, 0x3456);
  EXPECT_EQ(device.usbPort, 1u);
  EXPECT_EQ(device.ipName, "hall");
  EXPECT_EQ(device.localMacText, "x");
  EXPECT_EQ(device.adapterName, "a \"b\" c");
  EXPECT_EQ(device.addressSource, 1);
  EXPECT_TRUE(device.passwordSet);
  EXPECT_EQ(device.ieee1284Ids, std::vector<std::string>{"MFG:Vorn;"});
  EXPECT_EQ(device.attached, (std::vector<bool>{true, false}));
}

TEST(HcpDiscoveryProtocol, TakesOnlyADeviceThatSaysWhoItIs) {
  const std::string good = makeHcpAnswer(describeDevice(20));
  const std::string name = good.substr(12, 29), record = good.substr(12);
  std::string unquoted = makeHcpAnswer({"MACUAA 40000058D43C", "PRINTERVIDPID 2 12AB3456"});
  auto header = [](int questions, int answers) {
    return toText(ByteWriter().big32(0x8400).big16(questions).big16(answers).big32(0).data());
  };
  const std::string question = name + std::string("\0\x21\0\1", 4);
  // Another type, for a known name.
  const std::string pointer = std::string("\0\x0C\0\1\0\0\0\0\0\2\xC0\x0C", 12);
  const struct {
    const char* what;
    std::string datagram;
    bool isDevice;
  } kDatagrams[] = {
      {"a good one", good, true},
      {"no quotes", unquoted, true},
      {"behind a question and another answer", header(1, 2) + question + name + pointer + record, true},
      {"behind an answer for a compressed name", header(0, 2) + "\xC0\x0C" + pointer + record, true},
      {"the answer does not count", header(0, 1) + name + pointer + record, false},
      {"no answer", header(0, 0) + record, false},
      {"a question", "\0" + good.substr(1, 1) + std::string(1, '\0') + good.substr(3), false},
      {"without an address", makeHcpAnswer({"IPADDRESS \"10.0.0.7\""}), false},
      {"a short address", makeHcpAnswer({"MACUAA \"12\""}), false},
      {"no digits", makeHcpAnswer({"MACUAA \"40000058D43X\""}), false},
      {"cut off before the address", good.substr(0, 100), false},
      {"only names", std::string("\0\0\x84\0", 4) + std::string(9, '\xFF'), false},
      {"nothing", "", false},
  };
  for (const auto& [what, datagram, isDevice] : kDatagrams) {
    HcpDeviceRecord device;
    EXPECT_EQ(HcpDiscoveryProtocol::parseReply(fromText(datagram), device), isDevice) << what;
    if (isDevice) {
      EXPECT_EQ(device.macText, "0200001A2B3C") << what;
      EXPECT_EQ(device.productId, 0x3456) << what;
    }
  }
}

class HcpConfigurationSessionTest : public ProtocolFixture {
protected:
  HcpConfigurationSessionTest() {
    link(session_);
    device_.macText = "0200001A2B3C";
    device_.ipAddress = 0xC0A80114;
    device_.requestedIpAddress = 0xC0A80132;
    device_.requestedIpMask = 0xFFFFFF00;
    device_.requestedIpGateway = 0xC0A80101;
  }
  /// Answers of 28 bytes with that address and status.
  int configure(const std::vector<std::pair<const char*, int>>& answers) {
    wire_.onWrite = [&](Data&) {
      for (auto& [mac, status] : answers)
        session_.onReply(ByteWriter().zeros(6).bytes(parseHex(mac)).zeros(14).big16(status).data());
    };
    return session_.configure(device_);
  }

  static constexpr char kMac[] = "40 00 00 58 d4 3c";
  HcpConfigurationSession session_;
  HcpDeviceRecord device_;
};

TEST_F(HcpConfigurationSessionTest, TellsADeviceItsAddress) {
  const std::string head =
      "48 43 50 31 00 01 40 00 00 58 d4 3c 00 00 00 00 00 00 00 00 00 00 c0 a8 01 14 00 01 00 00 ";
  auto sent = [&](const std::string& text) {
    return head + showHex(ByteWriter().big32(static_cast<DWORD>(text.size())).text(text).data());
  };
  EXPECT_EQ(configure({{kMac, 0}}), 0);
  EXPECT_EQ(takeSent(),
            Lines{sent("IPADDRESS 192.168.1.50\nIPNETMASK 255.255.255.0\nIPGATEWAY 192.168.1.1\n")});
  device_.addressSource = 1;
  EXPECT_EQ(configure({{kMac, 0}}), 0);
  EXPECT_EQ(takeSent(), Lines{sent("IPDHCPENABLE 1\n")});
}

TEST_F(HcpConfigurationSessionTest, WaitsForTheDevicesOwnAnswer) {
  EXPECT_EQ(configure({{"40 00 00 58 d4 3d", 0}, {kMac, 1}}), 1325);
  EXPECT_EQ(configure({{kMac, 256}}), 1117);
  platform::Computer::own().setClockSpeed(20);
  EXPECT_EQ(configure({{"40 00 00 58 d4 3d", 0}}), 1460);
  session_.onReply(Data(27, 0));
  platform::Computer::own().setClockSpeed(1);
}

}  // namespace
}  // namespace kiv
