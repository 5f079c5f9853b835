// The options menu, and what it opens.

#include <set>

#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::DeskWindow;
using testing::EndsWith;

// Every test that uses the letter a finds its dialog by this caption, whichever controls the
// product shows in it.
constexpr char kColours[] = "Colour and sharpness";

class Options : public PlayedPreferences {
protected:
  using PlayedPreferences::PlayedPreferences;

  DeskWindow openMenu(DeskWindow& window) {
    window.key("Alt+O");
    return desk->window();
  }
  /// Opens the menu, and then the dialog that the letter stands for. The menu goes before the dialog comes.
  DeskWindow openItem(DeskWindow& window, const std::string& letter, const std::string& title) {
    openMenu(window).key(letter);
    return desk->window(title);
  }
  /// The newest one with its words; their own quotes do not reach a program.
  std::string startedProgram() {
    std::string lines;
    // The program may still be writing, so only a text that ends with a newline counts as whole.
    // The lambda keeps the last reading in lines.
    desk->until([&] { return (lines = Computer::own().read("C:\\started.txt")).ends_with('\n'); });
    // Without this, the next call would find the old words at once and not wait for the program
    // just started.
    std::filesystem::remove(Computer::own().file("C:\\started.txt"));
    return lines.substr(0, lines.find('\r'));
  }
};
struct OptionsOfB : Options {
  OptionsOfB() : Options(productB()) {}
};

TEST_F(Options, LeadToTheStatusProgramAndToDialogs) {
  // The booklet dialog comes up with 32 in spite of this 12, and its OK stores 32 though nothing
  // was touched.
  record.dmBookletSheetsPerBundle = 12;
  DeskWindow window = open(), menu = openMenu(window);
  const platform::Area button = window.area(IDC_OPTIONS);
  // The button's area counts from the window's corner, hence the sums: the menu hangs right below
  // the button.
  EXPECT_EQ(menu.left(), window.left() + button.x);
  EXPECT_EQ(menu.top(), window.top() + button.y + button.height);
  keepPicture(menu, "preferences-options-menu");
  EXPECT_EQ(menu.flaws(), "");

  menu.key("s");
  EXPECT_TRUE(menu.isGone());
  EXPECT_EQ(startedProgram(), std::string(kFolder) + "vrkbrlqx.exe /F=Office /T=102 /L=a");
  openMenu(window).key("o");
  EXPECT_THAT(startedProgram(), EndsWith("/T=700 /L=a"));

  DeskWindow booklet = openItem(window, "b", "Booklet options");
  EXPECT_EQ(booklet.chosen(IDC_SHEETS), "32");
  keepPicture(booklet, "preferences-booklet-options");
  EXPECT_EQ(booklet.flaws(), "");
  booklet.click(IDOK);
  openMenu(window).key("Up").key("Up").key("Enter");  // the first item, and around to the last
  DeskWindow detection = desk->window("Paper detection");
  keepPicture(detection, "preferences-detection");
  EXPECT_EQ(detection.flaws(), "");
  detection.click(IDC_DETECT).click(IDOK);
  // Turning detection off hands the choice back to the page, with plain paper as the material. The
  // record gets it in both media fields below.
  EXPECT_TRUE(window.isChecked(IDC_CHOOSE_MEDIA));
  EXPECT_EQ(window.text(IDC_MEDIA_VALUE), "Plain paper");
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmBookletSheetsPerBundle, 32);
  EXPECT_EQ(record.dmMediaType, LCDEVMODE::kPlainPaper);
  EXPECT_EQ(record.dmMediaType1, LCDEVMODE::kPlainPaper);
  EXPECT_EQ(record.dmAutoMedia, 0);
}

TEST_F(Options, LeaveOutWhatNeedsAnAnsweringPrinter) {
  port.iPortType = PORTINFO::kNeverSeen;
  DeskWindow window = open(), menu = openMenu(window);
  menu.key("s");
  // With this port type the s finds no item: the menu stays open, and the same menu still takes
  // the a.
  EXPECT_FALSE(menu.isGone());
  menu.key("a");
  desk->window(kColours).click(IDCANCEL);
  window.click(IDCANCEL);
  result();
  EXPECT_EQ(Computer::own().read("C:\\started.txt"), "");
}

TEST_F(OptionsOfB, LeadToTheInkOfTheirProduct) {
  strcpy(record.dmPrinterFriendlyName, "Home Office");
  DeskWindow window = open();
  openMenu(window).key("o");
  // A name with a blank puts the quotes around the whole argument, /F= included; Office above goes
  // without.
  EXPECT_THAT(startedProgram(), EndsWith(" \"/F=Home Office\" /T=203 /L=a"));
  window.click(IDCANCEL);
}

TEST_F(OptionsOfB, NameNothingThatTheirProductHasNot) {
  DeskWindow window = open(), menu = openMenu(window);
  const platform::Area item = menu.area(IDC_DETECTION_ITEM);
  std::set<std::string> colours;
  // Walks along the middle row of the item. Letters would bring a second colour, so a set of one
  // means that nothing is written there.
  for (int x = 0; x < item.width; ++x) colours.insert(menu.colour(item.x + x, item.y + item.height / 2));
  EXPECT_EQ(colours.size(), 1U) << "there is a text";
  menu.key("Escape");
  window.click(IDCANCEL);
}

TEST_F(OptionsOfB, ChooseTheColours) {
  DeskWindow window = open(), colours = openItem(window, "a", kColours);
  EXPECT_TRUE(colours.isChecked(IDC_NATURAL_AUTOMATICALLY));
  // Goes by the numbers of the controls: whatever is numbered between these two must be hidden as
  // well.
  for (int id = IDC_MAXIMUM_RESOLUTION; id <= IDC_SHARPNESS_TEXT; ++id)
    EXPECT_FALSE(colours.isVisible(id)) << id;
  keepPicture(colours, "preferences-colours");
  EXPECT_EQ(colours.flaws(), "");
  colours.click(IDC_CHOOSE_COLOUR).click(IDC_GRAY).click(IDOK);
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmColorMode, LCDEVMODE::kColoursAsTheyAre);
  EXPECT_EQ(record.dmColor, DMCOLOR_MONOCHROME);
  EXPECT_EQ(record.dmGrayscale, 1);
}

TEST_F(Options, ChooseSharpnessAndResolution) {
  record.dmPrintQuality = LCDEVMODE::kBetter, record.dmMediaType = LCDEVMODE::kGlossyPaper,
  record.dmAutoImageSharpening = 0;
  DeskWindow window = open(), sharpness = openItem(window, "a", kColours);
  for (int id : {IDC_COLOUR_NAME, IDC_NATURAL_AUTOMATICALLY, IDC_CHOOSE_COLOUR, IDC_GRAY, IDC_SMOOTHING})
    EXPECT_FALSE(sharpness.isVisible(id)) << id;
  keepPicture(sharpness, "preferences-sharpness");
  EXPECT_EQ(sharpness.flaws(), "");
  // The line behind the caption ends 13 pixels from the edge.
  const platform::Area caption = sharpness.area(IDC_SHARPNESS_NAME);
  // This is the first pixel past the line: in a dialog 300 wide it is 287, so 286 must still be
  // gray and 287 the background.
  const int end = sharpness.area().width - 13, y = caption.y + caption.height / 2 - 1;
  EXPECT_EQ(sharpness.colour(end - 1, y), "808080");
  EXPECT_EQ(sharpness.colour(end, y), "D4D0C8");
  // Shift+Tab goes from the box back to the slider, which takes the seven steps that make the 7
  // below.
  sharpness.click(IDC_MAXIMUM_RESOLUTION).key("Shift+Tab");
  for (int i = 0; i < 7; ++i) sharpness.key("Right");
  sharpness.click(IDOK);
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmClaimPrintMode, 1);
  EXPECT_EQ(record.dmManualImageSharpeningValue, 7);

  // The record still holds the claim of 1 from the first round. OK in the window must clear it,
  // although the dialog itself is cancelled.
  record.dmPrintQuality = LCDEVMODE::kNormalQuality;
  window = open();
  sharpness = openItem(window, "a", kColours);
  EXPECT_FALSE(sharpness.isEnabled(IDC_MAXIMUM_RESOLUTION));
  sharpness.click(IDCANCEL);
  window.click(IDOK);
  EXPECT_EQ(result().dmClaimPrintMode, 0) << "only for photos";
}

TEST_F(Options, EndMirrorWritingWithIronOnPaper) {
  record.dmMediaType = LCDEVMODE::kIronOnPaper, record.dmMirror = 1;
  DeskWindow window = open();
  openMenu(window).click(IDC_DETECTION_ITEM);
  DeskWindow detection = desk->window("Paper detection");
  // Makes sure that detection is on, whatever the dialog began with. The next two clicks turn it
  // off and on again, so it ends on and is chosen anew.
  if (!detection.isChecked(IDC_DETECT)) detection.click(IDC_DETECT);
  detection.click(IDC_DETECT).click(IDC_DETECT).click(IDOK);
  window.click(IDOK);
  EXPECT_EQ(result().dmMediaType, LCDEVMODE::kDetectedPaper);
  EXPECT_EQ(record.dmMirror, 0);
}

}  // namespace
}  // namespace kiv
