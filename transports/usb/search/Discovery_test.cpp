#include <gmock/gmock.h>

#include "transports/usb/UsbFixture.h"

namespace kiv {
namespace {

using platform::kAllInOne;
using platform::UsbClass;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

const std::string kPrinterText =
    "<Device>CpdPrinter</Device><DevicePath>\\\\?\\prn1</DevicePath><Handle>8193</Handle><Pid>66</Pid>"
    "<PortNumber>1</PortNumber><Portname>USB001</Portname><ReadPacketSize>4096</ReadPacketSize>"
    "<SerialNumber>AB12</SerialNumber><Transport>USB1</Transport><UsbName>UsbPrinter</UsbName><Vid>4779</Vid>"
    "<WritePacketSize>4096</WritePacketSize>";
const std::string kScannerText =
    "<Device>CpdScanner</Device><DevicePath>\\\\?\\scan1</DevicePath><Handle>8593</Handle><Pid>66</Pid>"
    "<PortNumber>1</PortNumber><Portname>USB001</Portname><ReadPacketSize>4096</ReadPacketSize>"
    "<SerialNumber>AB12</SerialNumber><Transport>USB1</Transport><UsbName>UsbScanner</UsbName><Vid>4779</Vid>"
    "<WritePacketSize>64</WritePacketSize><Endpoint1DevicePathSuffix>\\0</Endpoint1DevicePathSuffix>"
    "<Endpoint1MaxPacketSize>64</Endpoint1MaxPacketSize><Endpoint1Type>BULK_OUT</Endpoint1Type>"
    "<Endpoint2DevicePathSuffix>\\1</Endpoint2DevicePathSuffix>"
    "<Endpoint2MaxPacketSize>4096</Endpoint2MaxPacketSize><Endpoint2Type>BULK_IN</Endpoint2Type>";
const std::string kHidText =
    "<Device>CpdHid</Device><DevicePath>\\\\?\\hid1</DevicePath><Handle>8393</Handle><Pid>66</Pid>"
    "<PortNumber>1</PortNumber><Portname>USB001</Portname><ReadPacketSize>8</ReadPacketSize>"
    "<SerialNumber>AB12</SerialNumber><Transport>USB1</Transport><UsbName>UsbHid</UsbName><Vid>4779</Vid>"
    "<WritePacketSize>4096</WritePacketSize>";

class DiscoveryTest : public UsbFixture {
protected:
  /// The printer alone, on that port.
  static platform::UsbDescription printer(DWORD port, const std::string& id = "CMD:CPDNPA00;") {
    return {.vendor = 0x12AB,
            .product = static_cast<uint16_t>(port),
            .serialNumber = "",
            .port = port,
            .interfaces = {{.kind = UsbClass::kPrinter, .text = id}}};
  }
  static std::vector<DWORD> handles(const Texts& devices) {
    std::vector<DWORD> handles;
    for (const std::string& device : devices) handles.push_back(UsbDevice(device).getHandle());
    return handles;
  }
  /// As the system library does.
  static void store(const std::string& printerText) {
    PersistenceStore::getInstance().setEntry("PrinterStore", UsbDevice(printerText).getHandle(), printerText);
  }
};

TEST_F(DiscoveryTest, PutsTheInterfacesOfOneDeviceTogether) {
  EXPECT_THAT(search(), IsEmpty());
  device_.plug(kAllInOne);
  EXPECT_THAT(search(), UnorderedElementsAre(kPrinterText, kScannerText, kHidText));
}

TEST_F(DiscoveryTest, SearchesForOneFamilyBesideTheStoredPrinter) {
  device_.plug(kAllInOne);
  const std::string cpdHid = "<Device>CpdHid</Device>", cpdScanner = "<Device>CpdScanner</Device>";
  EXPECT_THAT(search(cpdHid), IsEmpty());
  EXPECT_THAT(search(cpdScanner), IsEmpty());
  store(kPrinterText);
  EXPECT_THAT(search(cpdHid), ElementsAre(kHidText));
  std::string scannerAlone = kScannerText;
  const std::string size = "<WritePacketSize>64<";
  scannerAlone.replace(scannerAlone.find(size), size.size(), "<WritePacketSize>4096<");
  EXPECT_THAT(search(cpdScanner), ElementsAre(scannerAlone));
  EXPECT_THAT(search("<Device>CpdPrinter</Device>"), ElementsAre(kPrinterText));
  EXPECT_THAT(search("<Device>Fax</Device>"), IsEmpty());

  EXPECT_THAT(search(cpdHid + "<Vid>4779</Vid><Pid>67</Pid>"), IsEmpty());
  EXPECT_THAT(search(cpdHid + "<Vid>4780</Vid>"), ElementsAre(kHidText)) << "one id is no filter";
  EXPECT_THAT(search(cpdHid + "<SerialNumber>AB13</SerialNumber>"), IsEmpty());
}

TEST_F(DiscoveryTest, GivesAScannerWithOtherPipesToNobody) {
  platform::UsbDescription odd = kAllInOne;
  odd.interfaces[1].pipes = {{0x02}, {0x81}, {0x83}};
  device_.plug(odd);
  EXPECT_THAT(search(), UnorderedElementsAre(kPrinterText, kScannerText, kHidText)) << "its text names two";
  odd.interfaces[1].text = "";
  device_.plug(odd);
  EXPECT_THAT(search(), ElementsAre(kPrinterText));
}

/// The pipes that one scanner names must not decide about the next.
TEST_F(DiscoveryTest, FiltersEachScannerByItsOwnText) {
  device_.plug(kAllInOne);
  platform::UsbDescription silent = kAllInOne;
  silent.product = 0x0043;
  silent.port = 2;
  silent.interfaces = {{.kind = UsbClass::kPrinter, .text = "CMD:CPDNPA00;"},
                       {.kind = UsbClass::kScanner, .pipes = {{0x04}, {0x85}}},
                       {.kind = UsbClass::kPanel}};
  platform::UsbDevice second;
  second.plug(silent);
  EXPECT_THAT(handles(search()), UnorderedElementsAre(8193, 8593, 8393, 8194, 8594, 8394));
}

TEST_F(DiscoveryTest, FindsBpdDevices) {
  for (const char* name : {"USB1CpdPrinter", "USB1CpdScanner", "USB1CpdHid"}) support(name, false);
  support("USB1bpdscanner");
  set("Usb1\\Settings", "Usb1DevelopmentBpdSerialNumber", std::string("AB12"));
  platform::UsbDescription bpd = kAllInOne;
  bpd.interfaces = {{.kind = UsbClass::kPrinter, .text = "MFG:Vorn;"},
                    {.kind = UsbClass::kScanner, .pipes = {{0x02}, {0x81, 512}, {0x83, 8, true}}}};
  device_.plug(bpd);
  const Texts found = search();
  ASSERT_THAT(handles(found), ElementsAre(8193, 8593));
  const UsbDevice scanner(found[1]);
  EXPECT_EQ(scanner.getDevice(), "BpdScanner");
  EXPECT_EQ(scanner.getReadPacketSize(), 512u);
  EXPECT_EQ(scanner.getReadPacketSize2(), 8u);
  store(found[0]);
  EXPECT_THAT(search("<Device>BpdScanner</Device>"), ElementsAre(found[1]));
}

TEST_F(DiscoveryTest, FindsPrintersByTheirPort) {
  std::vector<std::unique_ptr<platform::UsbDevice>> printers;
  for (DWORD port : {0, 2, 200, 1700}) {
    printers.push_back(std::make_unique<platform::UsbDevice>());
    printers.back()->plug(printer(port));
  }
  const Texts found = search();
  EXPECT_THAT(handles(found), UnorderedElementsAre(0x2002, 0x20C8, 0x26A4));
  for (const std::string& text : found) {
    const UsbDevice device(text);
    EXPECT_EQ(device.getPortname(), device.getPortNumber() == 2 ? "USB002" : "USB000");
  }
  EXPECT_THAT(handles(search("<Portname>USB002</Portname>")), ElementsAre(0x2002));
}

TEST_F(DiscoveryTest, LeavesOutPrintersThatDoNotTellWhatTheyAre) {
  set("Usb1\\Settings", "Usb1DevelopmentCpdSerialNumber", std::string());
  platform::UsbDescription mute = printer(1);
  mute.interfaces[0].control = [](DWORD, std::string_view) { return std::nullopt; };
  device_.plug(mute);
  EXPECT_THAT(search(), IsEmpty());
}

using DiscoveryTestOn98 = DiscoveryTest;
TEST_F(DiscoveryTestOn98, FindsScannersByTheirNumber) {
  device_.plug(kAllInOne);
  EXPECT_THAT(search(), ElementsAre(kPrinterText)) << "the driver's numbers are the only names";
  platform::UsbDescription numbered = kAllInOne;
  numbered.interfaces[1].path = "";
  device_.plug(numbered);
  const Texts found = search();
  ASSERT_THAT(handles(found), UnorderedElementsAre(8193, 8593, 8393));
  EXPECT_THAT(found, testing::Contains(testing::HasSubstr("<DevicePath>\\\\.\\Usbscan1</DevicePath>")));
}

/// What the product serves: the lists, and which of the all-in-one's functions are found.
TEST_F(DiscoveryTest, ServesWhatTheListsAllow) {
  device_.plug(kAllInOne);
  const struct {
    const char *vid, *pair;
    std::vector<std::string> found;
  } cases[] = {
      {"", "<Vid>12AB</Vid><Pid>9999</Pid>", {}},
      {"", "<Vid>0x12ab</Vid><Pid>0042</Pid>", {kPrinterText, kScannerText, kHidText}},
      {"<Vid>12AB</Vid>", "", {kPrinterText, kScannerText, kHidText}},
      // Scanners ignore the vendors. Without its scanner, the panel is not joined either.
      {"<Vid>12AB</Vid>", "<Vid>1</Vid><Pid>1</Pid>", {kPrinterText}},
      {"<Vid>12AC</Vid>", "", {}},
      {"12AB", "<Vid>12AB</Vid>", {kPrinterText, kScannerText, kHidText}},  // nothing that can be read
  };
  for (auto& each : cases) {
    set("USB1\\Vids", "1", std::string(each.vid));
    set("USB1\\VidPidPairs", "any", std::string(each.pair));
    Usb1AuthorizationManager::getInstance().update();
    EXPECT_THAT(search(), testing::UnorderedElementsAreArray(each.found)) << each.vid << " " << each.pair;
  }
}

TEST_F(DiscoveryTest, HasSwitchesForBpdPrinters) {
  using namespace std::string_literals;
  set("USB1\\VidPidPairs", "1", "<Vid>12AB</Vid><Pid>42</Pid>"s);
  Usb1AuthorizationManager& filters = Usb1AuthorizationManager::getInstance();
  filters.update();
  UsbPrinter ours, foreign, other;
  for (UsbPrinter* printer : {&ours, &foreign, &other}) {
    printer->setDevice("BpdPrinter");
    printer->setVid(0x12AB);
    printer->setPid(0x42);
  }
  ours.setDeviceId("\0\x0BMFG:Vorn;"s);
  foreign.setDeviceId("\0\x0EMFG:Quenlor;"s);
  other.setPid(0x43);
  auto served = [&] {
    return std::vector<bool>{filters.doAuthorize(ours), filters.doAuthorize(foreign),
                             filters.doAuthorize(other)};
  };
  EXPECT_THAT(served(), ElementsAre(true, true, false));
  set("Filters", "Oem", DWORD{1});
  EXPECT_THAT(served(), ElementsAre(true, false, false));
  set("Filters", "Filtering", DWORD{0});
  EXPECT_THAT(served(), ElementsAre(true, true, true));
}

/// A search, and what happens in the middle of it.
class SlowDiscoverer : public UsbDiscoverer {
public:
  explicit SlowDiscoverer(std::function<void()> step)
      : UsbDiscoverer("SlowDiscoverer", {"Slow"}), step_(std::move(step)) {}

private:
  std::vector<UsbDevice> enumerate(const std::string&) override { return step_(), std::vector<UsbDevice>(); }

  const std::function<void()> step_;
  const Usb1DiscovererManager::Place place_{*this};
};

TEST_F(DiscoveryTest, RefusesASecondSearch) {
  device_.plug(kAllInOne);
  search();
  int second = 0;
  DWORD lost = 1;
  std::string path;
  SlowDiscoverer slow([&] {
    UsbDevices& devices = UsbDevices::getInstance();
    devices.emptyList();
    second = Usb1DiscovererManager::getInstance().doDiscover("");
    path = devices.get(8593)->getDevicePath();
    lost = devices.get(8594)->getHandle();
  });
  EXPECT_THAT(search("<Device>Slow</Device>"), IsEmpty());
  EXPECT_EQ(second, 170);
  EXPECT_EQ(path, "\\\\?\\scan1") << "a device can be opened while somebody searches";
  EXPECT_EQ(lost, 0u);
}

TEST_F(DiscoveryTest, GoesOnWhenADiscovererFails) {
  SlowDiscoverer broken([] { throw Win32Exception("broken", 5); });
  finders_.reset();
  finders_ = std::make_unique<Finders>();
  device_.plug(kAllInOne);
  EXPECT_THAT(search(), testing::SizeIs(3));
}

TEST_F(DiscoveryTest, KnowsWhereADeviceIsNow) {
  UsbDevices& devices = UsbDevices::getInstance();
  EXPECT_EQ(devices.get(8193)->getHandle(), 0u);
  device_.plug(kAllInOne);
  EXPECT_EQ(devices.get(8193)->getDevicePath(), "\\\\?\\prn1");

  // Moved to another port, it has a record for each of them until the next search for everything.
  platform::UsbDescription moved = kAllInOne;
  moved.port = 2;
  moved.interfaces[0].path = "\\\\?\\prn2";
  device_.plug(moved);
  search("<Device>CpdPrinter</Device>");
  EXPECT_EQ(devices.get(8193)->getDevicePath(), "\\\\?\\prn1");
  EXPECT_EQ(devices.get(8194)->getDevicePath(), "\\\\?\\prn2");

  device_.unplug();
  devices.remove(8194);
  EXPECT_EQ(devices.get(8194)->getHandle(), 0u);
}

}  // namespace
}  // namespace kiv
