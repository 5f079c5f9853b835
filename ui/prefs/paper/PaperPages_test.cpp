// The paper pages, in the window of the preferences.

#include <prsht.h>

#include "driver/settings/PaperTable.h"
#include "platform/computer/RegistryFault.h"
#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"
#include "ui/prefs/expectControls.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;
using platform::DeskWindow;
using testing::ElementsAre;

struct PaperPages : PlayedPreferences {
  using PlayedPreferences::PlayedPreferences;

  /// The last row: the wheel turns the list that has the focus.
  static void chooseOwnSize(DeskWindow& window) {
    // Choosing the marked row first gives the list the focus. That row must not be "Custom size"
    // itself, as a click on it opens the dialog.
    window.choose(IDC_SIZES, window.chosen(IDC_SIZES)).choose(IDC_SIZES, "Custom size");
  }
};
/// With two trays.
struct PaperPagesOfB : PaperPages {
  PaperPagesOfB() : PaperPages(PlayedOptions(PlayedOptions::kOffice).set("IDO_DEFAULT_IWANTTO_MENU", 0)) {
    record.dmMediaType = record.dmMediaType1 = record.dmMediaType2 = kPlainPaper;
  }
};

TEST_F(PaperPages, GiveBackTheLetterAfterABannerAndBorderlessPaper) {
  // Three copies and an explicit page order, so that a value changed for the banner or the
  // borderless paper and not given back shows at the end.
  record.dmCopies = 3, record.dmPageOrder = LCDEVMODE::kFirstPageFirst, record.dmMediaType = kPlainPaper;
  DeskWindow window = open(kPaperTab);
  window.click(IDC_BANNER);
  keepPicture(window, "preferences-paper-banner");
  // Straight from the banner: neither kind remembers the other, so plain paper has to bring back
  // the A4 from before both.
  window.click(IDC_BORDERLESS);
  // Closes the notice that OnBorderless opens; the page waits until then.
  desk->window(kPrinter).key("Enter");
  keepPicture(window, "preferences-paper-borderless");
  window.click(IDC_PLAIN).click(IDOK);
  result();
  EXPECT_EQ(record.dmCopies, 3);
  EXPECT_EQ(record.dmCollate, 1);
  EXPECT_EQ(record.dmPageOrder, LCDEVMODE::kFirstPageFirst);
  EXPECT_EQ(record.dmOrientation, DMORIENT_PORTRAIT);
  EXPECT_EQ(record.dmDuplex, DMDUP_SIMPLEX);
  EXPECT_EQ(record.dmPaperSize, DMPAPER_A4);
  EXPECT_EQ(record.dmPaperCategory, 0);
  EXPECT_EQ(record.dmJFOption, LCDEVMODE::kNormalLayout);
}

TEST_F(PaperPages, KeepAnEnvelopeWhatItIs) {
  record.dmPaperSize = DMPAPER_ENV_C5, record.dmPaperCategory = static_cast<LONG>(kEnvelope),
  record.dmOrientation = DMORIENT_LANDSCAPE;
  DeskWindow window = open(kPaperTab);
  keepPicture(window, "preferences-paper-envelope");
  // Eight envelopes and "Custom size".
  EXPECT_EQ(window.rows(IDC_SIZES).size(), 9);
  EXPECT_EQ(window.chosen(IDC_SIZES), "C5 envelope 162 x 229 mm");
  chooseOwnSize(window);
  // Cancelling has to bring back the size from before the dialog, and its mark in the list.
  desk->window("Custom size").click(IDCANCEL);
  EXPECT_EQ(window.chosen(IDC_SIZES), "C5 envelope 162 x 229 mm");
  // Goes to the last row before "Custom size": of the rows 0 to 8 that is 7, and Up then leads to
  // 6.
  window.key("PageDown");
  EXPECT_EQ(window.chosen(IDC_SIZES), "A2 envelope 4.38 x 5.75 in");
  window.key("Up");
  EXPECT_EQ(window.chosen(IDC_SIZES), "7 3/4 envelope 3.88 x 7.5 in");
  // A banner and back again, by way of the layout. What returns must be the envelope chosen by key
  // and not the C5 of the beginning, so the keys have to remember a size just as a click does.
  showTab(window, kLayoutTab).click(IDC_BANNER).click(IDC_NORMAL_LAYOUT).click(IDOK);
  result();
  EXPECT_EQ(record.dmPaperSize, DMPAPER_ENV_MONARCH);
  EXPECT_EQ(record.dmPaperCategory, static_cast<LONG>(kEnvelope));
  EXPECT_EQ(record.dmOrientation, DMORIENT_LANDSCAPE);
}

TEST_F(PaperPages, PrintOnWhatIsMarkedByAnyKey) {
  // From Legal in row 1, Left leads to row 0 and Right to row 2. End stops short of "Custom size",
  // and "c", which fits that row alone, leaves the mark where it is.
  const struct {
    std::vector<const char*> keys;
    const char* marked;
    LONG size;
  } kWays[] = {
      {{"Home"}, "Letter 8.5 x 11 in", DMPAPER_LETTER},
      {{"Left"}, "Letter 8.5 x 11 in", DMPAPER_LETTER},
      {{"Right"}, "Executive 7.25 x 10.5 in", DMPAPER_EXECUTIVE},
      {{"End"}, "Photo 5 x 7 in", 307},
      {{"h"}, "Hagaki 100 x 148 mm", 300},
      {{"Home", "c"}, "Letter 8.5 x 11 in", DMPAPER_LETTER},  // "Custom size" would ask for one
  };
  for (const auto& [keys, marked, size] : kWays) {
    // Set anew in each round, because OK has left the size of the round before in the record.
    record.dmPaperSize = record.dmSavePaperSize1 = DMPAPER_LEGAL;
    DeskWindow window = open(kPaperTab);
    // Gives the list the focus: takesKey heeds only messages to the list's own window.
    window.choose(IDC_SIZES, "Legal 8.5 x 14 in");
    for (const char* key : keys) window.key(key);
    EXPECT_EQ(window.chosen(IDC_SIZES), marked);
    window.click(IDOK);
    EXPECT_EQ(result().dmPaperSize, size) << marked;
  }
}

TEST_F(PaperPages, TakeASizeOfOnesOwn) {
  DeskWindow window = open(kPaperTab);
  chooseOwnSize(window);
  DeskWindow size = desk->window("Custom size");
  EXPECT_EQ(size.text(IDC_SIZE_WIDTH), "210");
  EXPECT_EQ(size.text(IDC_SIZE_HEIGHT), "297");
  // Enter must not close the dialog with a width out of range; the lines below still read from it.
  size.type(IDC_SIZE_WIDTH, "999").key("Enter");
  EXPECT_EQ(size.text(IDC_SIZE_WARNING), "The width must be from 76 to 216 mm.");
  EXPECT_FALSE(size.isEnabled(IDOK));
  size.type(IDC_SIZE_WIDTH, "100").type(IDC_SIZE_HEIGHT, "150").click(IDC_INCHES);
  // 100 mm / 25.4 = 3.94 and 150 mm / 25.4 = 5.91, shown with one decimal.
  EXPECT_EQ(size.text(IDC_SIZE_WIDTH), "3.9");
  EXPECT_EQ(size.text(IDC_SIZE_HEIGHT), "5.9");
  // A comma serves as the decimal point too. 7.4 x 25.4 = 187.96, shown as 188, and 10 x 25.4 =
  // 254.
  size.type(IDC_SIZE_WIDTH, "7,4").type(IDC_SIZE_HEIGHT, "10.0").click(IDC_MILLIMETRES);
  EXPECT_EQ(size.text(IDC_SIZE_WIDTH), "188");
  EXPECT_EQ(size.text(IDC_SIZE_HEIGHT), "254");
  size.click(IDOK);
  EXPECT_EQ(window.text(IDC_SIZE_VALUE), "188 x 254 mm");
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmPaperSize, DMPAPER_USER);
  // The record counts in 300ths of an inch: 7.4 x 300 = 2220 and 10 x 300 = 3000, though the size
  // was left in millimetres.
  EXPECT_EQ(record.dmCustomPaperWidth, 2220);
  EXPECT_EQ(record.dmCustomPaperLength, 3000);
  EXPECT_EQ(record.dmCustomPaperUnits, LCDEVMODE::kMillimetres);
}

TEST_F(PaperPages, ExplainBorderlessPaperUntilItsReaderKnows) {
  // 0 as long as the notice is still to be shown, 1 once its reader has ticked the box and pressed
  // OK.
  auto isKnown = [] { return setting("TSA", "E2EShowAlert"); };
  DeskWindow window = open(kPaperTab);
  window.click(IDC_BORDERLESS);
  DeskWindow notice = desk->window(kPrinter);
  keepPicture(notice, "preferences-borderless-notice");
  EXPECT_EQ(notice.flaws(), "");
  expectControls(notice, {IDC_BORDERLESS_NOTICE, IDC_NOT_AGAIN, IDOK});
  // Leaving by Escape does not count as knowing, so the next click shows the notice again,
  // although the paper is borderless already.
  notice.key("Escape");
  EXPECT_EQ(isKnown(), 0);

  window.click(IDC_BORDERLESS);
  // A new window, so the handle of the closed one will not do.
  notice = desk->window(kPrinter);
  notice.click(IDC_NOT_AGAIN).click(IDOK);
  EXPECT_EQ(isKnown(), 1);
  EXPECT_TRUE(window.isActive());
  EXPECT_TRUE(window.hasFocus(IDC_BORDERLESS));
  // Now the notice stays away: the page would not be active behind it.
  window.click(IDC_PLAIN).click(IDC_BORDERLESS);
  EXPECT_TRUE(window.isActive());
  window.click(IDCANCEL);
  result();
}

TEST_F(PaperPages, LetGoWhoMayNotTurnTheNoticeOff) {
  // Written before the fault on the same value begins, so that the notice is sure to open. The
  // fault lasts until the end of the test.
  RegistryKey("Printers\\Office\\GUI\\TSA", true, HKEY_CURRENT_USER).setValue("E2EShowAlert", DWORD{0});
  const platform::RegistryFault fault("E2EShowAlert");
  DeskWindow window = open(kPaperTab);
  window.click(IDC_BORDERLESS);
  DeskWindow notice = desk->window(kPrinter);
  notice.click(IDC_NOT_AGAIN).click(IDOK);
  // The notice has to close even where the wish cannot be kept.
  EXPECT_TRUE(notice.isGone());
  window.click(IDCANCEL);
  result();
}

TEST_F(PaperPagesOfB, TakeLettersAloneFromTheSecondTray) {
  const auto isLetterOrA4 = ElementsAre("Letter 8.5 x 11 in", "A4 210 x 297 mm");
  // A5 is a size that the second tray does not take, so giving it up and getting it back can both
  // be seen.
  record.dmDefaultSource = LCDEVMODE::kAnyTray, record.dmPaperSize = record.dmSavePaperSize1 = DMPAPER_A5;
  const LCDEVMODE start = record;
  DeskWindow window = open(kPaperTab);
  keepPicture(window, "preferences-paper-trays");
  // The envelope is chosen first, so the tray has to end it and go back to plain paper.
  window.click(IDC_ENVELOPE).click(IDC_SECOND_TRAY);
  keepPicture(window, "preferences-paper-second-tray");
  EXPECT_FALSE(window.isVisible(IDC_ENVELOPE));
  EXPECT_FALSE(window.isVisible(IDC_BANNER));
  EXPECT_TRUE(window.isChecked(IDC_PLAIN));
  EXPECT_THAT(window.rows(IDC_SIZES), isLetterOrA4);
  window.key("Alt+A");
  EXPECT_TRUE(window.isChecked(IDC_PLAIN));
  window.choose(IDC_SIZES, "Letter 8.5 x 11 in").click(IDOK);
  result();
  EXPECT_EQ(record.dmDefaultSource, LCDEVMODE::kSecondTray);
  EXPECT_EQ(record.dmPaperSize, DMPAPER_LETTER);
  EXPECT_EQ(record.dmPaperCategory, 0);
  EXPECT_EQ(record.dmOrientation, DMORIENT_PORTRAIT);

  // The OK above has changed the record; the next part begins again from the same settings.
  record = start;
  window = open(kLayoutTab);
  window.click(IDC_DUPLEX);
  showTab(window, kPaperTab).click(IDC_BOTH_TRAYS);
  EXPECT_THAT(window.rows(IDC_SIZES), isLetterOrA4);
  // The same button switches both trays off again, and with them goes the limit to two sizes.
  window.click(IDC_BOTH_TRAYS);
  EXPECT_EQ(window.chosen(IDC_SIZES), "A5 148 x 210 mm") << "as before";
  window.click(IDCANCEL);
  result();

  record = start;
  // The other way round: the second tray is there first and the banner comes from the layout page,
  // so here the tray has to give way.
  record.dmDefaultSource = LCDEVMODE::kSecondTray;
  open(kLayoutTab).click(IDC_BANNER).click(IDOK);
  result();
  EXPECT_EQ(record.dmDefaultSource, LCDEVMODE::kFirstTray);
  EXPECT_EQ(record.dmPaperSize, kA4Banner);
}

TEST_F(PaperPagesOfB, GiveBackTheTrayAfterABannerOfTheTask) {
  record.dmDefaultSource = LCDEVMODE::kSecondTray;
  DeskWindow window = open();
  window.key("Alt+T").key("a");
  desk->window("Print a banner").click(IDOK);
  showTab(window, kPaperTab);
  // The task moves the feed to the first tray, which the page must show while the banner lasts.
  EXPECT_TRUE(window.isChecked(IDC_FIRST_TRAY));
  showTab(window, kLayoutTab).click(IDC_NORMAL_LAYOUT).click(IDOK);
  EXPECT_EQ(result().dmDefaultSource, LCDEVMODE::kSecondTray);
}

TEST_F(PaperPagesOfB, PutRightWhatNoPrinterCanDo) {
  // A banner from the second tray, as another program may want it.
  record.dmPaperCategory = kBanner, record.dmPaperSize = kA4Banner,
  record.dmDefaultSource = LCDEVMODE::kSecondTray;
  record.dmUseBothTrays = 1;
  // Opening the page is enough to put the settings right: the banner stays, and the tray and the
  // use of both give way. OK then writes that without any choice having been made.
  DeskWindow window = open(kPaperTab);
  EXPECT_TRUE(window.isChecked(IDC_BANNER));
  EXPECT_EQ(window.chosen(IDC_SIZES), "A4 banner 210 x 297 mm");
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmDefaultSource, LCDEVMODE::kFirstTray);
  EXPECT_EQ(record.dmUseBothTrays, 0);
  EXPECT_EQ(record.dmPaperSize, kA4Banner);
}

TEST_F(PaperPages, HaveAnotherOneThatGoesByMaterial) {
  record.dmMediaType = kGlossyPaper;
  DeskWindow window = open();
  // The property sheet is the first child of the window that bears the printer's name.
  const HWND sheet = GetWindow(FindWindowA(nullptr, kPrinter), GW_CHILD);
  // Pages count from 0, so this is the fourth.
  SendMessageA(sheet, PSM_SETCURSEL, 3, 0);
  keepPicture(window, "preferences-paper-material");
  expectControls(window, {IDC_PAPER_HEADING, IDC_SIZES_HEADING, IDC_PLAIN_MEDIA, IDC_TRANSPARENCY});
  EXPECT_TRUE(window.isChecked(IDC_GLOSSY_MEDIA));
  window.click(IDC_IRON_ON_MEDIA);
  EXPECT_TRUE(window.isChecked(IDC_IRON_ON_MEDIA));
  EXPECT_EQ(window.chosen(IDC_SIZES), "A4 210 x 297 mm");
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmMediaType, kIronOnPaper);
  // Nobody has asked for the mirror: it comes with the iron-on paper.
  EXPECT_EQ(record.dmMirror, 1);
}

}  // namespace
}  // namespace kiv
