#include "framework/settings/Localize.h"

#include "framework/base/Exception.h"
#include "tests/kit/ProductFixture.h"

namespace kiv {
namespace {

class LocalizeTest : public ProductFixture {
protected:
  void setRuntime(const char* name, DWORD type, const std::string& data) {
    RegistryKey key(kProduct + "Runtime", true);
    RegSetValueExA(key.getHandle(), name, 0, type, reinterpret_cast<const BYTE*>(data.data()), data.size());
  }
};

TEST_F(LocalizeTest, FollowsFromTheModulesName) {
  struct {
    const char* module;
    const char* localId;
    const char* brandKey;
    bool nonInkjet;
  } cases[] = {{"VR__dude.dll", "vr__", "Software\\VornInkJet", false},
               {"hyLA1.dll", "hyla", "Software\\HyllaInkJet", false},
               {"KZ__usb1.dll", "kz__", "Software\\KZVLaser", true},
               {"gnka.dll", "gnka", "Software\\KivLaser", true},
               {"xyz1.dll", "xyz1", "Software\\Quenlor Tools", false}};
  for (auto& each : cases) {
    HMODULE module = loadAs(each.module);
    Localize::destroyInstance();
    Localize::createInstance(module);
    Localize& localize = Localize::getInstance();
    std::string root = std::string(each.brandKey) + "\\Kiv\\";
    EXPECT_EQ(localize.getLocalId(), each.localId);
    EXPECT_EQ(localize.getBrandKey(), each.brandKey);
    EXPECT_EQ(localize.getKeyPath(kProductKey), root + "Local\\" + each.localId + "\\");
    EXPECT_EQ(localize.getKeyPath(kSharedKey), root + "Shared\\");
    EXPECT_EQ(localize.getKeyPath(5), "Software\\QuenlorTemp\\temp");
    EXPECT_EQ(localize.isNonInkjetProduct(), each.nonInkjet);
    FreeLibrary(module);
  }
}

TEST_F(LocalizeTest, RaisesAPlainTextBeforeItIsMade) {
  Localize::destroyInstance();
  EXPECT_THROW(Localize::getInstance(), const char*);
}

TEST_F(LocalizeTest, KnowsTheModelOnceTheRegistryDoes) {
  Localize& localize = Localize::getInstance();
  EXPECT_EQ(localize.getDefaultModelId(), 0u);
  EXPECT_THROW(localize.getDefaultPrinterModelId(), Win32Exception);
  setRuntime("DefaultModelId", REG_DWORD, "\x34\x12\xab\x12");
  setRuntime("DefaultModelName", REG_SZ, "Vorn_100");  // nobody promised its NUL
  EXPECT_EQ(localize.getDefaultModelId(), 0x12AB1234u);
  EXPECT_EQ(localize.getDefaultPrinterModelId(), "Vorn_100");
  EXPECT_EQ(localize.getPrintMonitorName(), "Vorn 100 Port");
}

TEST_F(LocalizeTest, ReadsTextsIntoTheirBuffer) {
  setRuntime("text", REG_SZ, "1234");
  char buffer[6] = "_____";
  EXPECT_EQ(getLocalizedString(module_, "vr__", "text", buffer, 4), 234u) << "no room for the NUL";
  EXPECT_EQ(buffer[4], '_');
  EXPECT_EQ(getLocalizedString(module_, "vr__", "text", buffer, 5), 0u);
  EXPECT_STREQ(buffer, "1234");
  EXPECT_EQ(getLocalizedString(module_, "vr__", "none", buffer, 5), 2u);
  EXPECT_EQ(getLocalizedString(module_, "vr__", "text", nullptr, 5), 87u);
  DWORD number = 7;
  EXPECT_EQ(getLocalizedLong(module_, "vr__", "none", &number), 2u);
  EXPECT_EQ(number, 0u);
}

TEST_F(LocalizeTest, ServesItsOwnBrandsDevices) {
  EXPECT_TRUE(Localize::getInstance().supportsVendor("MFG:Vorn;MDL:100;"));
  EXPECT_FALSE(Localize::getInstance().supportsVendor("MFG:Quenlor;MDL:100;"));
}

}  // namespace
}  // namespace kiv
