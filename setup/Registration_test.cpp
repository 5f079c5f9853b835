/*
 * Installs two products side by side on one computer and checks that each finds its own model, ids
 * and transport libraries in the registry, with no id shared between them.
 */
#include <gtest/gtest.h>

#include <set>

#include "framework/settings/RegistryKey.h"
#include "platform/computer/Computer.h"

using kiv::RegistryKey;
using platform::Computer;

TEST(Registration, GivesEachProductWhatItsProgramsRead) {
  const std::pair<std::string, std::string> products[] = {{"vr__", "VornInkJet"}, {"qn__", "QuenlorInkjet"}};
  // Kept over both products, so an id that comes twice, even within one product, fails the insert.
  std::set<std::string> ids;
  for (auto& [localId, brand] : products) {
    Computer::own().install(localId + ".loc", localId + ".loc");
    auto regedit = Computer::own().start("regedit /s /i C:\\WINDOWS\\system32\\" + localId + ".loc");
    // Without the registration the checks below mean nothing, so the test stops here.
    ASSERT_EQ(regedit.wait(), 0);

    std::string product = "Software\\" + brand + "\\Kiv\\Local\\" + localId;
    RegistryKey runtime(product + "\\Runtime");
    std::string text;
    DWORD model = 0;
    EXPECT_TRUE(runtime.getValue("DefaultModelName", text));
    EXPECT_TRUE(runtime.getValue("DefaultModelId", model));
    for (const char* name : {"ServerCLSID", "ServerIID", "EventSinkIID"}) {
      EXPECT_TRUE(runtime.getValue(name, text));
      // A GUID as text: 32 hex digits, four hyphens and two braces make 38.
      EXPECT_EQ(text.size(), 38);
      EXPECT_TRUE(ids.insert(text).second) << name << " of " << localId << " belongs to somebody else";
    }
    EXPECT_TRUE(RegistryKey(product + "\\Transports\\Local").getValue("USB1", text));
    EXPECT_EQ(text, localId + "usb1.dll");
    EXPECT_TRUE(RegistryKey(product + "\\Transports\\Network").getValue("VUD3", text));
    EXPECT_EQ(text, localId + "vud3.dll");
  }
}
