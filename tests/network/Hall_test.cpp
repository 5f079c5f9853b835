// Several computers and many devices on one network.

#include <set>

#include "framework/Thread.h"
#include "platform/computer/TestProgram.h"
#include "tests/usb/KivFixture.h"

namespace kiv {
namespace {

constexpr int kDevices = 10;

/// The product on one of the computers.
class Office : public KivFixture {
public:
  Office() : KivFixture({"VUD3CpdPrinter"}, "Network", "VUD3", "VR__vud3.dll") {
    set("Runtime", "DefaultModelName", std::string("Vorn_X100_Series"));
    set("Runtime", "DefaultModelId", DWORD{0x12AB3456});
  }
  void TestBody() override {}

  /// Finds all devices, and prints on every second one. Answers how many documents it has printed.
  int print(DWORD which) {
    Library system;
    if (system.call<api::KivDiscovery>(7, "VUD3", "")) return -1;
    int printed = 0;
    std::set<std::string> addresses;
    for (DWORD handle = 18433; handle < 18433 + kDevices; ++handle) {
      const std::string text = record("PrinterStore", handle);
      const size_t at = text.find("<IpAddress>") + 11;
      const std::string address = text.substr(at, text.find('<', at) - at);
      if (address.empty() || !addresses.insert(address).second) return -2;
      if ((address.back() - '0') % 2 != static_cast<int>(which)) continue;
      const std::string document =
          std::string(100'000, static_cast<char>('a' + which)) + parse("1B 2A 82 00 00 00 00 AC");
      if (system.call<api::KivOpenPrinter>(7, handle) == 0 && system.print(handle, document) == 0) ++printed;
      system.call<api::KivClosePrinter>(7, handle);
    }
    return printed;
  }
};

TEST_PROGRAM(office) {
  return Office().print(1);
}

TEST(HallStory, TwoComputersPrintOnTenDevices) {
  platform::Computer& first = platform::Computer::own();
  std::string devices = "netdev";
  for (int i = 0; i < kDevices; ++i)
    devices += " " + first.address(20 + i) + ",0200001A2B3" + std::to_string(i) + ",1,12AB3456";
  platform::Program hall = first.start(devices);
  hall.waitForOutput("10: on");

  platform::Computer second;
  second.set("interface", first.address(2) + "/255.255.255.0");
  platform::Program other = second.start("office");
  EXPECT_EQ(Office().print(0), kDevices / 2);
  EXPECT_EQ(other.wait(), static_cast<uint32_t>(kDevices / 2)) << other.output();
  hall.tell("quit");
  EXPECT_EQ(hall.wait(), 0u) << hall.output();
}

}  // namespace
}  // namespace kiv
