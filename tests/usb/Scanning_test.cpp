// From a scanner's wire up to the functions of a program.

#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"
#include "tests/usb/KivFixture.h"
#include "transports/usb/PlayedPrinter.h"

namespace kiv {
namespace {

class ScanStory : public KivFixture {
protected:
  static int onData(LONG clientId, LONG value, DWORD handle, DWORD kind, const BYTE* data, DWORD size) {
    EXPECT_EQ(std::tuple(clientId, value, handle, kind), std::tuple(7, 0, 8593u, 1u));
    received_.change([&](Lines& blocks) { blocks.emplace_back(reinterpret_cast<const char*>(data), size); });
    hasReceived_.set();
    return 0;
  }

  static inline Guarded<Lines> received_;
  static inline Event hasReceived_{false};
  PlayedPrinter printer_;
};

TEST_F(ScanStory, ScansInLargePiecesHoweverTheyCome) {
  set("Settings", "TraceScanData", DWORD{1});
  set("Usb1\\Settings", "Usb1DevelopmentCpdSerialNumber", std::string("AB12"));
  Library system;
  EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
  ASSERT_EQ(system.call<api::KivOpenScanner>(7, 8593), 0);
  EXPECT_EQ(system.call<api::KivRegisterForAsyncDataScanner>(7, 8593, 1, onData), 0);
  std::string request;
  Thread scanner([&](ThreadRun&) {
    if (auto taken = printer_.device.take(platform::kScanRequests, platform::kSoon)) request = taken->bytes;
    return ERROR_SUCCESS;
  });
  scanner.start();
  EXPECT_EQ(system.call<api::KivStartJobScanner>(7, 8593, ""), 0);
  scanner.join(INFINITE);
  EXPECT_EQ(request, parse("1B 53 47 00 00 00 00 00"));

  for (std::string transfer : {"1B 73 64 04 00 00 00 00 AA BB", "", "CC DD 1B 73 64 02 00",
                               "00 00 00 EE FF 1B 53 53 00 00 00 00 00"})
    printer_.device.send(platform::kImage, parse(transfer));
  while (received_.get().size() < 2) ASSERT_TRUE(hasReceived_.wait(60000));
  EXPECT_EQ(received_.get(),
            (Lines{parse("1B 73 64 04 00 00 00 00 AA BB CC DD 1B 73 64 02 00 00 00 00 EE FF"),
                   parse("1B 53 53 00 00 00 00 00")}));
  EXPECT_EQ(system.call<api::KivEndJobScanner>(7, 8593), 0);
  EXPECT_EQ(system.call<api::KivCloseScanner>(7, 8593), 0);
  EXPECT_EQ(platform::Computer::own().read("C:\\USB001.raw"), parse("AA BB CC DD EE FF"));
}

}  // namespace
}  // namespace kiv
