// Settings get a name and come back.

#include <fstream>

#include "platform/computer/RegistryFault.h"
#include "platform/computer/TestKey.h"
#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"

namespace kiv {
namespace {

using platform::DeskWindow;

// The captions by which the tests find the two dialogs.
constexpr char kSave[] = "Save settings", kDelete[] = "Delete saved settings";

// Plays the preferences with sets of settings in the registry. Sets get there through the dialogs
// or through putInSlot(), and the tests then look at the windows, at the stored values and at the
// resulting record.
class SavedSets : public PlayedPreferences {
protected:
  SavedSets() {
    for (const char* recorder : {"port", "rec"})
      platform::Computer::own().deliver(std::string("modules/") + recorder + ".dll",
                                        std::string("spool/drivers/w32x86/3/vrka") + recorder + ".dll");
  }

  DeskWindow openMenu(DeskWindow& window) {
    window.click(IDC_SAVED_SETTINGS);
    return desk->window();
  }
  static TestKey key(const std::string& subKey) {
    return TestKey(std::string("Printers\\") + kPrinter + "\\GUI\\" + subKey, HKEY_CURRENT_USER);
  }
  /// As it is stored.
  static void putInSlot(int slot, std::string name, const LCDEVMODE& set) {
    const std::string number = std::to_string(slot);
    // Fills up with zeros to the 31 bytes that writeName() stores.
    name.resize(31);
    TestKey stored = key("SLOT" + number);
    stored.set("Slot" + number + " Name", name);
    stored.set("Slot" + number + " DevMode", {reinterpret_cast<const char*>(&set), sizeof set}, REG_BINARY);
    // The number 1 as four bytes, lowest first. The length is given because the text would
    // otherwise end at the first zero. "Internal Automedia" is left out, so restoring such a set
    // takes the default for it.
    stored.set("AutoMedia", {"\1\0\0\0", 4}, REG_DWORD);
  }
  static int countHelp() {
    const std::string usage = readFile("C:\\usage.txt"), line = "recorder 8 24597 1 1";
    int count = 0;
    // Goes on one character after each find, until there is none. A missing file reads as empty
    // text and counts as 0.
    for (size_t at = usage.find(line); at != std::string::npos; at = usage.find(line, at + 1)) ++count;
    return count;
  }
  static std::string readFile(const std::string& file) {
    std::ifstream input(platform::Computer::own().file(file));
    return {std::istreambuf_iterator<char>(input), {}};
  }
};

TEST_F(SavedSets, ComeBackByOneKey) {
  // Must survive both the defaults and the restored set, which is checked further down.
  record.dmRegion = 2;
  DeskWindow window = open();
  window.type(IDC_COPIES, "3");
  DeskWindow menu = openMenu(window);
  keepPicture(menu, "prefs-saved-menu");
  menu.key("s");
  DeskWindow dialog = desk->window(kSave);
  keepPicture(dialog, "prefs-save");
  // Nothing is saved yet, so the first free slot is 2. Its field shows the text for an empty slot,
  // which is no name, and the button stays disabled.
  EXPECT_TRUE(dialog.isChecked(IDC_SAVE_SLOT2));
  EXPECT_EQ(dialog.text(IDC_NAME2), "<Empty>");
  EXPECT_TRUE(dialog.hasFocus(IDC_NAME2));
  EXPECT_FALSE(dialog.isEnabled(IDOK));
  // Choosing slot 4 marks the text in its field, so the typed name replaces it.
  dialog.click(IDC_SAVE_SLOT4).type("R&D").click(IDOK);
  EXPECT_EQ(key("SLOT4").get("Slot4 Name"), std::string("R&D") + std::string(28, '\0'));
  const std::string saved = key("SLOT4").get("Slot4 DevMode");
  ASSERT_EQ(saved.size(), sizeof(LCDEVMODE));
  // Single bytes at fixed places: they show when the layout of the stored record shifts.
  EXPECT_EQ(saved[284], 3);
  EXPECT_EQ(saved[364], 2);
  EXPECT_EQ(setting("SLOT4", "AutoMedia"), 1u);
  // No number was there to take over, so save() stored 0 and copied it into the slot.
  EXPECT_EQ(setting("SLOT4", "Remember Type"), 0u);
  EXPECT_EQ(setting("SLOT4", "Internal Automedia"), 1u);
  // Nobody saved here. The menu wrote these four characters when it listed the slot, without the
  // zeros that erase() adds.
  EXPECT_EQ(key("SLOT2").get("Slot2 Name"), "NULL");

  menu = openMenu(window);
  EXPECT_EQ(menu.text(IDC_SLOT4_ITEM), "R&&D") << "shown as R&D";
  EXPECT_FALSE(menu.isEnabled(IDC_SLOT3_ITEM));
  keepPicture(menu, "prefs-saved-menu-named");
  // The copies tell the sets apart: 1 in the defaults, 3 in slot 4.
  menu.key("1");
  EXPECT_EQ(window.text(IDC_COPIES), "1");
  openMenu(window).key("4");
  EXPECT_EQ(window.text(IDC_COPIES), "3");
  openMenu(window).key("1");
  window.click(IDOK);
  EXPECT_EQ(result().dmCopies, 1);
  EXPECT_EQ(record.dmRegion, 2);

  // A new window finds the set in the registry, not in what the first one remembered.
  window = open();
  openMenu(window).key("4");
  window.click(IDOK);
  EXPECT_EQ(result().dmCopies, 3) << "the next time, too";
}

TEST_F(SavedSets, AreReplacedOnlyWhenMeant) {
  putInSlot(2, "Photo", record);
  DeskWindow window = open();
  openMenu(window).click(IDC_SAVE_ITEM);
  DeskWindow dialog = desk->window(kSave);
  // Slot 2 is taken, so the search for a free one stops at 3.
  EXPECT_TRUE(dialog.isChecked(IDC_SAVE_SLOT3));
  EXPECT_FALSE(dialog.isEnabled(IDOK));
  dialog.click(IDC_NAME2);
  EXPECT_FALSE(dialog.isEnabled(IDOK)) << "that name is only shown";
  EXPECT_FALSE(dialog.isVisible(IDC_USED_TEXT));
  dialog.click(IDC_SAVE_SLOT2);
  EXPECT_TRUE(dialog.isVisible(IDC_USED_TEXT));
  // The old name is a valid one, so choosing a used slot is enough to replace it under the same
  // name.
  EXPECT_TRUE(dialog.isEnabled(IDOK));
  keepPicture(dialog, "prefs-save-used");
  EXPECT_EQ(dialog.flaws(), "");
  // Moving the focus through the dialog must not count as choosing the slot again, which would
  // bring "Photo" back.
  dialog.type("Photo 2").key("Tab").key("Tab").key("Tab");
  EXPECT_EQ(dialog.text(IDC_NAME2), "Photo 2");
  EXPECT_TRUE(dialog.isEnabled(IDOK));
  // Another choice does drop the unsaved text, and slot 6 is empty, so warning and button go.
  dialog.click(IDC_SAVE_SLOT6);
  EXPECT_EQ(dialog.text(IDC_NAME2), "Photo");
  EXPECT_FALSE(dialog.isVisible(IDC_USED_TEXT));
  EXPECT_FALSE(dialog.isEnabled(IDOK));
  dialog.type("NULL");
  EXPECT_FALSE(dialog.isEnabled(IDOK)) << "it would look like an empty slot";
  // Typed on behind the rest, this makes "NULLS", which is a name.
  dialog.type("S");
  EXPECT_TRUE(dialog.isEnabled(IDOK));

  const std::string drivers = kFolder;
  dialog.click(IDC_SAVE_HELP);
  // Waits for the end of the line, so that the file is not read half written.
  desk->until([&] { return readFile("C:\\help.txt").find('\n') != std::string::npos; });
  EXPECT_EQ(readFile("C:\\help.txt"), "-n62 -wmain2 " + drivers + "vrkbdrv.hlp\r\n");
  EXPECT_EQ(countHelp(), 1);
  std::filesystem::remove(platform::Computer::own().file("C:\\WINDOWS\\winhlp32.exe"));
  dialog.click(IDC_SAVE_HELP);
  // One line from the first click and two from the second, which finds the program removed.
  EXPECT_EQ(countHelp(), 3) << "once more where the system has to show it";
  dialog.click(IDCANCEL);
  window.click(IDCANCEL);
  EXPECT_EQ(result().dmReturnState, LCDEVMODE::kCancelled);
}

TEST_F(SavedSets, AreDeletedByTheirName) {
  putInSlot(3, "Photo", record);
  DeskWindow window = open();
  openMenu(window).key("d");
  DeskWindow dialog = desk->window(kDelete);
  keepPicture(dialog, "prefs-delete");
  EXPECT_EQ(dialog.flaws(), "");
  EXPECT_FALSE(dialog.isEnabled(IDC_DELETE_SLOT2));
  // The focus is on slot 3, the first one in use, but its button is unmarked; Enter must neither
  // mark it nor delete anything.
  dialog.key("Enter");
  EXPECT_FALSE(dialog.isChecked(IDC_DELETE_SLOT3)) << "nobody has chosen it";
  EXPECT_FALSE(dialog.isEnabled(IDOK));
  dialog.key("Space");
  EXPECT_TRUE(dialog.isEnabled(IDOK)) << "the keys are enough";
  dialog.click(IDCANCEL);
  openMenu(window).key("d");
  dialog = desk->window(kDelete);
  // Each opening makes a new dialog, whose slot_ starts at 0 again.
  EXPECT_FALSE(dialog.isEnabled(IDOK)) << "what was chosen the last time";
  dialog.click(IDC_DELETE_SLOT3).click(IDOK);
  // Four characters and 27 zeros: erase() writes the full 31 bytes.
  EXPECT_EQ(key("SLOT3").get("Slot3 Name"), std::string("NULL") + std::string(27, '\0'));
  DeskWindow menu = openMenu(window);
  EXPECT_EQ(menu.text(IDC_SLOT3_ITEM), "<Empty>");
  menu.key("Escape");
  EXPECT_FALSE(menu.isVisible(IDC_SLOT3_ITEM));
  window.click(IDCANCEL);
  result();
}

TEST_F(SavedSets, SayWhenTheyCannotBeWritten) {
  putInSlot(3, "Photo", record);
  DeskWindow window = open();
  // Lasts until the end of the test and strikes at the record, which save() writes before the
  // name.
  const platform::RegistryFault fault("Slot4 DevMode");
  openMenu(window).key("s");
  DeskWindow dialog = desk->window(kSave);
  dialog.click(IDC_SAVE_SLOT4).type(" ");
  EXPECT_FALSE(dialog.isEnabled(IDOK)) << "a blank is no name";
  // Goes on behind the blank, and " Letter" is a name, since not all of it is blank.
  dialog.type("Letter").click(IDOK);
  DeskWindow refusal = desk->window(kPrinter);
  EXPECT_THAT(refusal.message(), testing::StartsWith("The settings could not be saved."));
  refusal.key("Enter");
  EXPECT_EQ(dialog.text(IDC_NAME4), " Letter") << "for another try";
  dialog.click(IDCANCEL);
  // The name was never written, so the slot still counts as empty.
  EXPECT_FALSE(openMenu(window).isEnabled(IDC_SLOT4_ITEM));
  window.click(IDCANCEL);
  result();
}

TEST_F(SavedSets, ShowTheirWholeNames) {
  // The longest name there can be, in wide letters: it is stored without a closing zero, and the
  // menu has to grow for it.
  putInSlot(6, std::string(31, 'W'), record);
  DeskWindow window = open(), menu = openMenu(window);
  keepPicture(menu, "prefs-saved-menu-wide");
  EXPECT_EQ(menu.flaws(), "");
  menu.key("Escape");
  window.click(IDCANCEL);
  result();
}

TEST_F(SavedSets, LoseOnlyWhatIsAutomaticOnAPrinterThatCannotAnswer) {
  port.iPortType = PORTINFO::kNeverSeen;
  LCDEVMODE set = record;
  // The two qualities differ on purpose: after restoring, both must be the normal one.
  set.dmPrintQuality = LCDEVMODE::kAutomatic, set.dmSavePrintQuality = LCDEVMODE::kBest,
  set.dmMediaType = LCDEVMODE::kDetectedPaper;
  putInSlot(3, "Automatic", set);
  // Nothing in this set is automatic, so quality and paper must come back unchanged.
  set.dmPrintQuality = set.dmSavePrintQuality = LCDEVMODE::kBetter, set.dmMediaType = LCDEVMODE::kGlossyPaper;
  putInSlot(4, "Photos", set);
  const struct {
    const char* key;
    LONG quality, media;
  } kCases[] = {{"3", -2, 1}, {"4", -3, 3}};
  for (const auto& [key, quality, media] : kCases) {
    DeskWindow window = open();
    openMenu(window).key(key);
    window.click(IDOK);
    const LCDEVMODE& edited = result();
    EXPECT_EQ(edited.dmPrintQuality, quality) << key;
    EXPECT_EQ(edited.dmSavePrintQuality, quality) << key;
    EXPECT_EQ(edited.dmMediaType, media) << key;
    EXPECT_EQ(edited.dmAutoMedia, 0) << key;
    // Both sets were stored with 1. As the printer cannot tell its paper, the job gets 0, and that
    // is also what is stored for the printer.
    EXPECT_EQ(setting("AUTOMEDIA", "Auto Media"), 0u) << key;
  }
}

}  // namespace
}  // namespace kiv
