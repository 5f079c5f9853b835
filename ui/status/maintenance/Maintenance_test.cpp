// Cartridges are put in, aligned and cleaned: what people do, and what the host hears of it.

#include "ui/status/resources/maintenance.h"
#include "ui/status/dialogs/DialogsFixture.h"

namespace kiv {
namespace {

using platform::DeskWindow;

// Plays a host that keeps what it is sent, so that the tests can compare it with what was typed
// and clicked.
struct Maintenance : InstalledPrinter {
  Maintenance() {
    setAnswer([this](int code, void* data, int first) {
      if (code == CBSendFile) sent += std::string(static_cast<const char*>(data)) + "\n";
      // For bytes the third argument is their number. They may contain zeros, so the text must not
      // be ended at the first one.
      if (code == CBSendBytes) sent.append(static_cast<const char*>(data), static_cast<size_t>(first));
      if (code == CBSendAlignment) aligned = *static_cast<const ALIGNINFO*>(data);
      if (code == CBInstallCarts) installed = *static_cast<const INKINFO*>(data);
      // Only the sending of a file can be made to fail, by setting fileAnswer; the other codes get
      // 0, which is success.
      return code == CBSendFile ? fileAnswer : 0;
    });
  }

  /// Another cartridge has been put into the second place.
  void putIn(DWORD id) {
    // Only the physical id and the change count are set. The logical id is still the old one until
    // the page corrects it, which the first test sees in iLogCartID2.
    ink.iPhysCartID2 = id;
    ink.iChangedCartCount2 = 1;
  }

  std::string sent;
  ALIGNINFO aligned{};
  INKINFO installed{};
  int fileAnswer = 0;
};

TEST_F(Maintenance, AcceptsANewCartridgeAndAlignsIt) {
  putIn(0x71);
  init(206).get();
  DeskWindow wizard = desk.window("Office (USB)");
  EXPECT_EQ(wizard.text(IDC_CARTRIDGE_NAME_2), "Photo cartridge");
  keepPicture(wizard, "status-cartridges");
  wizard.click(IDOK);
  EXPECT_EQ(installed.iLogCartID2, 0x71u);
  wizard.click(IDOK);
  EXPECT_EQ(sent, std::string(kFolder) + "vrkaalgn.out\n");
  // 31 is one more than the highest value allowed, so it is refused and the wizard stays.
  wizard.type(IDC_ALIGNMENT_VALUE, "31").click(IDC_ALIGN);
  EXPECT_EQ(desk.window("Align Cartridges").message(), "Type a number from 0 to 30.");
  desk.window("Align Cartridges").key("Enter");
  // Enter in the field must not send the value or close the wizard; the button does that below.
  wizard.type(IDC_ALIGNMENT_VALUE, "12").key("Enter");
  EXPECT_EQ(wizard.text(IDC_ALIGNMENT_VALUE), "12");
  wizard.click(IDC_ALIGN);
  EXPECT_EQ(aligned.iAlign7, 12u) << "that of photo cartridges";
  EXPECT_EQ(aligned.iAlign1, 0u);
  EXPECT_TRUE(wizard.isGone());
  EXPECT_EQ(asked(), "7 5 11 1 2 4 8 6");
}

TEST_F(Maintenance, LeavesAlignedCartridgesAlone) {
  init(206).get();
  desk.window("Office (USB)").click(IDOK);
  // Where the aligning test has 1 2 4 between 11 and 8, nothing stands here: no page is printed
  // and no value sent.
  EXPECT_EQ(asked(), "7 5 11 8 6");
}

TEST_F(Maintenance, RefusesACartridgeInTheWrongPlace) {
  putIn(0x50);
  init(206).get();
  DeskWindow wizard = desk.window("Office (USB)");
  wizard.click(IDOK);
  DeskWindow message = desk.window("Wrong Cartridge");
  EXPECT_EQ(message.flaws(), "");
  keepPicture(message, "status-wrong-cartridge");
  message.key("Enter");
  wizard.key("Escape");
  // Neither 5 nor 11 is among them, since OnContinue returns before it replaces the records or
  // calls the host.
  EXPECT_EQ(asked(), "7 8 6");
}

TEST_F(Maintenance, KeepsAValueForEachKindOfCartridge) {
  const struct {
    DWORD first, second;
    DWORD ALIGNINFO::*value;
  } kCases[] = {{0x50, 0x30, &ALIGNINFO::iAlign1},
                {0x50, 0x70, &ALIGNINFO::iAlign7},
                {0x81, 0x30, &ALIGNINFO::iAlign12}};
  // A value of another kind, which has to come back unchanged each time a new one is sent.
  align.iAlign3 = 5;
  for (auto [first, second, value] : kCases) {
    ink.iLogCartID1 = first;
    ink.iLogCartID2 = second;
    init(304).get();
    desk.window("Align Cartridges").type(IDC_ALIGNMENT_VALUE, "30").key("Alt+A");
    EXPECT_EQ(aligned.*value, 30u) << std::hex << first << ' ' << second;
    EXPECT_EQ(aligned.iAlign3, 5u);
  }
}

TEST_F(Maintenance, Cleans) {
  init(305).get();
  DeskWindow wizard = desk.window("Clean Cartridges");
  wizard.key("Enter");
  // The length is given because the command contains zeros, at which a plain literal would end.
  EXPECT_EQ(sent, std::string("\x1B@CLN\f\x1B*\x82\0\0\0\0\xAC", 14));
  wizard.click(IDC_TEST_PAGE);
  EXPECT_THAT(sent, testing::EndsWith("vrkacln.out\n"));
  wizard.close();
  EXPECT_EQ(asked(), "1 7 1 3 1 2 8 6");
}

TEST_F(Maintenance, PrintsNothingOnAPrinterThatIsNotReady) {
  auto result = init(308);
  DeskWindow dialog = desk.window("Print Quality");
  status.iStatus = 4;
  // Has to outlive the dialogs, as the alert refers to it whenever the status is asked for.
  BYTE paper[] = {0x80, 0x01};
  alert = {paper, 2};
  setAnswer([this](int code, void* data, int) {
    if (code == CBGetStatus) {
      auto& asked = *static_cast<STATUSINFO*>(data);
      asked.iStatus = 4;
      *asked.lpStatusError = alert;
    }
    return 0;
  });
  dialog.click(IDOK);
  DeskWindow why = desk.window("Office");
  EXPECT_EQ(why.text(IDC_ALERT_STATUS), "The printer needs you");
  EXPECT_EQ(why.text(IDC_ALERT_DETAILS), "Out of paper");
  EXPECT_EQ(why.flaws(), "");
  keepPicture(why, "status-alert");
  why.key("Enter");
  dialog.key("Escape");
  EXPECT_EQ(result.get(), 1);
  // The status has been asked for, but no file was sent after it.
  EXPECT_EQ(asked(), "7 1 8 6");
}

TEST_F(Maintenance, SaysWhyNothingIsPrinted) {
  auto result = init(308);
  fileAnswer = ERROR_ACCESS_DENIED;
  desk.window("Print Quality").click(IDOK);
  // The box takes its title from the window it belongs to, so both have the same one. Once the box
  // is closed, the title finds the dialog again.
  DeskWindow box = desk.window("Print Quality");
  EXPECT_EQ(box.message(), "Access is denied.");
  box.key("Enter");
  desk.window("Print Quality").close();
  result.get();
}

}  // namespace
}  // namespace kiv
