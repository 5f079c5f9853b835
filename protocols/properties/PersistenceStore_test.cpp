/*
 * Checks the device store from both sides: entries go in through its calls, and the registry key
 * beneath is read or spoilt directly. The singleton is destroyed after each test, so nothing that
 * it holds in memory carries over to the next.
 */
#include "protocols/properties/PersistenceStore.h"

#include <gmock/gmock.h>

#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "tests/kit/ProductFixture.h"

namespace kiv {
namespace {

class PersistenceStoreTest : public ProductFixture {
protected:
  // Derived destructors run first, so the store goes while the base fixture still stands.
  ~PersistenceStoreTest() override { PersistenceStore::destroyInstance(); }

  static std::string deviceOn(const char* port) {
    std::string text;
    setStringProperty(text, property::kPortname, port);
    return text;
  }

  PersistenceStore& store_ = PersistenceStore::getInstance();
};

TEST_F(PersistenceStoreTest, RemembersDevicesByTheirHandle) {
  std::string text;
  EXPECT_EQ(store_.getEntry("PrinterStore", 0x80000001, text), 1168);
  EXPECT_EQ(store_.deleteEntry("PrinterStore", 0x80000001), 2);
  EXPECT_EQ(store_.setEntry("PrinterStore", 0x80000001, deviceOn("USB001")), 0);
  EXPECT_EQ(store_.setEntry("PrinterStore", 0x80000001, deviceOn("USB002")), 0);
  EXPECT_EQ(store_.getEntry("PrinterStore", 0x80000001, text), 0);
  EXPECT_EQ(text, deviceOn("USB002"));
  // The value is named in unsigned decimal: 0x80000001 gives 2147483649, where a signed conversion
  // would give -2147483647.
  EXPECT_TRUE(RegistryKey(kRoot + "Shared\\PrinterStore").getValue("2147483649", text));
  EXPECT_EQ(store_.deleteEntry("PrinterStore", 0x80000001), 0);
  // Still 0, since the store now exists and only the entry is missing; the 2 above came before
  // there was a store.
  EXPECT_EQ(store_.deleteEntry("PrinterStore", 0x80000001), 0);
  EXPECT_EQ(store_.getEntry("PrinterStore", 0x80000001, text), 1168);
}

TEST_F(PersistenceStoreTest, FindsThePortInAnyCase) {
  std::string text;
  EXPECT_EQ(store_.findByPortname("PrinterStore", "usb001", text), 1796);
  store_.setEntry("PrinterStore", 1, "<Device>CpdPrinter</Device>");
  store_.setEntry("PrinterStore", 2, deviceOn("USB001"));
  // A number where a text belongs makes entry 3 unreadable. The search for USB001 ends at entry 2,
  // before it; the one for USB004 meets it.
  RegistryKey(kRoot + "Shared\\PrinterStore").setValue("3", 5);
  store_.setEntry("PrinterStore", 4, deviceOn("USB004"));

  EXPECT_EQ(store_.findByPortname("PrinterStore", "usb001", text), 0);
  EXPECT_EQ(text, deviceOn("USB001"));
  EXPECT_EQ(store_.findByPortname("PrinterStore", "USB004", text), 1359) << "behind an unreadable entry";

  std::vector<std::string> all;
  EXPECT_EQ(store_.getEntries("PrinterStore", all), 0);
  EXPECT_THAT(all,
              testing::ElementsAre("<Device>CpdPrinter</Device>", deviceOn("USB001"), deviceOn("USB004")));
}

}  // namespace
}  // namespace kiv
