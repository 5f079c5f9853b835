// The main window, from its opening to OK.

#include <sstream>

#include "driver/settings/PaperTable.h"
#include "platform/computer/Growth.h"
#include "platform/computer/RegistryFault.h"
#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"
#include "ui/prefs/resources/pictures.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Quality;
using platform::DeskWindow;
using testing::ElementsAre;

// Compares what a test gets from the played preferences: the flaws of a window beyond the expected
// one, and the fields of the record that changed.
class Window : public PlayedPreferences {
protected:
  using PlayedPreferences::PlayedPreferences;

  /// But for the summary, which stands on the page selector.
  static std::string flawsOf(const DeskWindow& window) {
    // One flaw per line. Lines that begin with the selector's number, an empty text and "and" are
    // dropped; the others keep their order, so without others the result is empty.
    std::istringstream all(window.flaws());
    std::string others;
    for (std::string flaw; std::getline(all, flaw);)
      if (!flaw.starts_with(std::to_string(IDC_SELECTOR) + " \"\" and ")) others += flaw + '\n';
    return others;
  }

  /// The bytes that differ, each field by its place.
  std::map<size_t, LONG> changesSince(const LCDEVMODE& before) const {
    std::map<size_t, LONG> changes;
    // A key is the offset of a LONG from the start of the record. The friendly name in front is
    // skipped, so a change there goes unnoticed.
    for (size_t byte = sizeof before.dmPrinterFriendlyName; byte < sizeof before; byte += sizeof(LONG)) {
      LONG was, is;
      memcpy(&was, reinterpret_cast<const char*>(&before) + byte, sizeof was);
      memcpy(&is, reinterpret_cast<const char*>(&record) + byte, sizeof is);
      if (was != is) changes[byte] = is;
    }
    return changes;
  }
};

struct WindowOfB : Window {
  WindowOfB() : Window(productB()) {}
};

TEST_F(Window, ChangesNothingByOpening) {
  const LCDEVMODE before = record;
  DeskWindow window = open();
  keepPicture(window, "preferences-A");
  EXPECT_EQ(flawsOf(window), "");
  window.click(IDOK);
  result();
  // That it was accepted, that all sheets of a poster would be printed, and what would come back after a layout.
  std::map<size_t, LONG> changes{{256, 1}, {568, 1}, {572, 1}, {576, 1}, {580, -99}, {584, 1}, {588, 257}};
  // Sixteen LONGs in a row, one per sheet: sheet 0 is at 388, sheet 15 at 388 + 4 * 15 = 448.
  for (size_t sheet = 0; sheet < 16; ++sheet) changes[388 + 4 * sheet] = 1;
  EXPECT_EQ(changesSince(before), changes);

  const LCDEVMODE accepted = record;
  open().click(IDCANCEL);
  result();
  // Measured from the accepted record, so the changes above don't count again: Cancel only turns
  // the 1 at 256 into 3.
  EXPECT_EQ(changesSince(accepted), (std::map<size_t, LONG>{{256, 3}}));
}

class Qualities : public Window {
protected:
  using Window::Window;

  struct Opened {
    LONG before, after;
  };
  void expectAfterOpening(std::initializer_list<Opened> cases) {
    // Each case starts from this copy; otherwise what one OK stored would leak into the next.
    const LCDEVMODE start = record;
    for (const Opened& opened : cases) {
      record = start;
      record.dmPrintQuality = opened.before;
      open().click(IDOK);
      EXPECT_EQ(result().dmPrintQuality, opened.after) << opened.before;
    }
  }
};
struct QualitiesOfB : Qualities {
  QualitiesOfB() : Qualities(productB()) {}
};

TEST_F(Qualities, StayUnlessTheProductHasNoSuchOne) {
  // The first three are kept; 600 isn't among the product's qualities and comes back as -99.
  expectAfterOpening({{-99, -99}, {-2, -2}, {-4, -4}, {600, -99}});
}
TEST_F(QualitiesOfB, StayUnlessTheProductHasNoSuchOne) {
  // Product B turns -99 into -2, though the product above keeps it.
  expectAfterOpening({{-99, -2}, {-1, -1}, {-4, -4}});
  record.dmPrintQuality = kBest;
  DeskWindow window = open();
  EXPECT_TRUE(window.isChecked(IDC_BEST));
  window.click(IDCANCEL);
}

TEST_F(WindowOfB, TakesBorderlessPaperFromAPrinterThatHasMargins) {
  record.dmPaperCategory = 0x10000000;
  record.dmPaperSize = kA4Borderless;
  open().click(IDOK);
  EXPECT_EQ(result().dmPaperCategory, 0);
  EXPECT_EQ(result().dmPaperSize, DMPAPER_A4);
}

TEST_F(WindowOfB, KeepsDraftWhilePeopleLeafThroughThePages) {
  DeskWindow window = open();
  keepPicture(window, "preferences-B");
  EXPECT_EQ(flawsOf(window), "");
  window.click(IDC_DRAFT);
  // Leaving the quality page must not lose the choice, and the summary has to show it while that
  // page is hidden.
  showTab(window, kPaperTab);
  EXPECT_EQ(window.text(IDC_QUALITY_VALUE), "Draft");
  EXPECT_TRUE(shows(window, IDC_QUALITY_SUMMARY, PIC_IS_DRAFT));
  keepPicture(window, "preferences-paper");
  showTab(window, kQualityTab);
  window.click(IDOK);
  EXPECT_EQ(result().dmPrintQuality, kDraft);
}

TEST_F(Window, CanBeUsedWithTheKeysAlone) {
  DeskWindow window = open();
  window.key("Alt+I").type("12").key("Alt+C").key("l").key("Enter");
  EXPECT_EQ(result().dmReturnState, LCDEVMODE::kAccepted);
  EXPECT_EQ(record.dmCopies, 12);
  EXPECT_EQ(record.dmCollate, 0);
  EXPECT_EQ(record.dmPageOrder, LCDEVMODE::kFirstPageFirst);
  open().key("Alt+I").key("Escape");
  EXPECT_EQ(result().dmReturnState, LCDEVMODE::kCancelled);
}

TEST_F(Window, LeavesKeysWithoutALetterToTheButtons) {
  DeskWindow window = open();
  window.key("Shift+Tab");
  while (!window.hasFocus(IDOK)) window.key("Tab");
  // Right stands for no letter, so it must reach the dialog's own handling and move the focus from
  // OK to Cancel.
  window.key("Right");
  EXPECT_TRUE(window.hasFocus(IDCANCEL));
  window.key("Alt+F4");
  EXPECT_EQ(result().dmReturnState, LCDEVMODE::kCancelled);
}

TEST_F(Window, ExplainsTheControlWithTheFocus) {
  DeskWindow window = open();
  window.click(IDC_NORMAL);
  std::string shown;
  // Presses the key, waits until the help file has grown, and returns only what it gained. shown
  // keeps the whole file so far: if it had 20 characters and now has 27, the last 7 come back.
  auto next = [&](const char* key) {
    window.key(key);
    desk->until([&] { return platform::Computer::own().read("C:\\help.txt").size() > shown.size(); });
    const size_t before = shown.size();
    shown = platform::Computer::own().read("C:\\help.txt");
    return shown.substr(before);
  };
  // The command, and the topic.
  EXPECT_TRUE(next("F1").starts_with("8 2 ")) << shown;
  // The Menu key asks for the same topic, 2, by another command, 10 instead of 8.
  EXPECT_TRUE(next("Menu").starts_with("10 2 ")) << shown;
  window.click(IDC_COPIES);
  EXPECT_TRUE(next("F1").starts_with("8 5 ")) << shown;
  // Around the pages there is the help of the whole page.
  showTab(window, kPaperTab);
  EXPECT_TRUE(next("F1").starts_with("-n16 ")) << shown;
  window.click(IDCANCEL);
}

TEST_F(Window, LetsTabRunThroughAllOfIt) {
  DeskWindow window = open();
  // The first control is listed again at the end, to prove that Tab wraps around. Each check comes
  // before its key, so the first one is about the focus at opening.
  for (int id : {IDC_AUTOMATIC, IDC_GRAYSCALE, IDC_SHARPEN, IDC_DETECT_MEDIA, IDC_MEDIA_LINK, IDC_PAPERS_LINK,
                 IDC_COPIES, IDC_LAST_PAGE_FIRST, IDC_SELECTOR, IDC_TASKS, IDC_SAVED_SETTINGS, IDC_OPTIONS,
                 IDOK, IDCANCEL, IDC_HELP_BUTTON, IDC_AUTOMATIC}) {
    EXPECT_TRUE(window.hasFocus(id)) << id;
    if (id == IDC_SELECTOR) {
      // The arrows turn the page and leave the focus here. Up has to undo Down, as the last stop,
      // IDC_AUTOMATIC, is on the quality page.
      window.key("Down");
      EXPECT_TRUE(window.hasFocus(IDC_SELECTOR));
      EXPECT_FALSE(window.isVisible(IDC_DRAFT));
      window.key("Up");
      EXPECT_TRUE(window.isVisible(IDC_DRAFT));
    }
    window.key("Tab");
  }
  window.click(IDCANCEL);
}

TEST_F(Window, TurnsItsPagesFromWhereverTheFocusIs) {
  DeskWindow window = open();
  // Sizes stand for the paper page, the poster for layout and draft for quality. The steps go once
  // around forwards and once back, so they end on the page they began with and can run twice.
  const struct {
    const char* key;
    int shown;
  } steps[] = {{"Ctrl+Tab", IDC_SIZES},        {"Ctrl+PageDown", IDC_POSTER}, {"Ctrl+Tab", IDC_DRAFT},
               {"Ctrl+Shift+Tab", IDC_POSTER}, {"Ctrl+PageUp", IDC_SIZES},    {"Ctrl+PageUp", IDC_DRAFT}};
  for (const bool isOnSelector : {false, true}) {
    if (isOnSelector)
      while (!window.hasFocus(IDC_SELECTOR)) window.key("Tab");
    for (const auto& [key, shown] : steps) {
      window.key(key);
      EXPECT_TRUE(window.isVisible(shown)) << key;
      EXPECT_EQ(window.hasFocus(IDC_SELECTOR), isOnSelector) << key;
    }
  }
  // Whose own keys these are without Ctrl.
  showTab(window, kPaperTab).click(IDC_SIZES).key("Ctrl+PageUp");
  EXPECT_TRUE(window.isVisible(IDC_DRAFT));
  window.click(IDCANCEL);
}

TEST_F(Window, SumsUpTheSettings) {
  const LCDEVMODE start = record;
  // Opens the window on the record, compares and cancels. The record is reset last, so each case
  // sets only what differs from the start.
  auto expectSummary = [&](const std::vector<std::string>& texts, UINT quality, UINT paper, UINT layout) {
    DeskWindow window = open();
    std::vector<std::string> seen;
    for (int id : {IDC_QUALITY_VALUE, IDC_MEDIA_VALUE, IDC_SIZE_VALUE, IDC_ORIENTATION_VALUE,
                   IDC_LAYOUT_VALUE, IDC_DUPLEX_VALUE})
      seen.push_back(window.text(id));
    EXPECT_EQ(seen, texts);
    EXPECT_TRUE(shows(window, IDC_QUALITY_SUMMARY, quality)) << quality;
    EXPECT_TRUE(shows(window, IDC_PAPER_SUMMARY, paper)) << paper;
    EXPECT_TRUE(shows(window, IDC_LAYOUT_SUMMARY, layout)) << layout;
    window.click(IDCANCEL);
    result();
    record = start;
  };
  record.dmPrintQuality = kBest, record.dmColor = DMCOLOR_MONOCHROME,
  record.dmOrientation = DMORIENT_LANDSCAPE, record.dmMediaType = LCDEVMODE::kPhotoCard;
  record.dmJFOption = LCDEVMODE::kPoster, record.dmPosterRows = record.dmPosterColumns = 3;
  expectSummary({"Photo", "Photo card", "A4 210 x 297 mm", "Landscape", "Poster", "Off"}, PIC_IS_BEST_IN_GRAY,
                PIC_A4_CARDS, PIC_IS_3_BY_3);

  record.dmPrintQuality = kBetter, record.dmColor = DMCOLOR_MONOCHROME, record.dmPaperSize = DMPAPER_USER,
  record.dmCustomPaperUnits = LCDEVMODE::kMillimetres;
  // In 1/300 inch: 2550 / 300 * 25.4 = 215.9 and 3300 / 300 * 25.4 = 279.4, shown as 216 and 279
  // mm.
  record.dmCustomPaperWidth = 2550, record.dmCustomPaperLength = 3300;
  record.dmMediaType = LCDEVMODE::kLastPhotoPaper, record.dmRegion = 3,
  record.dmJFOption = LCDEVMODE::kSeveralPages, record.dmNupPages = 3;
  record.dmDuplex = DMDUP_HORIZONTAL;
  expectSummary({"Photo", "Photo paper Light", "216 x 279 mm", "Portrait", "Several pages", "At the head"},
                PIC_IS_BETTER_IN_GRAY, 5186, PIC_IS_3_PAGES_BOUND_AT_HEAD);

  record.dmPaperCategory = kBanner, record.dmPaperSize = kLetterBanner,
  record.dmOrientation = DMORIENT_LANDSCAPE;
  expectSummary(
      {"Automatic", "Detected automatically", "Letter banner 8.5 x 11 in", "Landscape", "Banner", "Off"},
      PIC_IS_AUTOMATIC, 5172, PIC_IS_BANNER_LANDSCAPE);
}

TEST_F(Window, WorksForWhoMayNotWriteThePrintersKeys) {
  const platform::RegistryFault defaults("Default Dev Mode"), media("Auto Media"), menu("Show On Startup");
  record.dmMediaType = LCDEVMODE::kTransparency, record.dmJFOption = LCDEVMODE::kPoster;
  const LCDEVMODE start = record;
  open().click(IDCANCEL);
  EXPECT_EQ(result().dmReturnState, LCDEVMODE::kCancelled);

  // The first round may have changed the record, so the second gets the same settings again.
  record = start;
  DeskWindow window = open();
  window.key("d");
  desk->window("Settings that do not go together").click(IDOK);
  window.click(IDOK);
  EXPECT_EQ(result().dmReturnState, LCDEVMODE::kAccepted);
  EXPECT_EQ(record.dmJFOption, LCDEVMODE::kNormalLayout);
}

TEST_F(Window, LeavesNothingBehind) {
#ifdef HOUSE_SANITIZED  // a window takes ten times as long there
  constexpr int kOften = 10;
#else
  // Spread over 100 openings, the heap limit below leaves less than 10,000 bytes for each.
  constexpr int kOften = 100;
#endif
  auto openOften = [this](int times) {
    for (int i = 0; i < times; ++i) {
      open().click(IDCANCEL);
      result();
    }
    desk.emplace();  // waits for the end of the windows' threads: the result comes a moment earlier
  };
  // Files and threads are the desk's own: it watches the windows from this process.
  openOften(1);
  // Measured after one opening, so that what is loaded once and kept doesn't count as left behind.
  const platform::Usage before = platform::measureUsage();
  openOften(kOften);
  const platform::Usage after = platform::measureUsage();
  EXPECT_EQ(after.windows, before.windows);
  EXPECT_EQ(after.gdiObjects, before.gdiObjects);
  // The computer remembers some of what it was asked, and lets it go from time to time.
  EXPECT_LT(after.heap, before.heap + 1'000'000);

  unload();
  // GetModuleHandleA only finds libraries that are loaded and doesn't hold on to them, so asking
  // can't keep one in memory.
  for (const char* library : {"vr__prp.dll", "vrkbprpr.dll", "vrkbprpb.dll"})
    EXPECT_FALSE(GetModuleHandleA(library)) << library;
}

}  // namespace
}  // namespace kiv
