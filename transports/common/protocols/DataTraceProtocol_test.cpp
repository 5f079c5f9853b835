#include "transports/common/protocols/DataTraceProtocol.h"

#include <fstream>

#include "framework/settings/LocalizedSettings.h"
#include "platform/computer/TestUser.h"
#include "transports/common/protocols/ProtocolFixture.h"

namespace kiv {
namespace {

class DataTraceProtocolTest : public ProtocolFixture {
protected:
  void turnOn() {
    for (const char* name : {"TracePrintData", "TraceScanData"})
      LocalizedSettings().setLong("Settings\\", name, 1, kProductKey);
  }
  void build(const std::string& portName) {
    protocol_ = std::make_unique<DataTraceProtocol>("<Portname>" + portName + "</Portname>");
    link(*protocol_);
  }
  void exchange() {
    wire_.onWrite = [](Data& data) { data.setAttribute(3); };
    Data data = parseHex("01 02 03 04");
    protocol_->doWrite(data);
    say("1b 73 64 02 00 00 00 00 aa bb 1b 73 64 01 00 00 00 00 cc 1b 73 64 05 00 00 00 00 dd");
    say("1b 53 53 00 00 00 00 00 01");
  }
  static std::string read(const std::string& path) {
    std::ifstream file(platform::Computer::own().file(path), std::ios::binary);
    if (!file) return "no file";
    return showHex(Data(std::string(std::istreambuf_iterator<char>(file), {})));
  }

  std::unique_ptr<DataTraceProtocol> protocol_;
};

TEST_F(DataTraceProtocolTest, CopiesWhatIsExchanged) {
  turnOn();
  for (int times = 0; times < 2; ++times) {
    build("USB001");
    EXPECT_EQ(read("c:\\USB001.prn"), "");
    exchange();
    exchange();
    EXPECT_EQ(read("c:\\USB001.prn"), "01 02 03 01 02 03");
    EXPECT_EQ(read("c:\\USB001.raw"), "aa bb cc aa bb cc");
  }
  EXPECT_EQ(takeReceived().size(), 8u);
}

TEST_F(DataTraceProtocolTest, IsOffUnlessItIsWanted) {
  build("USB002");
  exchange();
  EXPECT_EQ(read("c:\\USB002.prn"), "no file");
  DWORD value = 7;
  EXPECT_TRUE(LocalizedSettings().getLong("Settings\\", "TracePrintData", value, kProductKey));
  EXPECT_EQ(value, 0u);
}

/// Everybody can turn the trace on, and have a file there before.
TEST_F(DataTraceProtocolTest, IsForNobodyElseToRead) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can give files away";
  turnOn();
  const std::string trace = platform::Computer::own().file("c:\\USB001.prn");
  auto plant = [&] {
    std::filesystem::remove(trace);
    std::ofstream(trace) << "his";
    ASSERT_EQ(chown(trace.c_str(), kOrdinaryUser, kOrdinaryUser), 0);
  };
  plant();
  build("USB001");
  exchange();
  EXPECT_EQ(read("c:\\USB001.prn"), "01 02 03");
  EXPECT_EQ(std::filesystem::status(trace).permissions(), std::filesystem::perms(0600));
  plant();
  exchange();
  EXPECT_EQ(read("c:\\USB001.prn"), "68 69 73");
}

// The port's name is not to be trusted, and a trace that cannot be written never disturbs the traffic.
TEST_F(DataTraceProtocolTest, WritesNowhereElse) {
  turnOn();
  std::ofstream(platform::Computer::own().file("c:\\there.prn")) << "x";
  for (const char* name : {"..\\there", "\\there", "c:there", "a/there", "", "a|b"}) {
    build(name);
    exchange();
    EXPECT_EQ(takeSent().size(), 1u);
  }
  EXPECT_EQ(read("c:\\there.prn"), "78");
}

}  // namespace
}  // namespace kiv
