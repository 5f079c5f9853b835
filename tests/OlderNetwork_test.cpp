// People print to a printer that speaks in numbered datagrams, once somebody has registered its transport.

#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::EndsWith;
using testing::HasSubstr;

class OlderNetworkStory : public PrintStory {
protected:
  OlderNetworkStory() {
    device_.emplace(computer().start("zez1dev " + computer().address(50) + ",0200001A2B3C,DEMO,12AB3456"));
    device_->waitForOutput("on, at");
    RegistryKey(kProduct + "Transports\\Network", true).setValue("ZEZ1", std::string("vr__zez1.dll"));
    set("Runtime\\SupportedDevices", "ZEZ1CpdPrinter", 1);
    killHost();  // it may have read the transports already
    LONG client = 0;
    EXPECT_EQ(call<api::KivInitialize>(), 0);
    EXPECT_EQ(call<api::KivGetClientId>(&client, nullptr), 0);
    EXPECT_EQ(call<api::KivDiscovery>(client, "ZEZ1", ""), 0);
    run("spool printer add Cellar --port Vorn_X100_Series_1a2b3c --monitor \"" + std::string(kMonitor) +
        "\"");
  }
  ~OlderNetworkStory() override {
    computer().setClockSpeed(1);
    EXPECT_EQ(call<api::KivUninitialize>(), 0);
  }

  static std::string getDocument(int number) {
    return computer().read("C:\\zez1dev\\0200001A2B3C\\document-" + std::to_string(number) + ".prn");
  }
};

TEST_F(OlderNetworkStory, ADocumentIsCalledPrintedWhenThePrinterHasItWhole) {
  std::string letter;
  while (letter.size() < 200'000) letter += std::to_string(letter.size()) + " ";
  letter += "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  const std::string print = "print Cellar " + write("letter.prn", letter) + " --wait";
  EXPECT_THAT(spool(print), EndsWith("printed\n")) << device_->output();
  EXPECT_TRUE(getDocument(1) == letter);

  // A late chunk takes the place of its smaller repeat.
  device_->order("hold 8");
  computer().setClockSpeed(5);
  EXPECT_THAT(spool(print), HasSubstr("exit 1")) << device_->output();
  EXPECT_LT(getDocument(2).size(), 10'000u);

  EXPECT_THAT(spool(print), EndsWith("printed\n")) << device_->output();
  EXPECT_TRUE(getDocument(3) == letter);
}

}  // namespace
}  // namespace kiv
