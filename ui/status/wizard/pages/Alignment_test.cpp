// People align cartridges by hand, in the wizard that installs.

#include "ui/status/wizard/InstallFixture.h"

namespace kiv {
namespace {

using platform::DeskWindow;

// Opens the wizard on its second page with chosen cartridges, and keeps a copy of the alignment
// record that the host is sent.
class Alignment : public InstallFixture {
protected:
  Alignment() : InstallFixture(PlayedOptions().set("IDO_SUPPORT_AUTOALIGNMENT", DWORD(0))) {
    ejectDisc('d');
    setAnswer([this](int code, void* data, int) {
      // Copied during the callback, so the tests compare what the host saw at that moment.
      if (code == CBSendAlignment) sent_ = *static_cast<const ALIGNINFO*>(data);
      return 0;
    });
  }

  /// The second page, with these cartridges.
  DeskWindow open(LONG style, BYTE id1, BYTE id2) {
    // The cartridges have to be set before the wizard starts, as its second page depends on them.
    ink.InkStyle = style, ink.iLogCartID1 = id1, ink.iLogCartID2 = id2;
    EXPECT_EQ(init(400).get(), 1);
    DeskWindow wizard = desk.window(kWizard);
    return wizard.click(IDC_CONTINUE);
  }
  /// It comes when the install helper has ended.
  void expectNextPage(DeskWindow& wizard, const std::string& codes) {
    desk.until([&] { return wizard.text(IDC_INSTALL_TITLE) == "Help is near"; });
    EXPECT_EQ(asked(), codes);
  }

  ALIGNINFO sent_{};
};

// One case: the cartridges, the member that fills the box and its value before, what the box
// shows, what is typed and what that becomes, and the second member that gets the same number.
struct Single {
  LONG style;
  BYTE id1, id2;
  DWORD ALIGNINFO::*value;
  DWORD before;
  const char *shown, *typed, *corrected;
  DWORD ALIGNINFO::*also;
};
void PrintTo(const Single& test, std::ostream* out) {
  *out << "style " << test.style << ", " << test.shown;
}
class SingleAlignment : public Alignment, public testing::WithParamInterface<Single> {};

TEST_P(SingleAlignment, IsSentForTheCartridgeThatIsThere) {
  const Single& test = GetParam();
  // Set before the page opens, because the page takes its first value from the record then.
  align.*test.value = test.before;
  DeskWindow wizard = open(test.style, test.id1, test.id2);
  keepPicture(wizard, "install-cartridge-alone");
  EXPECT_EQ(wizard.text(IDC_ALIGN_VALUE_1), test.shown);
  wizard.type(IDC_ALIGN_VALUE_1, test.typed);
  // Typing an empty text would change nothing, so Backspace empties the box and the usual value
  // has to come back.
  if (!*test.typed) wizard.key("Backspace");
  // Leaving the box is what triggers the correction.
  wizard.key("Tab");
  EXPECT_EQ(wizard.text(IDC_ALIGN_VALUE_1), test.corrected);
  wizard.click(IDC_CONTINUE);
  // The photo page ends with "1 4"; the 8 is the closing of the session, which the page for a
  // single cartridge adds.
  expectNextPage(wizard, "1 4 8");
  const auto expected = static_cast<DWORD>(std::stoi(test.corrected));
  EXPECT_EQ(sent_.*test.value, expected);
  EXPECT_EQ(sent_.*test.also, expected);
}
// In the first case 21 is above 20, so 10 is shown, and a typed 21 becomes 20. In the second, 20
// is just allowed, and an emptied box returns to 10. The third has the smaller range: 15 is above
// 14, so 7 is shown, and a typed 15 becomes 14.
INSTANTIATE_TEST_SUITE_P(
    , SingleAlignment,
    testing::Values(Single{2, 0x30, 0x20, &ALIGNINFO::iAlign3, 21, "10", "21", "20", &ALIGNINFO::iAlign5},
                    Single{2, 0x20, 0x50, &ALIGNINFO::iAlign4, 20, "20", "", "10", &ALIGNINFO::iAlign6},
                    Single{3, 0x81, 0, &ALIGNINFO::iAlign4, 15, "7", "15", "14", &ALIGNINFO::iAlign6}),
    [](const auto& instance) { return std::to_string(instance.index); });

TEST_F(Alignment, IsSentForAPhotoCartridge) {
  // 16 is one above the second box's highest number and turns into 8; -1 is huge as a DWORD and
  // turns into 15. 15 and 30 are within range and reach the host unchanged.
  align.iAlign7 = 15, align.iAlign8 = 16, align.iAlign9 = static_cast<DWORD>(-1), align.iAlign10 = 30;
  DeskWindow wizard = open(2, 0x50, 0x71);
  keepPicture(wizard, "install-photo-cartridge");
  EXPECT_EQ(wizard.text(IDC_ALIGN_VALUE_2), "8");
  EXPECT_EQ(wizard.text(IDC_ALIGN_VALUE_3), "15");
  wizard.type(IDC_ALIGN_VALUE_2, "00").key("Tab");
  EXPECT_EQ(wizard.text(IDC_ALIGN_VALUE_2), "0");
  wizard.click(IDC_CONTINUE);
  expectNextPage(wizard, "1 4");
  EXPECT_THAT((std::vector{sent_.iAlign7, sent_.iAlign8, sent_.iAlign9, sent_.iAlign10}),
              testing::ElementsAre(15, 0, 15, 30));
}

// This page has no numbers to send, so Continue goes on without asking the host for anything.
TEST_F(Alignment, IsNotNeededForAllCartridges) {
  DeskWindow wizard = open(2, 0, 0);
  EXPECT_EQ(wizard.text(IDC_INSTALL_TITLE), "The cartridges are ready");
  wizard.click(IDC_CONTINUE);
  expectNextPage(wizard, "");
}

// While the printer is not ready, Continue leaves the page where it is, and no record goes out:
// the 4 is missing from the codes.
TEST_F(Alignment, WaitsForThePrinter) {
  status.iStatus = 4;
  DeskWindow wizard = open(2, 0x50, 0x71);
  wizard.click(IDC_CONTINUE);
  desk.window(kPrinter).click(IDOK);
  EXPECT_EQ(wizard.text(IDC_INSTALL_TITLE), "Align the cartridges");
  EXPECT_EQ(asked(), "1");
}

}  // namespace
}  // namespace kiv
