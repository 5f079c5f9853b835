// How the printer prints what programs for DOS send.

#include "platform/computer/TestKey.h"
#include "ui/status/PlayedHost.h"
#include "ui/status/resources/dialogs.h"
#include "ui/status/resources/pages.h"

namespace kiv {
namespace {

using platform::DeskWindow;

/// Only Windows 98 offers them.
struct DosSettingsOn98 : PlayedHost {
  // The first test reads this key without setting it, so what it finds there is the printer's
  // state before any choice.
  static constexpr char kKey[] =
      "System\\CurrentControlSet\\control\\Print\\Printers\\Office\\PrinterDriverData";

  DosSettingsOn98() { port.iPortType = PORTINFO::kParallel; }

  // The main window is started once and stays open, so a test can open the dialog again after
  // closing it and see what was kept.
  DeskWindow open() {
    if (!desk.has(kMainWindow)) init(105).get();
    desk.window(kMainWindow).click(IDC_DOS);
    return desk.window("Printing from DOS");
  }
  /// In their order.
  static std::string kept() {
    // Each value is followed by a blank, the last one too. c_str() cuts a value at its first null,
    // because more bytes are stored than the digits need: Pitch takes 25.
    std::string all;
    for (const char* name : {"Pitch", "TypeFace", "CharSet", "CarriageDef", "DisableDOS"})
      all += std::string(TestKey(kKey).get(name).c_str()) + ' ';
    return all;
  }
};

TEST_F(DosSettingsOn98, AreKeptOnlyByOk) {
  DeskWindow dialog = open();
  EXPECT_EQ(kept(), "1000 3 341 0 0 ") << "what nobody has chosen yet";
  EXPECT_EQ(TestKey(kKey).get("Pitch").size(), 25u) << "others read as much";
  EXPECT_EQ(dialog.flaws(), "");
  keepPicture(dialog, "status-dos");
  dialog.choose(IDC_DOS_FONT, "Times, proportional").key("Escape");
  EXPECT_EQ(kept(), "1000 3 341 0 0 ");

  dialog = open();
  dialog.choose(IDC_DOS_FONT, "Letter Gothic, 12 characters per inch")
      .choose(IDC_DOS_CHARACTERS, "PC-863 Canadian French (23U)")
      .click(IDC_DOS_RETURNS)
      .click(IDC_DOS_OK);
  // The row of this font is {6172, 6, 1200}, so the pitch comes first here and the type face
  // second. 23U is 23 * 32 + 21 = 757.
  EXPECT_EQ(kept(), "1200 6 757 1 0 ");

  dialog = open();
  EXPECT_EQ(dialog.chosen(IDC_DOS_FONT), "Letter Gothic, 12 characters per inch");
  EXPECT_TRUE(dialog.isChecked(IDC_DOS_RETURNS));
  dialog.click(IDC_DOS_DEFAULTS);
  EXPECT_EQ(dialog.chosen(IDC_DOS_CHARACTERS), "PC-8 (10U)");
  // This click switches DOS printing off and greys the other controls, but OK still stores what
  // they show: the defaults, now with DisableDOS as 1.
  dialog.click(IDC_DOS_ENABLED);
  for (int control : {IDC_DOS_FONT, IDC_DOS_CHARACTERS, IDC_DOS_RETURNS, IDC_DOS_DEFAULTS})
    EXPECT_FALSE(dialog.isEnabled(control)) << control;
  dialog.click(IDC_DOS_OK);
  EXPECT_EQ(kept(), "1000 3 341 0 1 ");
}

TEST_F(DosSettingsOn98, ShowTheFirstRowForWhatTheyDoNotKnow) {
  // Both numbers occur in kDosFonts, but in no row together: type face 3 goes with 1000 and 1667.
  // A font is known only by the pair.
  TestKey(kKey).set("Pitch", "1200");
  TestKey(kKey).set("TypeFace", "3");
  TestKey(kKey).set("CharSet", "1");
  DeskWindow dialog = open();
  EXPECT_EQ(dialog.chosen(IDC_DOS_FONT), "Times, proportional");
  EXPECT_EQ(dialog.chosen(IDC_DOS_CHARACTERS), "PC-8 (10U)");
  dialog.click(IDC_DOS_OK);
  // OK writes the rows that are shown, so the unknown values are replaced by those of the first
  // rows.
  EXPECT_EQ(kept(), "0 4101 341 0 0 ");
}

}  // namespace
}  // namespace kiv
