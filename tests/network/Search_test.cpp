// A computer finds the devices on its network by itself.

#include <cstdlib>
#include <fstream>

#include "tests/network/NetStory.h"

namespace kiv {
namespace {

using testing::ContainsRegex;
using testing::HasSubstr;

class NetSearchStory : public NetStory {
protected:
  /// A device's answer, as netdev's commands take bytes: its head with the size of the texts, and these.
  static std::string makeAnswer(const Lines& texts) {
    std::string data;
    BYTE size = 0;
    for (const std::string& text : texts) {
      const BYTE length = static_cast<BYTE>(text.size());
      data += toHexString(&length, 1, true) + "'" + text + "' ";
      size += 1 + length;
    }
    return "00 00 84 00 00 00 00 01 00 00 00 00 03 'prn' 0C '_host-config' 04 '_udp' 05 'local' 00 "
           "00 10 00 01 00 00 00 78 00 " +
           toHexString(&size, 1, true) + data;
  }
  static Lines describe(const std::string& mac, const std::string& model = "\"12AB3456\"") {
    return {"IPADDRESS \"" + computer().address(20) + "\"", "IPNETMASK \"255.255.255.0\"",
            "IPGATEWAY \"" + computer().address(1) + "\"", mac, "PRINTERVIDPID 1 " + model};
  }
  static void expectRecords(DWORD handle) {
    auto number = [](DWORD value) { return std::to_string(value); };
    for (auto [kind, channel] : {std::pair<std::string, DWORD>("Printer", 1), {"Scanner", 2}, {"Hid", 4}})
      EXPECT_EQ(record(kind + "Store", handle),
                "<Address>0200001A2B3C</Address><ChannelId>" + number(channel) + "</ChannelId><Device>Cpd" +
                    kind + "</Device><Handle>" + number(handle) + "</Handle><IpAddress>" +
                    number(numberOf(20)) +
                    "</IpAddress><IpMask>4294967040</IpMask><IpPort>9100</IpPort>"
                    "<MacAddress>0200001A2B3C</MacAddress><Pid>13398</Pid>"
                    "<Portname>Vorn_X100_Series_1A2B3C_P1</Portname><Subnet>" +
                    number(numberOf(0)) +
                    "</Subnet><Transport>VUD3</Transport><UsbPort>1</UsbPort><Vid>4779</Vid>");
    DWORD stored = 0;
    EXPECT_TRUE(handles().getValue("0200001A2B3C_9100", stored));
    EXPECT_EQ(stored, handle);
  }
  static RegistryKey handles() { return RegistryKey(kRoot + "Shared\\VUD3", true); }
  static size_t countHandles() {
    Lines devices;
    handles().getValueNames(devices);
    return devices.size();
  }

  /// What an ordinary DNS tool has to say about a datagram.
  static std::string drill(const std::string& bytes) {
    const std::string packet = computer().root() / "packet.txt", said = computer().root() / "said.txt";
    std::ofstream(packet) << bytes << '\n';
    EXPECT_EQ(std::system(("drill -i '" + packet + "' >'" + said + "' 2>&1").c_str()), 0);
    std::ifstream file(said);
    return std::string(std::istreambuf_iterator<char>(file), {});
  }

  const std::string mac_ = "MACUAA \"40000058D43C\"";
};
ON_BOTH_NETWORKS(NetSearchStory);

TEST_P(NetSearchStory, AsksOnceAndRecordsAllFunctions) {
  Library system;
  const DWORD start = GetTickCount();
  find(system);
  EXPECT_GE(GetTickCount() - start, 2000u);
  expectRecords(kDevice);
  EXPECT_EQ(countHandles(), size_t{kDevices});

  const std::string query =
      "00 00 00 00 00 01 00 00 00 00 00 00 0C 5F 68 6F 73 74 2D 63 6F 6E 66 69 67 04 5F 75 64 70 05 6C 6F 63 "
      "61 6C 00 00 21 00 01";
  const Lines queries = transfers(computer().address(255) + ":5353");
  ASSERT_EQ(queries, Lines(2, query)) << "the neighbour's and this computer's";
  const Lines answers = transfers(ownAddress() + ":", '>');
  ASSERT_EQ(answers.size(), 1u);
  EXPECT_EQ(parse(answers[0]), parse(makeAnswer(describe(mac_))));

  const std::string read = drill(queries[1]);
  EXPECT_THAT(read, HasSubstr("opcode: QUERY, rcode: NOERROR"));
  EXPECT_THAT(read, ContainsRegex(";; _host-config\\._udp\\.local\\.\\s+IN\\s+SRV\n"));
  EXPECT_THAT(drill(answers[0]), ContainsRegex("prn\\._host-config\\._udp\\.local\\.\\s+120\\s+IN\\s+TXT"));
}

TEST_P(NetSearchStory, TakesNoHostileAnswerForADevice) {
  std::string cut = parse(makeAnswer(describe(mac_))).substr(0, 100);
  cut[49] = cut[50] = '\xFF';  // the size of its texts
  for (const std::string& hostile :
       {makeAnswer(describe("MACLAA \"\"")), makeAnswer(describe("MACUAA \"12\"")),
        toHexString(reinterpret_cast<const BYTE*>(cut.data()), 100, true), std::string("00 00 84 00 FF*9"),
        std::string("84*5000")})
    device_.order("first " + computer().address(66) + ":5353 " + hostile);
  // In the device's place, which would put its model in quotes.
  device_.order("off");
  device_.order("first " + computer().address(20) + ":5353 " + makeAnswer(describe(mac_, "12AB3456")));
  Library system;
  find(system);
  expectRecords(kDevice);
  EXPECT_EQ(countHandles(), size_t{kDevices});
}

// Or documents would come out at another printer.
TEST_P(NetSearchStory, GivesNoHandleThatADeviceStillHas) {
  handles().setValue("020000000001_9100", kDevice);
  handles().setValue("020000000003_9100", kDevice + 2);
  Library system;
  EXPECT_EQ(system.call<api::KivDiscovery>(7, "VUD3", ""), 0);
  expectRecords(kDevice + 3);
}

}  // namespace
}  // namespace kiv
