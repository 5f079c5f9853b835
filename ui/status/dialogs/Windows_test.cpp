// Every window beside the main one: how it looks, that keys reach all of it, and that it leaves nothing behind.

#include "ui/status/dialogs/DialogsFixture.h"
#include "ui/status/resources/maintenance.h"
#include "ui/status/resources/pages.h"

namespace kiv {
namespace {

using platform::DeskWindow;

// A row of the table below. Both tests run once for each row, with the ink style put in place
// before the window opens.
struct Window {
  const char* name;  // of its picture, too
  int topic;
  const char* title;
  // The two windows for ink tanks set this to 1; the others keep 2.
  DWORD inkStyle = 2;
};

// The name also becomes part of the test's name, so it must be unique and contain only letters and
// digits.
constexpr Window kWindows[] = {
    {"Cleaning", 305, "Clean Cartridges"},
    {"Alignment", 304, "Align Cartridges"},
    {"Calibration", 306, "Calibrate the Paper Sensor"},
    {"PrintQuality", 308, "Print Quality"},
    {"TankInstallation", 206, "Install Ink Tanks", 1},
    {"TankVerification", 216, "Check Ink Tanks", 1},
    {"Registration", 600, "Register Your Printer"},
    {"RegistrationReminder", 601, "Register Your Printer"},
    {"Reminder", 650, "Reminder"},
    {"Welcome", 651, "Help Us Build Better Printers"},
    {"ThankYou", 652, "Help Us Build Better Printers"},
    {"Participation", 653, "Office"},
    {"InkOrder", 700, "Office - Order Ink"},
};

// GoogleTest finds this by the type of its argument and prints the topic instead of the raw bytes
// of the row. It must stay in the namespace of Window.
void PrintTo(const Window& window, std::ostream* out) {
  *out << window.topic;
}

struct Windows : InstalledPrinter, testing::WithParamInterface<Window> {
  // The style must be set before open() calls init().
  Windows() { ink.InkStyle = GetParam().inkStyle; }

  // The result is kept for close(), which fetches it. A future can be fetched only once, so each
  // open() needs exactly one close().
  DeskWindow open() {
    result_ = init(GetParam().topic);
    return desk.window(GetParam().title);
  }
  void close(DeskWindow window) {
    window.close();
    if (GetParam().topic == 651) desk.window("Office").close();  // who declines is asked whether to ask again
    result_.get();
    rest();
  }

private:
  std::future<int> result_;
};

TEST_P(Windows, AreTidyAndLeaveNothingBehind) {
  DeskWindow window = open();
  // The frame of a wizard covers the last pixels of its page.
  const std::string flaws = window.flaws();
  // Just this one flaw is let through, and only if it is the sole one; any further line makes the
  // test fail.
  EXPECT_TRUE(flaws.empty() || flaws == "0 \"\" lies beyond the edge\n") << flaws;
  EXPECT_GT(window.left(), 0) << "in the middle of the screen";
  keepPicture(window, std::string("status-") + GetParam().name);
  close(window);

  // The window has been opened and closed once by now, and this does it again from start to end.
  expectNothingLeft([this] { close(open()); });
}

TEST_P(Windows, ExplainThemselves) {
  // The played help program has to be in place before F1 is pressed.
  platform::Computer::own().deliver("programs/winhlp32.exe", "../winhlp32.exe");
  DeskWindow window = open();
  window.key("F1");
  EXPECT_THAT(waitForHelp(), testing::HasSubstr("vrka"));
  close(window);
}

INSTANTIATE_TEST_SUITE_P(All, Windows, testing::ValuesIn(kWindows),
                         [](const auto& test) { return test.param.name; });

struct SmallWindows : InstalledPrinter {};

TEST_F(SmallWindows, ChooseAPrinterByItsName) {
  // Names end with a null and the list with one more, which the literal itself adds. Being static,
  // the array can be used in the lambda without a capture.
  static char printers[] = "Office\0Attic\0";
  auto choose = [&] {
    // The call returns only when the dialog is closed, so it runs beside the test, which presses
    // the keys meanwhile and then fetches the result.
    return on([this] { return call<centre::ChoosePrinter>("TSAChoosePrinter", printers); });
  };
  auto chosen = choose();
  DeskWindow dialog = desk.window("Choose a Printer");
  EXPECT_THAT(dialog.rows(IDC_PRINTERS), testing::ElementsAre("Office", "Attic")) << "in their order";
  EXPECT_EQ(dialog.flaws(), "");
  keepPicture(dialog, "status-Chooser");
  dialog.key("Enter");
  EXPECT_EQ(chosen.get(), 0);
  chosen = choose();
  desk.window("Choose a Printer").key("Down").key("Enter");
  // The answer is where the name begins in the list, not its row: Office takes six characters and
  // a null, so Attic starts at 7. Escape gives -1.
  EXPECT_EQ(chosen.get(), 7);
  chosen = choose();
  desk.window("Choose a Printer").key("Escape");
  EXPECT_EQ(chosen.get(), -1);
}

TEST_F(SmallWindows, KeepNetworkSettingsAtOnce) {
  TestKey product("Software\\VornInkJet");
  init(105).get();
  desk.window(kMainWindow).click(IDC_NETWORK);
  DeskWindow dialog = desk.window("Network Settings");
  EXPECT_TRUE(dialog.isChecked(IDC_NETWORK_ERRORS));
  EXPECT_EQ(dialog.flaws(), "");
  keepPicture(dialog, "status-Network");
  dialog.click(IDC_NETWORK_ERRORS).click(IDC_PEER_TO_PEER).click(IDOK);
  // Four null bytes are a DWORD of 0. Both values are read while the main window is still open, so
  // OK alone must have stored them.
  EXPECT_EQ(product.get("Enable P2P"), std::string(4, '\0'));
  // This setting belongs to the printer and lies under its OFN1 key, while the one above is kept
  // for the whole product.
  EXPECT_EQ(
      TestKey("GUI\\TSA", TestKey("Software\\VornInkJet\\IJPrtSettings\\OFN1")).get("Show Network Errors"),
      std::string(4, '\0'));
  desk.window(kMainWindow).close();
  EXPECT_EQ(asked(), "6");
}

}  // namespace
}  // namespace kiv
