// People print to a printer on the network as they do to one of their own.

#include "tests/PrintStory.h"

namespace kiv {
namespace {

using testing::EndsWith;

/// The printer Hall is at one of two devices on the network; Office, on a USB port, has nothing to do with it.
class NetworkStory : public PrintStory {
protected:
  NetworkStory() {
    device_.emplace(computer().start("netdev " + computer().address(20) + ",0200001A2B3C,1,12AB3456 " +
                                     computer().address(21) + ",0200001A2B3D,1,12AB3456"));
    device_->waitForOutput("2: on");
    LONG client = 0;
    EXPECT_EQ(call<api::KivInitialize>(), 0);
    EXPECT_EQ(call<api::KivGetClientId>(&client, nullptr), 0);
    EXPECT_EQ(call<api::KivDiscovery>(client, "VUD3", ""), 0);
    for (auto [printer, port] : {std::pair("Hall", "1A2B3C"), {"Store", "1A2B3D"}})
      run(std::string("spool printer add ") + printer + " --port Vorn_X100_Series_" + port +
          "_P1 --monitor \"" + kMonitor + "\"");
  }
  ~NetworkStory() override { EXPECT_EQ(call<api::KivUninitialize>(), 0); }

  static std::string getDocument(const std::string& device, int number = 1) {
    std::ifstream file(
        computer().file("C:\\netdev\\" + device + "\\document-" + std::to_string(number) + ".prn"),
        std::ios::binary);
    return std::string(std::istreambuf_iterator<char>(file), {});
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
  EXPECT_THAT(spool("print Hall " + write("letter.prn", letter) + " --wait"), EndsWith("printed\n"))
      << device_->output();
  EXPECT_EQ(getDocument("0200001A2B3C"), letter);
  expectStorePrints();
}

TEST_F(NetworkStory, TheCableIsPulledInTheMiddle) {
  const std::string document = makeDocument(3'000'000);
  device_->order("paper out");
  spool("print Hall " + write("long.prn", document));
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

}  // namespace
}  // namespace kiv
