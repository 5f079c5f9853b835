#include "transports/usb/search/UsbDevice.h"

#include <gmock/gmock.h>

#include "framework/base/StringBuilder.h"
#include "platform/devices/usb/TestDevice.h"
#include "protocols/properties/PersistenceStore.h"
#include "tests/kit/ProductFixture.h"
#include "transports/usb/search/UsbHid.h"
#include "transports/usb/search/UsbPrinter.h"
#include "transports/usb/search/UsbScanner.h"

namespace kiv {
namespace {

using UsbDeviceTest = ProductFixture;

TEST_F(UsbDeviceTest, TravelsAsPropertyText) {
  UsbDevice device;
  EXPECT_EQ(
      device.getProperties(),
      "<Device></Device><DevicePath></DevicePath><Handle>0</Handle><Pid>0</Pid><PortNumber>0</PortNumber>"
      "<Portname>USB000</Portname><ReadPacketSize>0</ReadPacketSize><SerialNumber></SerialNumber>"
      "<Transport>USB1</Transport><UsbName>UsbDevice</UsbName><Vid>0</Vid>"
      "<WritePacketSize>4096</WritePacketSize>");
  device.setDevice("BpdScanner");
  device.setVid(0x12AB);
  device.setReadPacketSize2(8);
  device.addEndpoint({UsbEndpoint::kBulkOut, 64, "\\0", 2});
  device.addEndpoint({UsbEndpoint::kBulkIn, 512, "\\1", 0x81});
  device.addEndpoint({UsbEndpoint::kBulkIn, 64, "\\1", 0x81});
  device.addEndpoint({UsbEndpoint::kBulkIn, 32, "\\2", 0x82});
  device.addEndpoint({UsbEndpoint::kControl, 8, "\\3", 3});
  ASSERT_EQ(device.endpoints().size(), 4u) << "no pipe twice";

  UsbDevice same(device.getProperties());
  EXPECT_EQ(same.getVid(), 0x12ABu);
  EXPECT_EQ(same.getReadPacketSize2(), 8u);
  ASSERT_EQ(same.endpoints().size(), 2u) << "without their addresses, pipes of one type are the same";
  EXPECT_EQ(same.endpoints()[1].getProperties(2),
            "<Endpoint3DevicePathSuffix>\\1</Endpoint3DevicePathSuffix>"
            "<Endpoint3MaxPacketSize>512</Endpoint3MaxPacketSize><Endpoint3Type>BULK_IN</Endpoint3Type>");
  EXPECT_EQ(UsbNullDevice().getProperties(), "");
}

TEST_F(UsbDeviceTest, NamesPortsBelow128) {
  UsbDevice device;
  const std::pair<DWORD, const char*> names[] = {
      {7, "USB007"}, {42, "USB042"}, {127, "USB127"}, {128, "USB127"}};
  for (auto& [number, name] : names) {
    device.setPortnameFromNumber(number);
    EXPECT_EQ(device.getPortname(), name);
  }
}

TEST_F(UsbDeviceTest, TellsPrintersByTheir1284Id) {
  using namespace std::string_literals;
  const std::pair<std::string, const char*> ids[] = {{"\0\x18MFG:Vorn;CMD:CPDNPA00;"s, "CpdPrinter"},
                                                     {"\1\x18MFG:Vorn;CMD:cpdnpa00;"s, "CpdPrinter"},
                                                     {"\0\x18MFG:Vorn;\0CPDNPA00;"s, "BpdPrinter"},
                                                     {"\0\7MFG:V"s, "BpdPrinter"},
                                                     {"", "BpdPrinter"}};
  for (auto& [id, family] : ids) EXPECT_EQ(UsbPrinter::getFamily(id), family) << id;
}

TEST_F(UsbDeviceTest, FindsIdsInTheInstanceId) {
  const std::pair<const char*, WORD> ids[] = {{"USB\\VID_12AB&PID_0042\\AB12", 0x12AB},
                                              {"usb\\vid_12ab", 0x12AB},
                                              {"USB\\VID_12A", 0x12A},
                                              {"USB\\VID_12", 0},
                                              {"USB\\PID_0042", 0}};
  for (auto& [text, vid] : ids) EXPECT_EQ(UsbPrinter::parseVid(text), vid) << text;
  EXPECT_EQ(UsbPrinter::parsePid(ids[0].first), 0x42);
}

TEST_F(UsbDeviceTest, AsksTheInterfaces) {
  platform::UsbDevice device;
  device.plug(platform::kAllInOne);
  EXPECT_TRUE(UsbPrinter::isCpdDeviceId(UsbPrinter::readDeviceId("\\\\?\\prn1")));
  EXPECT_EQ(UsbPrinter::readDeviceId("\\\\?\\prn2"), "");
  EXPECT_EQ(UsbPrinter::readDeviceId(""), "");

  EXPECT_EQ(UsbHid::readVendorId("\\\\?\\hid1"), 0x12ABu);
  EXPECT_EQ(UsbHid::readProductId("\\\\?\\hid1"), 0x42u);
  EXPECT_EQ(UsbHid::readInputReportLength("\\\\?\\hid1"), 8u);
  EXPECT_EQ(UsbHid::readSerialNumber("\\\\?\\hid1"), "AB12");
  EXPECT_EQ(UsbHid::readVendorId("\\\\?\\hid2"), 0u);
  EXPECT_EQ(UsbHid::readSerialNumber("\\\\?\\hid2"), "");

  EXPECT_EQ(UsbScanner::readVendorId("\\\\?\\scan1"), 0x12ABu);
  EXPECT_EQ(UsbScanner::readProductId("\\\\?\\scan1"), 0x42u);
  EXPECT_EQ(UsbScanner::getSerialNumber("\\\\?\\scan1"), "AB12");
  EXPECT_EQ(UsbScanner::getConfigurationText("\\\\?\\scan1"), "SCANIN=83 BI=81 BO=2;");
  EXPECT_EQ(UsbScanner::getConfigurationText("\\\\?\\scan2"), "");
}

TEST_F(UsbDeviceTest, TakesScannerPacketSizesFromItsPipes) {
  platform::UsbDevice device;
  platform::UsbDescription description = platform::kAllInOne;
  description.interfaces[1].pipes = {{0x02, 64}, {0x81, 512}, {0x83, 8, true}};
  device.plug(description);
  UsbBpdScanner bpd;
  bpd.assignEndpoints("\\\\?\\scan1");
  EXPECT_EQ(bpd.getWritePacketSize(), 64u);
  EXPECT_EQ(bpd.getReadPacketSize(), 512u);
  EXPECT_EQ(bpd.getReadPacketSize2(), 8u);
  ASSERT_EQ(bpd.endpoints().size(), 3u);
  EXPECT_EQ(bpd.endpoints()[2].type, UsbEndpoint::kInterrupt);
  EXPECT_EQ(bpd.endpoints()[2].address, 0x83u);
  UsbCpdScanner cpd;
  cpd.assignEndpoints("\\\\?\\scan1");
  EXPECT_EQ(cpd.getReadPacketSize2(), 0u);
}

/// What a scanner answers for its texts comes from outside.
TEST_F(UsbDeviceTest, ReadsNoTextBeyondItsDescriptor) {
  using namespace std::string_literals;
  const std::pair<std::string, std::string> answers[] = {
      {"\0\3A\0"s, ""}, {"\1\3A\0"s, ""}, {"\5\3A\0B\0"s, "A"}, {"\xFF\3A\0"s, "A"}, {""s, ""}};
  for (auto& [answer, text] : answers) {
    platform::UsbDescription description = platform::kAllInOne;
    description.interfaces[1].control = [&](DWORD code,
                                            std::string_view input) -> std::optional<std::string> {
      if (input.size() > 0 && input[0] == 3) return answer;
      return platform::answerControl(description, description.interfaces[1], code, input);
    };
    platform::UsbDevice device;
    device.plug(description);
    EXPECT_EQ(UsbScanner::getSerialNumber("\\\\?\\scan1"), text) << toHexString(answer.data(), answer.size());
  }
}

TEST_F(UsbDeviceTest, WritesNoSmallPacketsBecauseASettingSaysSo) {
  const std::pair<DWORD, DWORD> kSizes[] = {{0, 64}, {1, 64}, {512, 512}};
  for (auto [setting, size] : kSizes) {
    RegistryKey(kProduct + "Usb1\\Settings", true).setValue("Usb1WriteSize", setting);
    EXPECT_EQ(UsbPrinter().getWritePacketSize(), size);
  }
}

TEST_F(UsbDeviceTest, KnowsTheStoredSerialNumber) {
  UsbPrinter printer;
  printer.setHandle(8193);
  EXPECT_EQ(printer.getStoredSerialNumber(), "");
  PersistenceStore::getInstance().setEntry("PrinterStore", 8193, "<SerialNumber>AB12</SerialNumber>");
  EXPECT_EQ(printer.getStoredSerialNumber(), "AB12");
  PersistenceStore::destroyInstance();
}

}  // namespace
}  // namespace kiv
