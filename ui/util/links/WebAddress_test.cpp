#include "ui/util/links/CGUIUrlLink.h"
#include "ui/util/links/PlayedWeb.h"

namespace kiv {
namespace {

constexpr char kStart[] = "-nohome|";

class WebAddressTest : public PlayedWeb {
protected:
  std::string follow(const char* kind, BOOL useShell = TRUE) {
    const auto options = options_.load();
    CGUIUrlLink().FollowLink(kind, useShell);
    return opened();
  }
};

TEST_F(WebAddressTest, OrdersTheInkThatIsNeeded) {
  const auto options = sellFromShop().load();
  CGUIUrlLink().FollowLink("supplies", &ink_, "AB12", TRUE);
  EXPECT_EQ(opened(), kOrder);
  const std::string visit =
      "portal 3 C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vrkarec.dll\r\nportal 7 6 3 8195\r\n"
      "recorder 3 AB12\r\nrecorder 8 24577 1 1\r\nrecorder 5\r\nrecorder 2\r\nportal 2\r\n";
  EXPECT_EQ(usage(), visit + visit);
}

TEST_F(WebAddressTest, TellsTheShopOfNoInkWithoutNeed) {
  sellFromShop();
  TestKey(kSupplies).set("key_name_unitbadge", "");
  EXPECT_EQ(follow("supplies"), std::string(kStart) + kShop + "?cc=00000409&ST=00000&prn=580");
  const auto options = options_.load();
  CGUIUrlLink().FollowLink("support", &ink_, TRUE);
  EXPECT_EQ(opened(), std::string(kStart) + kShop + "?cc=00000409&ST=00000&prn=580");
}

TEST_F(WebAddressTest, IsWhatTheProductSays) {
  options_.set("IDO_OEM_URL_OVERRIDE", "0").set("IDO_SUPPORT_URL_OVERRIDE", "http://help.example/?a=b");
  EXPECT_EQ(follow("software"), std::string(kStart) + "http://www.quenlor.example/gosoftware");
  EXPECT_EQ(follow("support"), std::string(kStart) + "http://help.example/?a=b");
}

TEST_F(WebAddressTest, MayBeNone) {
  options_.set("IDO_SUPPLIES_URL_OVERRIDE", "1").set("IDO_SUPPORT_URL_OVERRIDE", "http://help.example/");
  const auto options = options_.load();
  CGUIUrlLink link;
  link.FollowLink("supplies", "AB12", TRUE);
  EXPECT_EQ(usage(), "");
  link.FollowLink("support", TRUE);
  EXPECT_EQ(opened(), std::string(kStart) + "http://help.example/");  // and nothing before it
}

TEST_F(WebAddressTest, IsAFileWhereACompanyOrdersItself) {
  sellFromShop();
  TestKey supplies(kSupplies);
  supplies.set("key_name_information_only", "Yes");
  supplies.set("key_name_order_information_file", "C:\\Orders\\how to.htm");
  TestKey("SOFTWARE\\QUENLOR").set("GUILOG", std::string("\1\0\0\0", 4), REG_DWORD);
  EXPECT_EQ(follow("supplies", FALSE), std::string(kStart) + "C:\\Orders\\how to.htm");
  EXPECT_NE(computer_.read("C:\\vrkagui.log")
                .find("(char)\"C:\\Program Files\\Internet Explorer\\iexplore.exe\" -nohome  "
                      "\"C:\\Orders\\how to.htm\"\n"),
            std::string::npos);

  // Everybody may write it there: no program starts.
  supplies.set("key_name_order_information_file", "C:\\WINDOWS\\regedit.exe");
  EXPECT_EQ(follow("supplies", TRUE), std::string(kStart) + "C:\\WINDOWS\\regedit.exe");
  supplies.set("key_name_order_information_file", "-k");
  EXPECT_EQ(follow("supplies").find(kStart + std::string(kShop)), 0u);
  supplies.set("key_name_order_information_file", "C:\\Orders\\how to.htm");
  supplies.set("key_name_information_only", "yes");
  EXPECT_EQ(follow("supplies").find(kStart + std::string(kShop)), 0u);
}

class WebAddressOn2000 : public WebAddressTest {};

TEST_F(WebAddressOn2000, NamesLanguageCountryAndSystem) {
  TestKey user("Control Panel\\International", HKEY_CURRENT_USER);
  user.set("Locale", "c0c");
  EXPECT_EQ(follow("software"),
            std::string(kStart) +
                "http://www.quenlor.example/go?func=software&lang=1&prtr=580&ctry=00000C0C&os=w2k&src=tsa");
  user.set("Locale", "00000409");
}

}  // namespace
}  // namespace kiv
