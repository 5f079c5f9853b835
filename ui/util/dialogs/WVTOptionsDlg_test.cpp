/*
 * Works the options dialog for a printer called "Office" on a simulated desktop and checks what
 * ends up in the registry. The fixture clears the printer's keys and holds one dialog object,
 * which each opening uses again, so a run must have ended before the next begins. Three skins with
 * known colours are delivered, and the colour of one point in the preview tells which of them is
 * shown. The tests cover choosing by mouse, by keyboard alone, and a skin name that leads out of
 * the folder.
 */
#include "ui/util/dialogs/WVTOptionsDlg.h"

#include <gtest/gtest.h>

#include "platform/computer/Desk.h"
#include "platform/computer/Growth.h"
#include "tests/kit/keepPicture.h"
#include "ui/util/dialogs/CallersResources.h"
#include "ui/util/dialogs/resource.h"
#include "ui/util/registry/RegistryValues.h"

using kiv::CallersResources;
using kiv::CRegistry;
using kiv::keepPicture;
using kiv::PlayedOptions;
using kiv::WVTOptionsDlg;
using platform::Computer;
using platform::Desk;

namespace {

constexpr char kFolder[] = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\";

/// One more or less than the numbers that come with the product, so that it shows how they are found.
void installSkins() {
  // The list becomes vrkask0, vrkask3 and qn1skn7: the first two lie in the caller's folder, the
  // last in the shared one.
  Computer& computer = Computer::own();
  computer.deliver("modules/sk0.dll", "spool/drivers/w32x86/3/vrkask0.dll");
  computer.deliver("modules/sk1.dll", "spool/drivers/w32x86/3/vrkask3.dll");
  computer.deliver("modules/sk2.dll", "../QnlSkins/qn1skn7.dll");
}

/// The printer's key, as every user has it for a printer that was not installed by the product.
struct Settings {
  explicit Settings(const char* subKey) {
    DWORD disposition = 0;
    key.Create(disposition, HKEY_CURRENT_USER, (std::string("Printers\\Office\\GUI\\") + subKey).c_str(), 0,
               KEY_ALL_ACCESS, nullptr);
  }
  std::optional<DWORD> number(const char* name) { return readNumber(key, name); }
  std::string text(const char* name) { return readText(key, name).value_or("none").GetString(); }
  CRegistry key;
};

struct StatusOptions : testing::Test {
  // What an earlier test stored would otherwise decide how the dialog opens.
  StatusOptions() {
    for (const char* subKey : {"WVT", "TSA"})
      RegDeleteKeyA(HKEY_CURRENT_USER, (std::string("Printers\\Office\\GUI\\") + subKey).c_str());
  }
  std::future<INT_PTR> open() {
    return desk.run([this] {
      dialog.Init("AB12");
      dialog.InitModal("Office", kFolder);
      return dialog.DoModal();
    });
  }

  // Members are made in this order and destroyed in reverse, so options and resources are there
  // before the dialog and outlast it.
  const kiv::OutsideLibrary options = PlayedOptions().load();
  CallersResources resources{"tsar.dll"};
  Desk desk;
  WVTOptionsDlg dialog;
};

}  // namespace

TEST_F(StatusOptions, KeepWhatWasChosen) {
  installSkins();
  Settings window("WVT");
  // The middle one of three, so that both step buttons have somewhere to go.
  writeText(window.key, "WVT Skin", "vrkask3.dll");
  writeNumber(window.key, "Show Process Window", 0);
  auto result = open();
  auto shown = desk.window("Office");
  keepPicture(shown, "status-options");
  EXPECT_TRUE(shown.isChecked(IDC_SHOW_NEVER));
  EXPECT_TRUE(shown.hasFocus(IDC_SHOW_NEVER));
  // Nothing was stored for the sound, so this is what the dialog takes without a setting.
  EXPECT_TRUE(shown.isChecked(IDC_SOUND));
  EXPECT_TRUE(shown.isEnabled(IDC_PREVIOUS_SKIN));
  EXPECT_TRUE(shown.isEnabled(IDC_NEXT_SKIN));
  EXPECT_EQ(window.number("Job Progress Minimized"), 0u);

  const auto preview = shown.area(IDC_PREVIEW);
  auto colour = [&] { return shown.colour(preview.x + 5, preview.y + 5); };
  EXPECT_EQ(colour(), "2E7D32");
  shown.click(IDC_NEXT_SKIN);
  EXPECT_EQ(colour(), "993300");
  EXPECT_FALSE(shown.isEnabled(IDC_NEXT_SKIN));
  shown.click(IDOK);
  EXPECT_EQ(result.get(), 1);
  EXPECT_EQ(window.number("Show Process Window"), 0u);
  EXPECT_EQ(window.text("WVT Skin"), "qn1skn7.dll");
  EXPECT_EQ(window.number("WVT Skin Change"), 1u);
  EXPECT_EQ(Settings("TSA").number("Sound"), 1u);

  // Again and again, and it leaves nothing behind.
  auto openAndCancel = [&] {
    auto again = open();
    desk.window("Office").key("Escape");
    again.get();
  };
  // Not measured, so that what stays loaded after the first time does not count.
  openAndCancel();
  const auto before = platform::measureUsage();
  for (int i = 0; i < 100; ++i) openAndCancel();
  const auto after = platform::measureUsage();
  EXPECT_EQ(after.windows, before.windows);
  EXPECT_EQ(after.gdiObjects, before.gdiObjects);
  EXPECT_LT(after.mappings, before.mappings + 50) << "libraries stay loaded";

  result = open();
  shown = desk.window("Office");
  // The dialog now opens at the last skin, which was saved before, so there is no next one.
  EXPECT_FALSE(shown.isEnabled(IDC_NEXT_SKIN));
  // From index 2 over 1 to 0, where the button is disabled and has to hand over the focus.
  shown.click(IDC_PREVIOUS_SKIN).click(IDC_PREVIOUS_SKIN);
  EXPECT_EQ(colour(), "0A246A");
  EXPECT_FALSE(shown.isEnabled(IDC_PREVIOUS_SKIN)) << "three skins, each once";
  EXPECT_TRUE(shown.hasFocus(IDC_NEXT_SKIN)) << "the keyboard goes on";
  shown.click(IDCANCEL);
  result.get();
  // The two steps were cancelled, so the name from the first OK is still there.
  EXPECT_EQ(window.text("WVT Skin"), "qn1skn7.dll");
}

TEST_F(StatusOptions, AreSetByTheKeyboardAlone) {
  installSkins();
  auto result = open();
  auto shown = desk.window("Office");
  EXPECT_TRUE(shown.hasFocus(IDC_SHOW_ALWAYS));
  // "Down" goes from always to minimized. As the checks below show, the two shortcuts turn the
  // sound off and step from the usual first skin to the second.
  shown.key("Down").key("Alt+P").key("Alt+X").key("Tab");
  EXPECT_TRUE(shown.hasFocus(IDC_SKINS_LINK));
  shown.key("Tab").key("Enter");
  result.get();
  Settings window("WVT");
  EXPECT_EQ(window.number("Job Progress Minimized"), 1u);
  EXPECT_EQ(window.number("Show Process Window"), 1u);
  EXPECT_EQ(window.text("WVT Skin"), "vrkask3.dll");
  EXPECT_EQ(Settings("TSA").number("Sound"), 0u);
}

TEST_F(StatusOptions, LoadNoLibraryFromElsewhere) {
  installSkins();
  // Seen from the driver's folder this is "..\x.dll", a library that exists and would show 993300.
  // So it is the check of the name that keeps it out, not a missing file.
  Computer::own().deliver("modules/sk2.dll", "spool/drivers/w32x86/x.dll");
  Settings window("WVT");
  writeText(window.key, "WVT Skin", "..\\x.dll");
  auto result = open();
  auto shown = desk.window("Office");
  const auto preview = shown.area(IDC_PREVIEW);
  EXPECT_EQ(shown.colour(preview.x + 5, preview.y + 5), "0A246A");
  // Already replaced while the dialog is still open, since the usual name is stored as soon as the
  // old one is refused.
  EXPECT_EQ(window.text("WVT Skin"), "vrkask0.dll");
  shown.key("Escape");
  result.get();
}
