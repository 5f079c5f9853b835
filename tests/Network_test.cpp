// People print to a printer on the network as they do to one of their own.

#include "framework/libraries/Firewall.h"
#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::EndsWith;

class NetworkStory : public PrintStory {
protected:
  NetworkStory() { connectToNetwork(); }

  static std::string getDocument(const std::string& device, int number = 1) {
    return computer().read("C:\\netdev\\" + device + "\\document-" + std::to_string(number) + ".prn");
  }
  static std::string makeDocument(size_t size) {
    std::string text(size, '\0');
    for (size_t i = 0; i < size; ++i) text[i] = static_cast<char>('a' + i * i / 7 % 26);
    return text + "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  }
  void expectStorePrints() {
    const std::string other = makeDocument(50'000);
    EXPECT_THAT(spool("print Store " + write("other.prn", other) + " --wait"), EndsWith("printed\n"));
    EXPECT_EQ(getDocument("0200001A2B3D"), other);
  }
};

TEST_F(NetworkStory, ADocumentReachesThePrinterInTheHall) {
  const std::string letter = makeDocument(200'000);
  EXPECT_THAT(spool("print Office " + write("letter.prn", letter) + " --wait"), EndsWith("printed\n"))
      << device_->output();
  EXPECT_EQ(getDocument("0200001A2B3C"), letter);
  expectStorePrints();
}

TEST_F(NetworkStory, TheCableIsPulledInTheMiddle) {
  const std::string document = makeDocument(3'000'000);
  device_->order("paper out");
  spool("print Office " + write("long.prn", document));
  Sleep(500);
  device_->order("off silent");
  expectStorePrints();
  device_->order("paper in");
  device_->order("on");
  for (int look = 0; spool("jobs").find("3000008 of 3000008       printed") == std::string::npos; ++look) {
    ASSERT_LT(look, 600) << spool("jobs") << device_->output();
    Sleep(50);
  }
  EXPECT_TRUE(getDocument("0200001A2B3C") == document) << device_->output();
}

/// Devices call the host unasked when somebody presses a button. It has to be the product's own program, by the very
/// letters that it was started with.
TEST_F(SystemStory, TheInstallationLetsTheHostThroughTheFirewall) {
  const std::u16string host = u"C:\\WINDOWS\\system32\\vr__duze.exe";
  auto install = [&](const std::string& program) {
    run(program + " -install");
    bool isEnabled = false, isPresent = false;
    EXPECT_EQ(Firewall::getApplicationStatus(host, isEnabled, isPresent), 0);
    return isEnabled ? "enabled" : isPresent ? "disabled" : "missing";
  };
  EXPECT_STREQ(install("vr__duze.exe"), "missing") << "nobody has asked for it";
  set("Settings", "ProgramFirewallExceptionsEnabled", 1);
  EXPECT_STREQ(install("VR__duze.exe"), "missing");
  EXPECT_STREQ(install("vr__duze.exe"), "enabled");
  ASSERT_EQ(Firewall::authorizeApplication(host, u"shut out", false), 0);
  EXPECT_STREQ(install("vr__duze.exe"), "enabled");
}

}  // namespace
}  // namespace kiv
