#include "framework/settings/LocalizedSettings.h"

#include <gmock/gmock.h>

#include "framework/log/CachedRegistryLong.h"
#include "framework/settings/Setting.h"
#include "tests/kit/ProductFixture.h"

namespace kiv {
namespace {

using testing::ElementsAre;

class LocalizedSettingsTest : public ProductFixture {
protected:
  static bool exists(const std::string& path) { return registryKeyExists(path, HKEY_LOCAL_MACHINE); }

  LocalizedSettings settings_;
};

TEST_F(LocalizedSettingsTest, CreatesWhatIsMissingWithItsDefault) {
  DWORD number = 0;
  std::string text;
  Data bytes("read:");
  EXPECT_TRUE(settings_.getLongDefault("Settings\\", "number", number, 5, kProductKey));
  EXPECT_TRUE(settings_.getStringDefault("Settings\\", "text", text, "USB1", kSharedKey));
  EXPECT_TRUE(settings_.getBinaryDefault("Settings\\", "bytes", bytes, Data("AB"), kProductKey));
  EXPECT_TRUE(settings_.getBinaryDefault("Settings\\", "bytes", bytes, Data("CD"), kProductKey));
  EXPECT_EQ(number, 5u);
  EXPECT_EQ(text, "USB1");
  EXPECT_TRUE(bytes.size() == 9 && bytes.beginsWith(Data("read:ABAB")));

  EXPECT_TRUE(settings_.setLong("Settings\\", "number", 6, kProductKey));
  EXPECT_TRUE(settings_.getLongDefault("Settings\\", "number", number, 5, kProductKey));
  EXPECT_EQ(number, 6u);
  EXPECT_TRUE(settings_.getString("Settings\\", "text", text, kSharedKey));
  EXPECT_EQ(text, "USB1");
}

// Everybody can write them.
TEST_F(LocalizedSettingsTest, SettingsCountUpToTenTimesTheirDefaults) {
  struct {
    DWORD value, otherwise, counts;
  } const kCases[] = {
      {10000, 1000, 10000}, {10001, 1000, 10000}, {~0u, 1000, 10000}, {~0u, 0, ~0u}, {1, 0, 1}, {0, 1, 0}};
  for (auto [value, otherwise, counts] : kCases) {
    settings_.setLong("Settings\\", "time", value, kProductKey);
    EXPECT_EQ(readSetting("time", otherwise), counts) << value;
  }
}

TEST_F(LocalizedSettingsTest, AnswersFailuresWithTheLastError) {
  DWORD number = 7;
  SetLastError(0);
  EXPECT_FALSE(settings_.getLong("Nowhere\\", "number", number, kProductKey));
  EXPECT_EQ(GetLastError(), 2u);
  settings_.setString("Settings\\", "text", "no number", kProductKey);
  EXPECT_FALSE(settings_.getLong("Settings\\", "text", number, kProductKey));
  EXPECT_EQ(GetLastError(), 234u);
  EXPECT_EQ(number, 7u);

  RegistryKey::recurseDeleteKey(kRoot);
  EXPECT_FALSE(settings_.getLongDefault("Settings\\", "number", number, 5, kProductKey));
  EXPECT_FALSE(exists(kRoot)) << "nothing is created where nothing is installed";
}

// Another module may ask for this one's objects before it initialises it.
TEST_F(LocalizedSettingsTest, FailsEveryReadWithoutLocalize) {
  Localize::destroyInstance();
  LocalizedSettings early;
  DWORD number = 7;
  std::string text;
  EXPECT_FALSE(early.isProductKeyPresent());
  EXPECT_FALSE(early.getLongDefault("Settings\\", "number", number, 5, kProductKey));
  EXPECT_FALSE(early.getString("Settings\\", "text", text, kProductKey));
  EXPECT_EQ(early.getNetworkTransport(text), 1168);
}

TEST_F(LocalizedSettingsTest, FindsTransportAndDevices) {
  std::string transport;
  EXPECT_EQ(settings_.getNetworkTransport(transport), 1168);
  auto install = [&](const char* name) {
    settings_.setString("Transports\\Network", name, "x.dll", kProductKey);
    settings_.getNetworkTransport(transport);
    return transport;
  };
  EXPECT_EQ(install("vud3"), "");
  EXPECT_EQ(install("ZEZ1"), "ZEZ1");
  settings_.deleteValue("Transports\\Network", "vud3", kProductKey);
  EXPECT_EQ(install("VUD3"), "VUD3");

  std::vector<std::string> devices;
  EXPECT_EQ(settings_.getSupportedDevices(devices, "cpd"), 1168);
  for (auto [name, supported] :
       {std::pair("CpdScanner", 1), {"BpdPrinter", 1}, {"CpdHid", 0}, {"cpdPrinter", 1}})
    settings_.setLong("Runtime\\SupportedDevices\\", name, supported, kProductKey);
  EXPECT_EQ(settings_.getSupportedDevices(devices, "cpd"), 0);
  EXPECT_THAT(devices, ElementsAre("Scanner", "Printer"));
}

TEST_F(LocalizedSettingsTest, RemovesTheLastProductWithAllThatIsShared) {
  settings_.setString("PrinterStore", "8193", "<Device>CpdPrinter</Device>", kSharedKey);
  settings_.setLong("Software\\x", "number", 1, kSharedKey);
  RegistryKey("Software\\VornInkJet\\Kiv\\Local\\vrka", true);
  EXPECT_FALSE(settings_.deleteProductKeys()) << "another product is left";
  EXPECT_FALSE(exists(kProduct));
  EXPECT_TRUE(exists("Software\\VornInkJet\\Kiv\\Shared\\PrinterStore"));

  RegistryKey::recurseDeleteKey("Software\\VornInkJet\\Kiv\\Local\\vrka");
  EXPECT_TRUE(settings_.deleteProductKeys());
  EXPECT_FALSE(exists("Software\\VornInkJet"));
  EXPECT_TRUE(exists("Software"));
  EXPECT_TRUE(settings_.deleteProductKeys());
  EXPECT_EQ(RegistryKey::recurseDeleteKey("Software\\VornInkJet"), 2);
}

TEST_F(LocalizedSettingsTest, KeepsTheDevicesWhenAsked) {
  settings_.setLong("Settings\\", "DeleteStoreOnUninstall", 0, kProductKey);
  settings_.setString("PrinterStore", "8193", "<Device>CpdPrinter</Device>", kSharedKey);
  settings_.setLong("Ip1\\Settings\\", "Port", 9100, kSharedKey);
  EXPECT_TRUE(settings_.deleteProductKeys());
  EXPECT_TRUE(exists("Software\\VornInkJet\\Kiv\\Shared\\PrinterStore"));
  EXPECT_FALSE(exists("Software\\VornInkJet\\Kiv\\Shared\\Ip1\\Settings"));
}

TEST_F(LocalizedSettingsTest, CachesANumberForSomeTime) {
  CachedRegistryLong cached("Settings\\", "number", 5, kProductKey);
  settings_.setLong("Settings\\", "number", 6, kProductKey);
  EXPECT_EQ(cached.get(10000), 5u);
  platform::Computer::own().jumpClock(std::chrono::milliseconds(10001));
  EXPECT_EQ(cached.get(10000), 6u);
}

}  // namespace
}  // namespace kiv
