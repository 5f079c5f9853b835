// The other family of devices, from the calls down to the simulated one: it calls a wrong byte a failure.

#include "framework/threads/Event.h"
#include "tests/usb/KivFixture.h"

namespace kiv {
namespace {

class BpdStory : public KivFixture {
protected:
  BpdStory() : KivFixture({"USB1BpdPrinter", "USB1BpdScanner"}) {}

  static int onData(LONG, LONG, DWORD, DWORD kind, const BYTE* data, DWORD size) {
    const std::string text(reinterpret_cast<const char*>(data), size);
    if (kind == 0x1000) picture_.change([&](std::string& picture) { picture += text; });
    if (text == "Complete" || text == "Scanner.CommError") isOver_.set();
    return 0;
  }

  static inline Guarded<std::string> picture_;
  static inline Event isOver_{false};
};

TEST_F(BpdStory, PrintsAndScans) {
  platform::Program device = platform::Computer::own().start("allinone --family bpd --port 3");
  device.waitForOutput("plugged into port 3");
  {
    Library system;
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
    EXPECT_NE(record("PrinterStore", 8195).find("<SerialNumber>AB12</SerialNumber>"), std::string::npos);

    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8195), 0);
    EXPECT_EQ(system.print(8195, std::string(10000, 'A')), 0);
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8195), 0);

    EXPECT_EQ(system.call<api::KivOpenScanner>(7, 8595), 0);
    EXPECT_EQ(system.call<api::KivRegisterForAsyncDataScanner>(7, 8595, 0x7000, onData), 0);
    EXPECT_EQ(system.call<api::KivStartJobScanner>(7, 8595, ""), 0);
    EXPECT_TRUE(isOver_.wait(60000));
    EXPECT_EQ(system.call<api::KivEndJobScanner>(7, 8595), 0);
    EXPECT_EQ(system.call<api::KivCloseScanner>(7, 8595), 0);
  }
  EXPECT_EQ(picture_.get().size(), 4096u);
  device.waitForOutput("10000 bytes");
  device.tell("quit");
  EXPECT_EQ(device.wait(), 0u) << device.output();
}

}  // namespace
}  // namespace kiv
