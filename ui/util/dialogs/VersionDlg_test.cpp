/*
 * Drives the version dialog on a simulated desktop, by mouse and by keyboard, and compares its
 * texts and the visibility of its controls with the files and options set up before. Each test
 * first puts files and options in place, then opens the dialog, works it through its window and at
 * last waits for its result. One test repeats the opening to see whether windows, drawing objects
 * or libraries pile up.
 */
#include "ui/util/dialogs/VersionDlg.h"

#include <gtest/gtest.h>

#include "platform/computer/Desk.h"
#include "platform/computer/Growth.h"
#include "tests/kit/keepPicture.h"
#include "ui/util/dialogs/CallersResources.h"
#include "ui/util/dialogs/resource.h"

using kiv::CallersResources;
using kiv::keepPicture;
using kiv::PlayedOptions;
using kiv::VersionDlg;
using platform::Computer;
using platform::Desk;
using platform::DeskWindow;

namespace {

constexpr char kTitle[] = "About Vorn X100 Series";
const std::string kDrivers = "spool/drivers/w32x86/3/";

/// What an installation has put beside the driver.
void installParts() {
  Computer& computer = Computer::own();
  computer.deliver("files/vr__ver.ini", kDrivers + "vr__ver.ini");
  computer.deliver("modules/version_text.dll", kDrivers + "vr__dude.dll");
  computer.deliver("modules/version_number.dll", kDrivers + "vr__prp.dll");
}

// DoModal returns only when the dialog closes, so the result comes as a future and the test can
// work the window meanwhile. The dialog lives and dies inside the function that runs.
std::future<INT_PTR> open(Desk& desk) {
  return desk.run([] {
    VersionDlg about;
    about.Init("AB12");
    return about.DoModal();
  });
}

class VersionDialog : public testing::TestWithParam<const char*> {};

}  // namespace

TEST_P(VersionDialog, TellsTheVersionsOfTheParts) {
  installParts();
  const auto options = PlayedOptions().load();
  CallersResources resources(GetParam());
  Desk desk;
  auto result = open(desk);
  auto window = desk.window(kTitle);
  keepPicture(window, std::string("version-") + GetParam());
  EXPECT_EQ(window.text(IDC_VERSION), "2.7.1");
  EXPECT_FALSE(window.isVisible(IDC_SYSTEM_VERSION));

  EXPECT_EQ(window.text(IDC_DETAILS), "&Details >>");
  window.click(IDC_DETAILS);
  keepPicture(window, std::string("version-details-") + GetParam());
  EXPECT_EQ(window.text(IDC_DETAILS), "<< &Details");
  // "Unknown" is what the dialog shows when it finds no version text, be it that the file is
  // absent or that it has no such entry.
  for (auto [id, version] : {std::pair(IDC_LIBRARY_VERSION, "1.115.113.0"),
                             {IDC_SYSTEM_VERSION, "1, 4, 0, 2"},
                             {IDC_PREFERENCES_VERSION, "Unknown"},
                             {IDC_STATUS_VERSION, "Unknown"}}) {
    EXPECT_TRUE(window.isVisible(id)) << id;
    EXPECT_EQ(window.text(id), version) << id;
  }
  // The second toggle goes by the shortcut, so both ways to the button are tried.
  window.key("Alt+D");
  EXPECT_EQ(window.text(IDC_DETAILS), "&Details >>");
  EXPECT_FALSE(window.isVisible(IDC_SYSTEM_VERSION));
  window.key("Escape");
  EXPECT_EQ(result.get(), IDCANCEL);
}
INSTANTIATE_TEST_SUITE_P(OfEachCaller, VersionDialog, testing::Values("tsar.dll", "prpr.dll"));

TEST(VersionDialogAlone, StartsTheUpdateByTheKeyboard) {
  // A program that is delivered under the updater's name lets the test see the command line it was
  // started with.
  Computer::own().deliver("programs/noted.exe", kDrivers + "vrkaweb.exe");
  const auto options = PlayedOptions().load();
  CallersResources resources("tsar.dll");
  Desk desk;
  auto result = open(desk);
  desk.window(kTitle).key("Alt+U").key("Escape");
  result.get();
  // The started program runs on its own, so its line may appear only after the dialog has closed;
  // the loop below waits for it.
  const std::string line = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vrkaweb.exe /u /L:english";
  while (Computer::own().read("C:\\started.txt").find(line) == std::string::npos) Sleep(20);
}

TEST(VersionDialogAlone, ShowsOnlyWhatTheProductHas) {
  installParts();
  const auto options = PlayedOptions()
                           .set("IDO_DISPLAY_PRODUCT_VERSION_FROM_FILE", 0)
                           .set("IDO_SUPPORT_WEBUPDATE", 0)
                           .set("IDO_VERSIONDLGLEGALWARRANTYBUTTON", 0)
                           .load();
  CallersResources resources("tsar.dll");
  Desk desk;
  auto result = open(desk);
  auto window = desk.window(kTitle);
  EXPECT_EQ(window.text(IDC_VERSION), "1.115.113.0") << "whatever the file says";
  for (int id : {IDC_UPDATE, IDC_UPDATE_NOTE, IDC_LEGAL}) EXPECT_FALSE(window.isVisible(id)) << id;
  window.click(IDCANCEL);
  result.get();
}

TEST(VersionDialogAlone, LeavesNothingBehind) {
  installParts();
  const auto options = PlayedOptions().load();
  CallersResources resources("tsar.dll");
  Desk desk;
  auto openAndClose = [&] {
    auto result = open(desk);
    desk.window(kTitle).key("Escape");
    result.get();
  };
  // One round before measuring, so that what is loaded once and kept does not count as growth.
  openAndClose();
  const auto before = platform::measureUsage();
  for (int i = 0; i < 100; ++i) openAndClose();
  const auto after = platform::measureUsage();
  EXPECT_EQ(after.windows, before.windows);
  EXPECT_EQ(after.gdiObjects, before.gdiObjects);
  // One library left behind per round would add at least 100 mappings, twice what is allowed.
  EXPECT_LT(after.mappings, before.mappings + 50) << "libraries stay loaded";
}
