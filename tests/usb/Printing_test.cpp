// From the calls of a program down to the wire of a printer, and back.

#include "platform/computer/Growth.h"
#include "tests/usb/KivFixture.h"
#include "transports/usb/PlayedPrinter.h"

namespace kiv {
namespace {

constexpr char kRequestSerialNumber[] = "A5 00 07 50 E0 81 00 02 00 16";
constexpr char kStartJob[] = "A5 00 06 50 05 00 00 00 00";
constexpr char kEndJob[] = "A5 00 06 50 05 01 00 00 07";
constexpr char kIsPrinted[] = "A5 00 08 50 05 02 00 00 00 00 01";
constexpr char kEndReading[] = "A5 00 0C 50 03 04 'ReadBreak'";

class UsbStory : public KivFixture {
protected:
  UsbStory() {
    answer(kRequestSerialNumber, "A5 00 0E 50 E0 81 00 02 00 16 06 'AB12  '");
    answer(kStartJob, "A5 00 06 40 05 00 00 00 07");
    answer(kEndJob, "A5 00 03 40 05 01");
    answer(kIsPrinted, "A5 00 17 40 05 02 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00");
    told.set({});
  }

  static int onNotification(DWORD handle, DWORD category, DWORD id, const BYTE*, DWORD, LONG clientId) {
    EXPECT_EQ(handle, 8193u);
    EXPECT_EQ(category, 1u);
    EXPECT_EQ(clientId, 7);
    told.change([&](auto& ids) { ids.push_back(id); });
    return 0;
  }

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
    LONG written = 0;
    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8193), 0);
    EXPECT_EQ(system.call<api::KivRegisterForNotificationsPrinter>(7, 8193, 1, onNotification), 0);
    EXPECT_EQ(system.call<api::KivStartJobPrinter>(7, 8193, 12, "queue", "host", "document", "user"), 0);
    EXPECT_EQ(system.call<api::KivWritePrinter>(7, 8193, reinterpret_cast<const BYTE*>(document.data()),
                                                10000, &written),
              0);
    EXPECT_EQ(written, 10000);
    EXPECT_EQ(system.call<api::KivEndJobPrinter>(7, 8193), 0);
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8193), 0);
    EXPECT_TRUE(taken(7) ==
                Lines({parse(kStartJob), document.substr(0, 4096), document.substr(4096, 4096),
                       document.substr(8192), parse(kEndJob), parse(kIsPrinted), parse(kEndReading)}));
    EXPECT_EQ(told.get(), (std::vector<DWORD>{4, 1, 5, 6, 8, 3}));
  }

  void answer(const char* request, const char* reply) { printer_.answer(parse(request), parse(reply)); }
  /// What the printer got since the last time, once there is so much; each write in an open of its own.
  Lines taken(size_t count) {
    Lines bytes;
    auto writes = printer_.waitForWrites(seen_ + count);
    for (; seen_ < writes.size(); ++seen_) {
      EXPECT_TRUE(seen_ == 0 || writes[seen_].handle != writes[seen_ - 1].handle);
      bytes.push_back(writes[seen_].bytes);
    }
    return bytes;
  }

  static inline Guarded<std::vector<DWORD>> told;
  PlayedPrinter printer_;
  size_t seen_ = 0;
};

TEST_F(UsbStory, FindsTheThreeFunctionsOfADeviceAndPrints) {
  Library system;
  findDevices(system);
  print(system);
}

// Other copies of the transport come and go in the process of the system library.
TEST_F(UsbStory, BearsThatThePlugInIsLoadedByOthers) {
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

TEST_F(UsbStory, LeavesNothingBehindWhenTheSystemIsUnloaded) {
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

// The device is a program of its own, which also looks at what it gets.
TEST_F(KivFixture, PrintsOnTheSimulatedAllInOne) {
  platform::Program device = platform::Computer::own().start("allinone --family cpd --port 2");
  device.waitForOutput("plugged into port 2");
  {
    Library system;
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
    for (const char* title : {"first", "second"}) {
      EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8194), 0);
      EXPECT_EQ(system.call<api::KivStartJobPrinter>(7, 8194, 12, "queue", "host", title, "user"), 0);
      std::string document = std::string(100000, 'A') + title + parse("1B 2A 82 00 00 00 00 AC");
      LONG written = 0;
      EXPECT_EQ(system.call<api::KivWritePrinter>(7, 8194, reinterpret_cast<const BYTE*>(document.data()),
                                                  static_cast<LONG>(document.size()), &written),
                0);
      EXPECT_EQ(written, static_cast<LONG>(document.size()));
      EXPECT_EQ(system.call<api::KivEndJobPrinter>(7, 8194), 0);
      EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8194), 0);
    }
  }
  device.waitForOutput("printer: job 2: 100014 bytes");
  device.tell("quit");
  EXPECT_EQ(device.wait(), 0u) << device.output();
}

}  // namespace
}  // namespace kiv
