#pragma once
#include "platform/computer/Lan.h"
#include "tests/usb/KivFixture.h"

namespace kiv {

/// The product for devices on the network, installed on the computer of a test or of one of its programs.
class NetProduct : public KivFixture {
public:
  static constexpr DWORD kDevice = 18433;  // the first one that is found: printer, scanner and panel
  static constexpr int kDevices = 10;
  inline static const std::string kDocument = parse("'HELLO' 1B 2A 82 00 00 00 00 AC");

  NetProduct()
      : KivFixture({"VUD3CpdPrinter", "VUD3CpdScanner", "VUD3CpdHid"}, "Network", "VUD3", "VR__vud3.dll") {
    set("Runtime", "DefaultModelName", std::string("Vorn_X100_Series"));
    set("Runtime", "DefaultModelId", DWORD{0x12AB3456});
    // One program plays all devices, and a busy machine may keep it from answering.
    RegistryKey(kRoot + "Shared\\Vud3\\Settings", true).setValue("NpaTimeout", DWORD{15'000});
  }
  void TestBody() override {}

protected:
  static platform::Computer& computer() { return platform::Computer::own(); }
  /// This computer's.
  static std::string ownAddress() {
    const std::string onLan = computer().address(10);
    return std::string_view(platform::kLanInterface).starts_with(onLan) ? onLan : computer().address(1);
  }

  /// Ten devices, at the addresses from 20 on. The first one is 0200001A2B3C.
  static platform::Program startDevices() {
    std::string command = "netdev";
    for (int i = 0; i < kDevices; ++i)
      command += " " + computer().address(20 + i) + ",0200001A2B" + "3456789ABC"[i] + "C,1,12AB3456";
    platform::Program devices = computer().start(command);
    devices.waitForOutput("10: on");
    return devices;
  }
  /// Puts another computer on this one's network, at the address with that digit.
  static void connect(platform::Computer& other, int last) {
    other.set("interface", computer().address(last) + "/255.255.255.0 0200000000F" + std::to_string(last));
  }
  static void find(Library& system) {
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "VUD3", ""), 0);
    EXPECT_NE(record("PrinterStore", kDevice), "");
  }
};

}  // namespace kiv
