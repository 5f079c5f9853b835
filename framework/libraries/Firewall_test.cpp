#include "framework/libraries/Firewall.h"

#include <gtest/gtest.h>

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

}  // namespace
}  // namespace kiv
