#pragma once
// For the stories of the install helper.

#include <winuser.h>

#include "platform/computer/Desk.h"
#include "tools/ToolsStory.h"
#include "ui/install/resource.h"

namespace kiv {

/// The helper and the stand-in for its dialogs are installed, and all that it says is logged.
class HelperStory : public ToolsStory {
protected:
  HelperStory() {
    computer().install("filed_dialogs.dll", "vr__ins.dll");
    log("InstallHelper", 8);
  }

  static constexpr char kSetup[] = PRODUCT_NAME " Setup";

  /// From now on the dialogs are windows, in English.
  static void showWindows() {
    computer().deliver("modules/vrkbins.dll", "vr__ins.dll");
    computer().deliver("modules/insr.dll", "vrkbinsr.dll");
    computer().deliver("modules/insb.dll", "vrkbinsb.dll");
    computer().deliver("modules/wvtr.dll", "vrkawvtr.dll");
    setLocale("00000409");
  }
  static void setLocale(const std::string& locale) {
    RegistryKey("Control Panel\\International", true, HKEY_CURRENT_USER).setValue("Locale", locale);
  }

  /// The host searches the network, and remembers what it finds.
  void discover() {
    LONG client = 0;
    ASSERT_EQ(call<api::KivInitialize>(), 0);
    EXPECT_EQ(call<api::KivGetClientId>(&client, nullptr), 0);
    EXPECT_EQ(call<api::KivDiscovery>(client, "VUD3", ""), 0);
    EXPECT_EQ(call<api::KivUninitialize>(), 0);
  }

  /// Starts it with a user who takes these steps.
  static platform::Program startHelper(const std::string& switches, const Lines& steps,
                                       platform::Computer& on = computer(),
                                       const std::string& settings = "") {
    std::filesystem::remove(on.file("C:\\ins.log"));
    std::ofstream script(on.file("C:\\ins.txt"), std::ios::binary);
    for (const std::string& step : steps) script << step << "\r\n";
    // Who shows a dialog too many finds a step that is not for it, and waits for none.
    script << "0 0\r\n";
    script.close();
    return on.start("VR__ihlp.exe " + switches, settings);
  }
  /// The same to its end; answers what follows `begin` in the lines of the dialogs' log.
  static Lines runHelper(const std::string& switches, const Lines& steps,
                         const std::string& begin = "DisplayDialog ", platform::Computer& on = computer(),
                         const std::string& settings = "") {
    EXPECT_EQ(startHelper(switches, steps, on, settings).wait(), 0u);
    Lines found;
    std::ifstream file(on.file("C:\\ins.log"));
    for (std::string line; std::getline(file, line, '\r'); file.ignore())
      if (line.starts_with(begin)) found.push_back(line.substr(begin.size()));
    return found;
  }
};

}  // namespace kiv
