/*
 * Checks CentreSettings by comparing what its methods return with what TestKey finds in the
 * registry. The fixture gives the printer "Office" the name "OFN1", which leads
 * GetPrinterProductKey to a key. "Laser" gets no name and so plays the printer that the product
 * has not installed.
 */
#include "ui/status/centre/CentreSettings.h"

#include "platform/computer/TestKey.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

constexpr char kFlag[] = "Reminded", kProduct[] = PRODUCT_REGISTRY "\\IJPrtSettings\\";

struct Settings : testing::Test {
  Settings() {
    TestKey("SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\Office\\PrinterDriverData")
        .set("OriginalFriendlyName", "OFN1");
  }
  // The bytes of the number as they lie in memory, because TestKey hands back even a DWORD as a
  // string.
  static std::string asData(DWORD number) { return {reinterpret_cast<const char*>(&number), sizeof number}; }
  static TestKey key(const std::string& part) { return TestKey(kProduct + std::string("OFN1") + part); }

  // Declared before settings, so the options are loaded first and released last.
  const OutsideLibrary options = PlayedOptions().load();
  CentreSettings settings;
};

TEST_F(Settings, BeginWithTheUsualSwitches) {
  settings.LoadPrinterSettings("Office");
  EXPECT_TRUE(settings.stored.isBidirectional && settings.stored.printsDos && settings.showsNetworkErrors);
  EXPECT_EQ(key("\\GUI\\TSA").get("Bidi"), asData(1));
  EXPECT_EQ(key("\\GUI\\TSA").get("Show Network Errors"), asData(1));
  EXPECT_STREQ(key("\\PrinterDriverData").get("DisableDOS").c_str(), "0");

  // The value exists now, so the second load has to read it rather than store the default. "10"
  // also shows that the first character decides.
  key("\\PrinterDriverData").set("DisableDOS", "10");
  settings.LoadPrinterSettings("Office");
  EXPECT_FALSE(settings.stored.printsDos);
  EXPECT_FALSE(settings.edited.printsDos) << "OK would switch it on again";
}

TEST_F(Settings, KeepFlagsForEachPrinter) {
  EXPECT_EQ(settings.GetRegFlag(kFlag, "Office"), CentreSettings::kNoFlag);
  // The 5 is stored unchanged and turns into kNoFlag only when it is read.
  for (const auto& [stored, flag] : {std::pair<DWORD, DWORD>{0, 0}, {1, 1}, {5, CentreSettings::kNoFlag}}) {
    settings.SetRegFlag(kFlag, stored, "Office");
    EXPECT_EQ(key("").get(kFlag), asData(stored));
    EXPECT_EQ(settings.GetRegFlag(kFlag, "Office"), flag);
  }
  // The loop has left a 5, which DeleteRegFlag would pass over as no flag; a valid 1 has to be
  // there first.
  settings.SetRegFlag(kFlag, 1, "Office");
  settings.DeleteRegFlag(kFlag, "Office");
  EXPECT_EQ(key("").get(kFlag), "");
}

// Its key would be the one above those of all printers.
TEST_F(Settings, KeepNothingForAPrinterOfOthers) {
  settings.SetRegFlag(kFlag, 1, "Laser");
  settings.SetSystemDateValue(kFlag, "Laser");
  EXPECT_EQ(settings.GetRegFlag(kFlag, "Laser"), CentreSettings::kNoFlag);
  EXPECT_EQ(TestKey(kProduct).get(kFlag), "");
}

}  // namespace
}  // namespace kiv
