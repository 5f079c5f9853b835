#include "transports/vud3/connections/Vud3ConnectionManager.h"

#include "framework/devices/TransportNames.h"
#include "transports/vud3/connections/PlayedDevice.h"
#include "transports/vud3/connections/Vud3VisitorManager.h"

namespace kiv {
namespace {

class Vud3ConnectionManagerTest : public ConnectionFixture {
protected:
  /// A place where somebody takes connections.
  struct Door {
    explicit Door(int last) : socket(DeviceSocket::listener({addressOf(last), 9100})) {}
    bool isUsed() { return static_cast<bool>(socket.accept()); }
    DeviceSocket socket;
  };
};

TEST_F(Vud3ConnectionManagerTest, SharesTheConnectionOfADevice) {
  const std::string printer = describe("CpdPrinter", 20, 18433), other = describe("CpdPrinter", 20, 18434);
  EXPECT_EQ(get(printer, "print")->name(), "null") << "nobody has it open";
  Connectable* first = get(printer, "bidi");
  EXPECT_EQ(first->name(), "CpdPrinterbidi");
  EXPECT_EQ(get(printer, "print"), first);
  EXPECT_NE(get(other, "bidi"), first) << "another record of the same address";
  EXPECT_TRUE(connections().hasConnection(printer, "bidi"));
  connections().doRelease(first);
  EXPECT_TRUE(connections().hasConnection(printer, "bidi"));
  connections().doRelease(first);
  EXPECT_FALSE(connections().hasConnection(printer, "bidi"));
  EXPECT_EQ(connections().findConnection(printer, "bidi")->name(), "null");
}

TEST_F(Vud3ConnectionManagerTest, HasNoneForDevicesWithoutAnAddress) {
  const std::string dhcp =
      "<Device>CpdPrinter</Device><IpAddress>3221225985</IpAddress><IpPort>9100</IpPort>";
  for (const std::string& text : {std::string("<Device>CpdPrinter</Device><IpAddress>1</IpAddress>"), dhcp})
    EXPECT_EQ(get(text, "bidi")->open(), 6) << text;
  EXPECT_EQ(get(describe("CpdHid", 20), "bidi")->name(), "null");
  EXPECT_EQ(Vud3ConnectionFactories::getInstance().makeConnectionKey("print", dhcp),
            "CpdPrintBidi_3221225985_9100");
  connections().doRelease(get("", "bidi"));
}

TEST_F(Vud3ConnectionManagerTest, FollowsADeviceToItsNewAddress) {
  platform::Computer::own().setClockSpeed(20);
  Door old(20), present(21);
  Connectable* connection = get(describe("CpdPrinter", 20, 18433), "bidi");
  EXPECT_EQ(connection->open(), 170);
  EXPECT_TRUE(old.isUsed());
  EXPECT_EQ(get(describe("CpdPrinter", 21, 18433), "bidi"), connection);
  EXPECT_EQ(connection->open(), 170);
  EXPECT_FALSE(old.isUsed());
  EXPECT_TRUE(present.isUsed());
  platform::Computer::own().setClockSpeed(1);
}

TEST_F(Vud3ConnectionManagerTest, GathersScanData) {
  Connectable* scanner = get(describe("CpdScanner", 20, 18433), "bidi");
  EXPECT_EQ(scanner->open(), 1) << "its panel is not in use";
  Data block("\x1Bsd" + std::string(997, 'x')), status("\x1BSS" + std::string(5, '\0')), other("\x1BSV");
  for (int i = 0; i < 131; ++i) scanner->doAccept(block);
  scanner->doAccept(other);
  EXPECT_EQ(takeReceived().size(), 1u);
  scanner->doAccept(block);
  EXPECT_EQ(takeReceived().size(), 1u);
  for (int i = 0; i < 68; ++i) scanner->doAccept(block);
  for (size_t count : {2, 1}) {
    Data copy(status);
    scanner->doAccept(copy);
    EXPECT_EQ(takeReceived().size(), count) << "the rest, and the status";
  }
}

TEST_F(Vud3ConnectionManagerTest, RefusesUnknownVisitors) {
  VisitorManager& visitors = Vud3VisitorManager::getInstance();
  Connectable* printer = get(describe("CpdPrinter", 20), "bidi");
  for (auto [name, result] : {std::pair("startScanVisitor", 1), {visitor::kCacheData, 1460}}) {
    platform::Computer::own().setClockSpeed(20);
    Visitor* visitor = visitors.doGet(name);
    visitor->setDevice(&device_);
    printer->doAccept(*visitor);
    EXPECT_EQ(visitor->getResult(), result);
    visitors.doRelease(visitor);
    platform::Computer::own().setClockSpeed(1);
  }
  Vud3VisitorManager::destroyInstance();
}

}  // namespace
}  // namespace kiv
