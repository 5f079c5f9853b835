#pragma once
#include "framework/Thread.h"
#include "tests/ToldClient.h"
#include "tests/usb/KivFixture.h"

namespace kiv {

/// An all-in-one on the network; its printer, scanner and panel are all 18433. At the end it must have nothing to complain
/// about.
class NetStory : public KivFixture, protected ToldClient {
protected:
  using KivFixture::Lines;
  static constexpr DWORD kDevice = 18433;

  NetStory()
      : KivFixture({"VUD3CpdPrinter", "VUD3CpdScanner", "VUD3CpdHid"}, "Network", "VUD3", "VR__vud3.dll") {
    set("Runtime", "DefaultModelName", std::string("Vorn_X100_Series"));
    set("Runtime", "DefaultModelId", DWORD{0x12AB3456});
    RegistryKey(kRoot + "Shared\\Settings", true)
        .setValue("HostInfo",
                  std::string("<CodePage>1252</CodePage><PcName>PC1</PcName><PinNumber>0000</PinNumber>"));
    device_.waitForOutput("on, at");
    take();
  }
  ~NetStory() override {
    device_.tell("quit");
    EXPECT_EQ(device_.wait(), 0u) << device_.output();
  }

  static platform::Computer& computer() { return platform::Computer::own(); }
  static void find(Library& system) {
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "VUD3", ""), 0);
    EXPECT_NE(record("PrinterStore", kDevice), "");
  }

  /// What the device has got from there, all in one: "connection 1" or an address.
  static std::string sent(const std::string& place) {
    std::ifstream file(computer().file("C:\\netdev\\0200001A2B3C\\bytes.txt"));
    std::string all;
    for (std::string line; std::getline(file, line);)
      if (size_t at = line.find(' ' + place + " < "); at != line.npos)
        all += (all.empty() ? "" : " ") + line.substr(at + place.size() + 4);
    return all;
  }

  /// Asks the printer something, whose answer the device is told meanwhile.
  int exchange(Library& system, const std::string& replies, std::string& reply) {
    device_.order("drop");
    const size_t before = device_.output().size();
    int code = -1;
    Thread client([&](ThreadRun&) {
      const std::string request = parse("A5 00 03 50 01 00");
      BYTE buffer[16];
      LONG length = 0;
      code = system.call<api::KivExchangeNpaPrinter>(
          7, kDevice, reinterpret_cast<const BYTE*>(request.data()), 6, buffer, 16, &length);
      reply = toHexString(buffer, length);
      return ERROR_SUCCESS;
    });
    client.start();
    while (device_.output().find("printer: summary?", before) == std::string::npos) Sleep(5);
    device_.order("raw printer " + replies);
    client.join(INFINITE);
    return code;
  }

  platform::Program device_ =
      computer().start("netdev " + computer().address(20) + ",0200001A2B3C,1,12AB3456");
};

}  // namespace kiv
