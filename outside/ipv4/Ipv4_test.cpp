// Print servers as the system and the people at its printers meet them.

#include "client/loader/KivClient.h"
#include "tests/kit/LaserStory.h"
#include "transports/ip/IpAddress.h"

namespace kiv {
namespace {

using testing::EndsWith;
using testing::HasSubstr;

class PrintServers : public LaserStory {
protected:
  PrintServers() { switchOn({{20, 'C', 3}, {21, 'D', 1}, {21, 'D', 3}, {1, 'E', 2}}); }

  int discover(const std::string& parameters) { return client_.discovery("IPv4", parameters.c_str()); }
  static std::string tag(const std::string& name, const std::string& value) {
    return "<" + name + ">" + value + "</" + name + ">";
  }
  static std::string address(int last) { return computer().address(last); }
  static std::string number(int last) { return std::to_string(parseIpAddress(address(last))); }

  KivClient client_{"qm__vevo.dll", "", false};
};

TEST_F(PrintServers, AreFoundWhereTheSearchIsTold) {
  EXPECT_EQ(discover(""), 0);
  EXPECT_EQ(discover(tag("Address", address(99) + ";nobody.example")), 0);
  EXPECT_EQ(getRecord(6145), "");

  EXPECT_EQ(discover(tag("Address", address(99) + ";" + address(20))), 0);
  EXPECT_EQ(getRecord(6145),
            "<AdapterModelName>Simulated print server</AdapterModelName>" + tag("Address", address(20)) +
                "<ChannelId>1</ChannelId><Device>CpdPrinter</Device><Handle>6145</Handle>" +
                tag("IpAddress", number(20)) +
                "<IpPort>9102</IpPort><MacAddress>0200001A2B3C</MacAddress><PortType>Usb1</PortType>"
                "<Transport>IPv4</Transport>");
  EXPECT_EQ(getRecord(6146), "");

  EXPECT_EQ(discover(tag("Subnets", address(16) + ":255.255.255.248")), 0);
  EXPECT_THAT(getRecord(6146), HasSubstr(tag("Address", address(21))));
  EXPECT_THAT(getRecord(6146), HasSubstr("<PortType>Lpt1</PortType>"));
  EXPECT_THAT(getRecord(6147), HasSubstr("<PortType>Usb1</PortType>"));
  EXPECT_EQ(getRecord(6148), "");

  EXPECT_EQ(
      discover("<MacAddress>0200001A2B40</MacAddress>" + tag("UnverifiedAddress", address(40) + ":Usb2")), 0);
  EXPECT_EQ(getRecord(6148),
            tag("Address", address(40)) +
                "<ChannelId>1</ChannelId><Device>CpdPrinter</Device><Handle>6148</Handle>" +
                tag("IpAddress", number(40)) +
                "<IpPort>9103</IpPort><MacAddress>0200001A2B40</MacAddress><PortType>Usb2</PortType>"
                "<Transport>IPv4</Transport><Unverified>1</Unverified>");
  EXPECT_EQ(discover(tag("UnverifiedAddress", address(41))), 0);
  EXPECT_THAT(getRecord(6149), HasSubstr("<MacAddress>000000000000</MacAddress><PortType>Lpt1</PortType>"));

  char name[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD size = sizeof name;
  GetComputerNameA(name, &size);
  EXPECT_EQ(discover(tag("Address", name)), 0);
  EXPECT_THAT(getRecord(6150), HasSubstr(tag("Address", name)));
  EXPECT_THAT(getRecord(6150), HasSubstr("<PortType>Com1</PortType>"));
}

TEST_F(PrintServers, PrintWhatTheyGetByteForByte) {
  addPort("Office7", 20);
  EXPECT_THAT(getRecord(6145), HasSubstr("<Portname>Office7</Portname>"));
  EXPECT_THAT(getRecord(6145), EndsWith("<Transport>IPv4</Transport><TrueEndOfJob>1</TrueEndOfJob>"));
  run("spool printer add Office --port Office7");

  std::string letter(200'000, '\0');
  for (size_t i = 0; i < letter.size(); ++i) letter[i] = static_cast<char>(i * i / 7);
  const std::string path = computer().root() / "letter.prn";
  std::ofstream(path, std::ios::binary) << letter;
  EXPECT_THAT(spool("print Office " + path + " --wait"), EndsWith("printed\n")) << servers_->output();
  EXPECT_TRUE(getDocument('C') == letter) << servers_->output();
}

}  // namespace
}  // namespace kiv
