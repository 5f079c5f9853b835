#include "framework/libraries/Firewall.h"

#include <gtest/gtest.h>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

namespace kiv {
namespace {

TEST(Firewall, ListsProgramsByTheirPath) {
  const std::u16string kOther = u"C:\\WINDOWS\\system32\\vr__duze.exe";
  auto status = [](const std::u16string& path) {
    bool enabled = true, present = true;
    int code = Firewall::getApplicationStatus(path, enabled, present);
    return std::vector<int>{code, present, enabled};
  };
  EXPECT_EQ(status(u""), (std::vector{0, 0, 0}));
  EXPECT_EQ(Firewall::authorizeApplication(u"", u"Vorn_X100_Series Server", false), 0);
  EXPECT_EQ(status(u""), (std::vector{0, 1, 0}));
  EXPECT_EQ(Firewall::authorizeApplication(u"", u"Vorn_X100_Series Server", true), 0);
  EXPECT_EQ(status(u""), (std::vector{0, 1, 1}));
  EXPECT_EQ(status(kOther), (std::vector{0, 0, 0}));
  EXPECT_EQ(Firewall::authorizeApplication(kOther, u"Server", true), 0);
  EXPECT_EQ(status(kOther), (std::vector{0, 1, 1}));
}

TEST(FirewallOn2000, IsNotThere) {
  bool enabled, present;
  EXPECT_EQ(Firewall::getApplicationStatus(u"", enabled, present), 50);
  EXPECT_EQ(Firewall::authorizeApplication(u"", u"Server", true), 50);
}

TEST_PROGRAM(opener) {
  return static_cast<uint32_t>(Firewall::openPort("TCP Port 135", NET_FW_IP_PROTOCOL_TCP, 135));
}

TEST(Firewall, OpensNoPortsInTheOneBeforeIt) {
  auto open = [](const char* system) { return platform::Computer::own().start("opener", system).wait(); };
  EXPECT_EQ(open("servicepack=2"), 0u);
  EXPECT_EQ(open("servicepack=1"), 1359u);
  EXPECT_EQ(open("version=5.0"), 50u);
}

}  // namespace
}  // namespace kiv
