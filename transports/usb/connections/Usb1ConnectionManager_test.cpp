#include "transports/usb/connections/Usb1ConnectionManager.h"

#include <memory>
#include <vector>

#include "framework/devices/ConnectionOwner.h"
#include "tests/kit/ProductFixture.h"
#include "transports/usb/connections/Usb1ConnectionFactoryManager.h"
#include "transports/usb/search/Usb1DiscovererManager.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {
namespace {

/// Makes components that do nothing, and remembers for whom.
class Factory : public Usb1ConnectionFactory {
public:
  explicit Factory(const std::string& name) {
    setName(name);
    Usb1ConnectionFactoryManager::getInstance().addFactory(*this);
  }
  ~Factory() override {
    EXPECT_TRUE(connections.empty()) << "not given back";
    Usb1ConnectionFactoryManager::getInstance().removeFactory(*this);
  }
  Connectable* doMake(Connectable* owner, const std::string& name, const std::string& text) override {
    EXPECT_EQ(name, getName());
    lastText = text;
    auto& connection = connections.emplace_back(std::make_unique<Connectable>());
    connection->setName(name);
    connection->setSide(0, owner);
    return connection.get();
  }
  Connectable* doForceMake(Connectable* owner, const std::string& name, const std::string& text) override {
    return doMake(owner, name, text);
  }
  void doUnmake(Connectable* connection) override {
    EXPECT_EQ(std::erase_if(connections, [&](auto& ours) { return ours.get() == connection; }), 1u);
  }

  std::vector<std::unique_ptr<Connectable>> connections;
  std::string lastText;
};

class Owner : public ConnectionOwner {
public:
  void doSetProperties(const std::string& text) override { properties = text; }
  int doUpdate() override { return ++updates, 0; }

  std::string properties;
  int updates = 0;
};

std::string device(const std::string& family, DWORD handle, const std::string& path = "\\\\?\\prn1") {
  return "<Device>" + family + "</Device><DevicePath>" + path + "</DevicePath><Handle>" +
         std::to_string(handle) + "</Handle><SerialNumber>AB12</SerialNumber>";
}

class Usb1ConnectionManagerTest : public ProductFixture {
protected:
  ~Usb1ConnectionManagerTest() override {
    Usb1ConnectionManager::destroy();
    UsbDevices::destroyInstance();
    Usb1DiscovererManager::destroyInstance();
  }

  Connectable* get(Owner& owner, const std::string& text, const std::string& name) {
    return manager_.doGet(&owner, text, name);
  }

  Factory print_{"printerprint"}, bidi_{"printerbidi"}, wrapped_{"printernpaWrapPrint"};
  Usb1ConnectionManager& manager_ = Usb1ConnectionManager::getInstance();
  Owner owner_, other_;
  const std::string printer_ = device("CpdPrinter", 8193);
};

TEST_F(Usb1ConnectionManagerTest, SharesOneConnectionOfEachDevice) {
  Connectable* first = get(owner_, printer_, "print");
  Connectable* second = get(other_, printer_, "bidi");
  EXPECT_EQ(first, second);
  EXPECT_EQ(second->getSide(0), &other_);
  EXPECT_NE(get(owner_, device("CpdPrinter", 8194), "print"), first);
  manager_.doRelease(first);
  EXPECT_EQ(print_.connections.size(), 2u);
  manager_.doRelease(second);
  EXPECT_EQ(print_.connections.size(), 1u);
  // The other one is taken apart when the transport ends, although it is open.
  EXPECT_EQ(print_.connections[0]->open(), 0);
}

TEST_F(Usb1ConnectionManagerTest, HasOtherConnectionsForOtherFamilies) {
  Connectable* connection = get(owner_, device("BpdPrinter", 8193), "print");
  EXPECT_EQ(connection->name(), "printernpaWrapPrint");
  manager_.doRelease(connection);
  for (auto [family, name] : {std::pair("CpdPrinter", "cache"), {"CpdScanner", "print"}, {"", "print"}}) {
    Connectable* none = get(owner_, device(family, 8193), name);
    EXPECT_EQ(none->name(), "null");
    manager_.doRelease(none);
  }
}

TEST_F(Usb1ConnectionManagerTest, LeavesConnectionsToTheirOwnersWhenASearchAsks) {
  Connectable* connection = get(owner_, printer_, "print");
  EXPECT_EQ(manager_.forceGet(&other_, printer_, "bidi"), connection);
  EXPECT_EQ(connection->getSide(0), &owner_);
  manager_.doRelease(connection);
  manager_.doRelease(connection);
  EXPECT_TRUE(print_.connections.empty());
}

TEST_F(Usb1ConnectionManagerTest, DoesNotShareConnectionsOfDevicesWithoutHandle) {
  const std::string nameless = "<Device>CpdPrinter</Device>";
  Connectable* first = manager_.forceGet(&owner_, nameless, "bidi");
  Connectable* second = manager_.forceGet(&owner_, nameless, "bidi");
  EXPECT_NE(first, second);
  manager_.doRelease(first);
  manager_.doRelease(second);
  EXPECT_TRUE(bidi_.connections.empty());
}

TEST_F(Usb1ConnectionManagerTest, BringsTheOwnerUpToDateWhenItsDeviceHasMoved) {
  const std::string moved = device("CpdPrinter", 8193, "\\\\?\\prn2");
  UsbDevices::getInstance().update(moved);
  Connectable* connection = get(owner_, printer_, "print");
  EXPECT_EQ(owner_.updates, 1);
  EXPECT_EQ(UsbDevice(owner_.properties).getDevicePath(), "\\\\?\\prn2");
  EXPECT_EQ(print_.lastText, owner_.properties);
  manager_.doRelease(connection);
  manager_.doRelease(get(owner_, moved, "print"));
  EXPECT_EQ(owner_.updates, 1);
}

}  // namespace
}  // namespace kiv
