#include "transports/usb/connections/Usb1StackFactory.h"

#include "framework/devices/ConnectionOwner.h"
#include "protocols/properties/TagMap.h"
#include "transports/usb/UsbFixture.h"
#include "transports/usb/connections/Usb1ConnectionKinds.h"

namespace kiv {
namespace {

class Owner : public ConnectionOwner {
  void doSetProperties(const std::string&) override {}
  int doUpdate() override { return ERROR_SUCCESS; }
};

class Usb1StackFactoryTest : public UsbFixture {
protected:
  Usb1StackFactoryTest() { UsbDevices::getInstance().update(text_); }

  /// The text of a device that is there, with one value changed; null takes it out.
  std::string change(const char* tag, const char* value) const {
    TagMap values(text_);
    if (value)
      values.replaceValue(tag, value);
    else
      values.removeValue(tag);
    return values.toString();
  }
  std::string make(const Usb1ConnectionKind& kind, const std::string& text, bool isForced = false) {
    Usb1StackFactory factory(kind);
    Connectable* connection =
        isForced ? factory.doForceMake(&owner_, kind.name, text) : factory.doMake(&owner_, kind.name, text);
    std::string name = connection->name();
    if (name != "null") factory.doUnmake(connection);
    return name;
  }

  const std::string text_ =
      "<Device>BpdPrinter</Device><Handle>8193</Handle><PortNumber>1</PortNumber><Transport>USB1</Transport>"
      "<ReadPacketSize>4096</ReadPacketSize><ReadPacketSize2>64</ReadPacketSize2>"
      "<WritePacketSize>4096</WritePacketSize>";
  Owner owner_;
};

TEST_F(Usb1StackFactoryTest, MakesNothingFromAnUnsoundText) {
  const struct {
    const char* tag;
    const char* value;
    bool isPrinter, isForced, isScanner;  // which connections can be made all the same
  } kCases[] = {
      {"Device", "BpdPrinter", true, true, true},      {"Transport", "ZEZ1", false, false, false},
      {"WritePacketSize", "0", false, false, false},   {"ReadPacketSize", nullptr, false, false, false},
      {"ReadPacketSize2", nullptr, true, true, false}, {"Handle", nullptr, false, true, false},
      {"Handle", "8194", false, true, false},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(std::string(test.tag) + " " + (test.value ? test.value : "is missing"));
    const std::string text = change(test.tag, test.value);
    EXPECT_EQ(make(kPrinterNpaBidi, text), test.isPrinter ? "printernpaBidi" : "null");
    EXPECT_EQ(make(kPrinterNpaBidi, text, true), test.isForced ? "printernpaBidi" : "null");
    EXPECT_EQ(make(kBpdScannerBidi, text), test.isScanner ? "scannerbidi" : "null");
    EXPECT_EQ(make(kBpdScannerBidi, text, true), "null");
    UsbDevices::getInstance().update(text_);  // a search for an unknown device has emptied the list
  }
}

TEST_F(Usb1StackFactoryTest, ShowsOnlyASessionToItsOwner) {
  make(kHidAlert, text_);
  EXPECT_EQ(owner_.getSide(0), nullptr);
  Usb1StackFactory factory(kCpdScannerBidi);
  Connectable* session = factory.doMake(&owner_, kCpdScannerBidi.name, text_);
  EXPECT_EQ(owner_.getSide(0), session);
  EXPECT_EQ(session->getSide(0), &owner_);
  factory.doUnmake(session);
}

}  // namespace
}  // namespace kiv
