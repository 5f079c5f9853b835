// From the calls of a program down to the wire of a printer, and back.

#include "platform/computer/Growth.h"
#include "tests/usb/UsbStory.h"

namespace kiv {
namespace {

class PrintStory : public UsbStory {
protected:
  void findDevices(Library& system) {
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
    EXPECT_EQ(taken(2), (Lines{parse(kRequestSerialNumber), parse(kEndReading)}));
    EXPECT_EQ(
        record("PrinterStore", 8193),
        "<Device>CpdPrinter</Device><DevicePath>\\\\?\\prn1</DevicePath><Handle>8193</Handle><Pid>66</Pid>"
        "<PortNumber>1</PortNumber><Portname>USB001</Portname><ReadPacketSize>4096</ReadPacketSize>"
        "<SerialNumber>AB12</SerialNumber><Transport>USB1</Transport><UsbName>UsbPrinter</UsbName>"
        "<Vid>4779</Vid><WritePacketSize>4096</WritePacketSize>");
    EXPECT_EQ(
        record("ScannerStore", 8593),
        "<Device>CpdScanner</Device><DevicePath>\\\\?\\scan1</DevicePath><Handle>8593</Handle><Pid>66</Pid>"
        "<PortNumber>1</PortNumber><Portname>USB001</Portname><ReadPacketSize>4096</ReadPacketSize>"
        "<SerialNumber>AB12</SerialNumber><Transport>USB1</Transport><UsbName>UsbScanner</UsbName>"
        "<Vid>4779</Vid><WritePacketSize>64</WritePacketSize>"
        "<Endpoint1DevicePathSuffix>\\0</Endpoint1DevicePathSuffix>"
        "<Endpoint1MaxPacketSize>64</Endpoint1MaxPacketSize><Endpoint1Type>BULK_OUT</Endpoint1Type>"
        "<Endpoint2DevicePathSuffix>\\1</Endpoint2DevicePathSuffix>"
        "<Endpoint2MaxPacketSize>4096</Endpoint2MaxPacketSize><Endpoint2Type>BULK_IN</Endpoint2Type>");
    EXPECT_EQ(record("HidStore", 8393),
              "<Device>CpdHid</Device><DevicePath>\\\\?\\hid1</DevicePath><Handle>8393</Handle><Pid>66</Pid>"
              "<PortNumber>1</PortNumber><Portname>USB001</Portname><ReadPacketSize>8</ReadPacketSize>"
              "<SerialNumber>AB12</SerialNumber><Transport>USB1</Transport><UsbName>UsbHid</UsbName>"
              "<Vid>4779</Vid><WritePacketSize>4096</WritePacketSize>");
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
    EXPECT_EQ(taken(0), Lines());
  }

  void print(Library& system) {
    std::string document(9992, 'A');
    document += parse("1B 2A 82 00 00 00 00 AC");
    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8193), 0);
    EXPECT_EQ(system.call<api::KivRegisterForNotificationsPrinter>(7, 8193, 1, onNotification), 0);
    EXPECT_EQ(system.print(8193, document), 0);
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8193), 0);
    EXPECT_TRUE(taken(7) ==
                Lines({parse(kStartJob), document.substr(0, 4096), document.substr(4096, 4096),
                       document.substr(8192), parse(kEndJob), parse(kIsPrinted), parse(kEndReading)}));
    Lines expected;
    for (const char* id :
         {"4 of 8193", "1 of 8193", "5 of 8193", "6 of 8193", "8 of 8193: 0c 00 ", "3 of 8193"})
      expected.push_back(std::string("notification 1 ") + id);
    EXPECT_EQ(take(), expected);
  }

  /// Asks the printer something, which must not take until the time is over.
  static void exchange(Library& system) {
    const std::string request = parse("A5 00 03 50 01 00");
    BYTE reply[16];
    LONG length = 0;
    ASSERT_EQ(system.call<api::KivExchangeNpaPrinter>(7, 8193, reinterpret_cast<const BYTE*>(request.data()),
                                                      6, reply, 16, &length),
              0);
    EXPECT_EQ(toHexString(reply, length), "a500044001002a");
  }
};

TEST_F(PrintStory, FindsTheThreeFunctionsOfADeviceAndPrints) {
  Library system;
  findDevices(system);
  print(system);
}

// Other copies of the transport come and go in the process of the system library.
TEST_F(PrintStory, BearsThatThePlugInIsLoadedByOthers) {
  set("Logger", "startLog", DWORD{1});
  Library system;
  for (int round = 0; round < 3; ++round) {
    HMODULE plugIn = LoadLibraryA("VR__usb1.dll");
    for (const char* name : {"TransportInitialize", "TransportUninitialize"})
      EXPECT_EQ(reinterpret_cast<int (*)()>(reinterpret_cast<void*>(GetProcAddress(plugIn, name)))(), 0);
    FreeLibrary(plugIn);
    EXPECT_EQ(GetModuleHandleA("VR__usb1.dll"), nullptr);
  }
  size_t before = log().size();
  findDevices(system);
  EXPECT_NE(log().find("KivDiscovery", before), std::string::npos);
  print(system);
}

TEST_F(PrintStory, LeavesNothingBehindWhenTheSystemIsUnloaded) {
  set("Logger", "startLog", DWORD{1});
  set("Logger", "All", DWORD{0});
  set("Logger", "Server", DWORD{2});
  set("Logger", "Clocktime_In_Header", DWORD{0});
  {
    Library system;
    findDevices(system);
  }
  constexpr long kWrite = 100;  // what the printer remembers of one
  platform::expectNoGrowth(
      [&] {
        size_t before = log().size();
        {
          Library system;
          EXPECT_EQ(system.call<api::KivSetClientInfo>(7, "a", "b"), 0);
          EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8193), 0);
          EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8193), 0);
        }
        EXPECT_EQ(GetModuleHandleA("VR__dude.dll"), nullptr);
        EXPECT_EQ(GetModuleHandleA("VR__usb1.dll"), nullptr);
        EXPECT_EQ(taken(1), Lines({parse(kEndReading)}));
        EXPECT_NE(log().find("-KivSetClientInfo() clientId=7 rc=0 key=a value=b\r\n", before),
                  std::string::npos);
      },
      kWrite);
}

TEST_F(PrintStory, HearsANoticeTogetherWithTheAnswer) {
  Library system;
  EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8193), 0);
  constexpr char kRequest[] = "A5 00 03 50 01 00", kWait[] = "A5 00 05 40 FF 80 00 00",
                 kReply[] = "A5 00 04 40 01 00 2A";
  const int rounds = getenv("TEST_LONG") ? 1000 : 100;
  for (const Lines& replies : {Lines{std::string(kWait) + " " + kReply}, Lines{kWait, kReply}}) {
    answer(kRequest, replies);
    for (int round = 0; round < rounds; ++round) exchange(system);
  }
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8193), 0);
}

TEST_F(PrintStory, PassesAlertsOnAlsoAfterACarelessClient) {
  constexpr char kRegister[] = "A5 00 05 50 E0 E1 03 01";
  answer(kRegister, {"A5 00 04 40 E0 E1 03"});
  Library system;
  EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
  taken(2);
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8193), 0);
    EXPECT_EQ(system.call<api::KivRegisterForAlertsPrinter>(7, 8193, 0x80000, onAlert), 0);
    EXPECT_EQ(taken(1), Lines{parse(kRegister)});
    if (round > 0) break;
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8193), 0);
    EXPECT_EQ(taken(1), Lines{parse(kEndReading)});
  }
  send(platform::kReplies, "01 02 A5 00 05 50 FF");
  send(platform::kReplies, "E1 01 00");
  EXPECT_EQ(take(1), Lines{"alert of 8193: a5 00 05 50 ff e1 01 00 "});
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8193), 0);
  EXPECT_EQ(take(), Lines());
}

TEST_F(PrintStory, FindsAnUnpluggedPrinterAgain) {
  platform::Computer::own().setClockSpeed(10);
  set("Logger", "startLog", DWORD{1});
  set("Logger", "Clocktime_In_Header", DWORD{0});
  set("Logger", "Usb1Transport", DWORD{0xFFFFFFFF});
  answer("A5 00 03 50 01 00", {"A5 00 04 40 01 00 2A"});
  const std::string lost = std::string("Usb1Transport") + std::string(14, ' ') +
                           "Usb1PrintAdapter::read:  Unable to find device on port USB001\r\n";
  auto waitUntilLost = [&](size_t before) {
    for (int i = 0; log().find(lost, before) == std::string::npos; ++i) {
      ASSERT_LT(i, 1000) << log().substr(before);
      Sleep(100);
    }
  };
  Library system;
  EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8193), 0);
  printer_.device.unplug();
  waitUntilLost(0);

  auto moved = platform::kAllInOne;
  moved.interfaces[0].path = "\\\\?\\prn1b";
  printer_.device.plug(moved);
  EXPECT_TRUE(printer_.device.waitForReader(platform::kReplies, platform::kSoon));
  exchange(system);

  size_t before = log().size();
  printer_.device.unplug();
  waitUntilLost(before);
  DWORD begin = GetTickCount();
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8193), 0);
  EXPECT_LT(GetTickCount() - begin, 3500u);
  EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
}

TEST_F(PrintStory, ServesOnlyTheModelsOfTheProduct) {
  set("USB1\\VidPidPairs", "1", std::string("<Vid>12AB</Vid><Pid>9999</Pid>"));
  auto search = [] {
    Library system;
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
  };
  search();
  for (auto [store, handle] : {std::pair("PrinterStore", 8193), {"ScannerStore", 8593}, {"HidStore", 8393}})
    EXPECT_EQ(record(store, handle), "");
  set("USB1\\VidPidPairs", "2", std::string("<Vid>0x12ab</Vid><Pid>0042</Pid>"));
  search();
  for (auto [store, handle] : {std::pair("PrinterStore", 8193), {"ScannerStore", 8593}, {"HidStore", 8393}})
    EXPECT_NE(record(store, handle), "") << store;
}

// The device is a program of its own, which also looks at what it gets.
TEST_F(KivFixture, PrintsOnTheSimulatedAllInOne) {
  platform::Program device = platform::Computer::own().start("allinone --family cpd --port 2");
  device.waitForOutput("plugged into port 2");
  {
    Library system;
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
    for (const char* title : {"first", "second"}) {
      EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8194), 0);
      EXPECT_EQ(system.print(8194, std::string(100000, 'A') + title + parse("1B 2A 82 00 00 00 00 AC")), 0);
      EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8194), 0);
    }
  }
  device.waitForOutput("printer: job 2: 100014 bytes");
  device.tell("quit");
  EXPECT_EQ(device.wait(), 0u) << device.output();
}

}  // namespace
}  // namespace kiv
