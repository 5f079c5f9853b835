// Quality, copies and paper, as people choose them.

#include "driver/settings/DevModeOperations.h"
#include "driver/settings/PaperTable.h"
#include "ui/prefs/PlayedPreferences.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/pictures.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;
using enum LCDEVMODE::Quality;
using platform::DeskWindow;

// The fixture for the quality page. The constructors come from PlayedPreferences, so a derived
// fixture can hand over another product. A test fills record, port or ink before open(), works the
// window as a person would, and then compares what the window shows or what result() brings back.
class Quality : public PlayedPreferences {
protected:
  using PlayedPreferences::PlayedPreferences;

  // The inner call runs first and hands its window to the outer one, so this goes to the paper tab
  // and then back to the quality tab.
  static void leafAway(DeskWindow& window) { showTab(showTab(window, kPaperTab), kQualityTab); }
  // Points count from the top left corner of IDC_PAGES, so the window around it may change without
  // new numbers here. With that corner at (100, 50), the point {205, 14} is read at (305, 64). A
  // failure names the point as the test wrote it, not its place in the window.
  void expectColours(const DeskWindow& window, const char* colour, std::initializer_list<POINT> points) {
    const platform::Area selector = window.area(IDC_PAGES);
    for (POINT point : points)
      EXPECT_EQ(window.colour(selector.x + point.x, selector.y + point.y), colour)
          << point.x << ", " << point.y;
  }
};
struct QualityOfB : Quality {
  QualityOfB() : Quality(productB()) {}
};

TEST_F(Quality, ShowsHowCopiesWillLie) {
  DeskWindow window = open();
  // Ctrl+A selects the 3, so 12 replaces it instead of following it.
  window.key("Alt+I").type("3").key("Ctrl+A").type("12");
  EXPECT_EQ(window.text(IDC_COPIES), "12");
  EXPECT_TRUE(shows(window, IDC_COLLATION_PICTURE, PIC_COLLATED_LAST_FIRST));
  // Each key changes one thing about the picture: this one ends collating while the last page
  // still comes first, and the next one turns the page order round.
  window.key("Alt+C");
  EXPECT_TRUE(shows(window, IDC_COLLATION_PICTURE, PIC_COPIES_LAST_FIRST));
  // The letter works without Alt because the focus is on a check box now, which takes no text. In
  // the field of the copies it would be input.
  window.key("l");
  EXPECT_TRUE(shows(window, IDC_COLLATION_PICTURE, PIC_COPIES));
  // No copies at all cannot be asked for: 0 becomes 1. With one copy there is nothing to collate,
  // so that box is disabled too.
  window.key("Alt+I").type("0");
  EXPECT_EQ(window.text(IDC_COPIES), "1");
  EXPECT_TRUE(shows(window, IDC_COLLATION_PICTURE, PIC_ONE_COPY));
  EXPECT_FALSE(window.isEnabled(IDC_COLLATE));
  window.click(IDCANCEL);
}

TEST_F(Quality, KeepsResolutionAndPaper) {
  record.dmRegion = 2;
  DeskWindow window = open();
  // The paper has to come before the photo, because the resolution that a photo gets depends on
  // it: Finest here, but only Fine on plain paper.
  window.click(IDC_CHOOSE_MEDIA).choose(IDC_MEDIA, "Photo paper Gold").click(IDC_PHOTO);
  EXPECT_EQ(window.chosen(IDC_RESOLUTION), "Finest");
  window.choose(IDC_RESOLUTION, "Fine");
  // Both the resolution and the paper must outlive a change of tabs, though Finest would be the
  // page's own choice for this paper.
  leafAway(window);
  window.click(IDC_CHOOSE_MEDIA).click(IDOK);
  // What result() returns is not needed here, but it has to run before the fields of record are
  // compared.
  result();
  EXPECT_EQ(record.dmPrintQuality, kBetter);
  // The list's "Fine" is kBetter in the record, and it has to arrive in the saved quality as well
  // as in the current one.
  EXPECT_EQ(record.dmSavePrintQuality, kBetter);
  EXPECT_EQ(record.dmMediaType, kPhotoPaper);
  EXPECT_EQ(record.dmMediaType1, kPhotoPaper);
  EXPECT_EQ(record.dmMediaType2, kDetectedPaper);
  EXPECT_EQ(record.dmAutoMedia, 0);
}

// What the window or the driver does not know comes out of the printer as plain paper.
TEST_F(Quality, OffersOnlyPaperThatAllKnow) {
  // The window and getOfferedMedia() must get the same region, or the two lists could not be
  // compared.
  constexpr LONG kRegion = 2;
  record.dmRegion = kRegion;
  DeskWindow window = open();
  window.click(IDC_CHOOSE_MEDIA);
  const std::vector<std::string> names = window.rows(IDC_MEDIA);
  for (const std::string& name : names) {
    // Each name is chosen and read back. A paper that the settings do not keep would show as
    // another row, or would move the choice away from IDC_CHOOSE_MEDIA.
    window.choose(IDC_MEDIA, name);
    EXPECT_EQ(window.chosen(IDC_MEDIA), name);
    EXPECT_TRUE(window.isChecked(IDC_CHOOSE_MEDIA)) << name;
  }
  window.click(IDCANCEL);

  const std::vector<Media> offered = getOfferedMedia(PhotoPaperNames(), kRegion);
  EXPECT_EQ(offered.size(), names.size());
  for (const Media& media : offered) {
    // A new record for each paper, all zero but for size and type, so that nothing from the paper
    // before has a say in what ValidateDevMode() does.
    DriverDevMode settings{};
    settings.general.dmPaperSize = DMPAPER_A4;
    settings.general.dmMediaType = static_cast<DWORD>(media.type);
    ValidateDevMode(settings);
    EXPECT_EQ(settings.general.dmMediaType, static_cast<DWORD>(media.type));
  }
}

TEST_F(Quality, RefusesTheHighestResolutionOnPlainPaper) {
  record.dmMediaType = kPlainPaper;
  DeskWindow window = open();
  window.click(IDC_PHOTO);
  EXPECT_EQ(window.chosen(IDC_RESOLUTION), "Fine");
  window.choose(IDC_RESOLUTION, "Finest");
  // The choice opens a message in a window of its own. It has to be fetched from the desk and
  // closed before the page can be used again.
  DeskWindow refusal = desk->window();
  EXPECT_EQ(refusal.message(), "The finest print needs glossy or photo paper.");
  refusal.click(IDOK);
  // The list goes back to what it showed before the refused choice, and OK then stores that as
  // kBetter.
  EXPECT_EQ(window.chosen(IDC_RESOLUTION), "Fine");
  window.click(IDOK);
  EXPECT_EQ(result().dmPrintQuality, kBetter);
}

TEST_F(Quality, LeavesABannerForPhotoPaper) {
  record.dmPaperCategory = kBanner, record.dmPaperSize = kA4Banner, record.dmOrientation = DMORIENT_LANDSCAPE;
  record.dmPageOrder = LCDEVMODE::kFirstPageFirst, record.dmCollate = 0, record.dmMediaType = kPlainPaper,
  record.dmPrintQuality = kNormalQuality;
  // What was set before the banner, to be brought back when it ends. DMORIENT_PORTRAIT is 1, so
  // the chain below also stores 1 for collating and for the page order; the test expects these as
  // dmCollate 1 and kLastPageFirst.
  record.dmSaveCopies = 5,
  record.dmSaveCollate = record.dmSavePageOrder = record.dmSaveOrientation = DMORIENT_PORTRAIT;
  DeskWindow window = open();
  EXPECT_FALSE(window.isEnabled(IDC_COPIES));
  EXPECT_FALSE(window.isEnabled(IDC_COPIES_ARROWS));
  // Glossy paper ends the banner at once: the 5 saved copies are back in the field before OK is
  // clicked.
  window.choose(IDC_MEDIA, "Glossy paper");
  EXPECT_EQ(window.text(IDC_COPIES), "5");
  EXPECT_TRUE(window.isEnabled(IDC_COPIES));
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmCopies, 5);
  EXPECT_EQ(record.dmCollate, 1);
  EXPECT_EQ(record.dmPageOrder, LCDEVMODE::kLastPageFirst);
  EXPECT_EQ(record.dmOrientation, DMORIENT_PORTRAIT);
  // The size falls back from the A4 banner to the plain A4 sheet, and the category is cleared with
  // it.
  EXPECT_EQ(record.dmPaperSize, DMPAPER_A4);
  EXPECT_EQ(record.dmPaperCategory, 0);
}

/// A printer that cannot say what lies in it keeps the paper that was chosen.
class NetworkPrinter : public Quality {
protected:
  using Quality::Quality;
  // Opens the window and accepts it untouched, so a changed type comes from the program and not
  // from input. Automatic choice must be off both in the record and in the stored setting. It can
  // be called several times in a test, since it sets the port and the type anew each time.
  void expectKept(LONG before, LONG after) {
    port.iPortType = PORTINFO::kNeverSeen;
    record.dmMediaType = before;
    open().click(IDOK);
    EXPECT_EQ(result().dmMediaType, after);
    EXPECT_EQ(record.dmAutoMedia, 0);
    EXPECT_EQ(setting("AUTOMEDIA", "Auto Media"), 0u);
  }
};
struct NetworkPrinterB : NetworkPrinter {
  NetworkPrinterB() : NetworkPrinter(productB()) {}
};
TEST_F(NetworkPrinter, KeepsItsPaper) {
  port.iPortType = PORTINFO::kNeverSeen;
  record.dmMediaType = kGlossyPaper;
  DeskWindow window = open();
  EXPECT_FALSE(window.isEnabled(IDC_DETECT_MEDIA));
  EXPECT_TRUE(window.isChecked(IDC_CHOOSE_MEDIA));
  EXPECT_EQ(window.chosen(IDC_MEDIA), "Glossy paper");
  window.click(IDCANCEL);
  result();
  expectKept(3, 3);
  // Not each number comes back as it was: 257 is stored as 1, while 3 stays 3.
  expectKept(257, 1);
}
TEST_F(NetworkPrinterB, KeepsItsPaper) {
  expectKept(3, 3);
  expectKept(257, 1);
}

// With a photo cartridge nothing prints in grey, but who has chosen that before can take it back.
TEST_F(Quality, IsNotGreyForEver) {
  constexpr DWORD kPhotoCartridge = 0x70;
  ink.iLogCartID2 = kPhotoCartridge;
  record.dmColor = DMCOLOR_MONOCHROME;
  DeskWindow window = open();
  EXPECT_TRUE(window.isChecked(IDC_GRAYSCALE));
  window.click(IDC_GRAYSCALE);
  EXPECT_FALSE(window.isChecked(IDC_GRAYSCALE));
  // Ticks the box and clears it again, which works as long as the page stays in front. After the
  // way to another tab and back the box is clear, and with this cartridge it can no longer be
  // ticked.
  window.click(IDC_GRAYSCALE).click(IDC_GRAYSCALE);
  showTab(window, kLayoutTab);
  showTab(window, kQualityTab);
  EXPECT_FALSE(window.isEnabled(IDC_GRAYSCALE));
  window.click(IDOK);
  EXPECT_EQ(result().dmColor, DMCOLOR_COLOR);
}

TEST_F(Quality, DrawsEngravedLines) {
  DeskWindow window = open();
  expectColours(window, "808080",
                {{205, 14}, {439, 14}, {439, 180}, {219, 15}, {219, 353}, {12, 185}, {209, 185}});
  // Each point lies one pixel past the end of a grey line above: {206, 14} follows {205, 14}, and
  // {219, 354} is below {219, 353}. So the lines may be neither longer nor shorter.
  expectColours(window, "D4D0C8", {{206, 14}, {440, 14}, {219, 354}, {210, 185}});
  // The light edge lies one pixel below the level line, {205, 15} under {205, 14}, and one to the
  // right of the upright one, {220, 15} beside {219, 15}.
  expectColours(window, "FFFFFF", {{205, 15}, {220, 15}});
  window.click(IDCANCEL);
}

}  // namespace
}  // namespace kiv
