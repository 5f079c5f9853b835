// The task menu and what it opens, in the window of the preferences.

#include "driver/settings/PaperTable.h"
#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"
#include "ui/prefs/expectControls.h"
#include "ui/prefs/resources/help.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;
using platform::Computer;
using platform::DeskWindow;
using testing::ElementsAre;
using testing::EndsWith;

/// While the menu slides: each height that its window has had.
std::vector<int> heights;
WNDPROC windowProcedure;
LRESULT CALLBACK noteHeight(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_SIZE) heights.push_back(HIWORD(lParam));
  return CallWindowProcA(windowProcedure, window, message, wParam, lParam);
}

class Tasks : public PlayedPreferences {
protected:
  using PlayedPreferences::PlayedPreferences;

  DeskWindow openMenu(DeskWindow& window) {
    window.key("Alt+T");
    return desk->window();
  }
  DeskWindow openTask(DeskWindow& window, const std::string& letter, const std::string& title) {
    openMenu(window).key(letter);
    return desk->window(title);
  }
  /// The top-level one.
  static HWND handleAt(int x, int y) {
    HWND window = WindowFromPoint({x, y});
    while (GetWindowLongA(window, GWL_STYLE) & LONG{WS_CHILD}) window = GetParent(window);
    return window;
  }
  static HWND handleOf(const DeskWindow& window) {
    return handleAt(window.left() + window.area().width / 2, window.top() + window.area().height / 2);
  }
  /// The last line that the status program has noted.
  std::string startedProgram(int line) {
    std::string lines;
    auto count = [&] { return std::count(lines.begin(), lines.end(), '\n'); };
    desk->until([&] { return lines = Computer::own().read("C:\\started.txt"), count() >= line; });
    return lines.substr(0, lines.rfind('\r'));
  }

  struct Values {
    LONG layout, copies, collate, pageOrder, orientation, media, size;
    DWORD category;
    bool operator==(const Values&) const = default;
    friend void PrintTo(const Values& v, std::ostream* out) {
      *out << "layout " << v.layout << ", " << v.copies << " copies, collation " << v.collate << ", order "
           << v.pageOrder << ", orientation " << v.orientation << ", media " << v.media << ", size " << v.size
           << ", category " << std::hex << v.category << std::dec;
    }
  };
  Values values() const {
    return {record.dmJFOption,    record.dmCopies,
            record.dmCollate,     record.dmPageOrder,
            record.dmOrientation, record.dmMediaType,
            record.dmPaperSize,   static_cast<DWORD>(record.dmPaperCategory)};
  }
};

// ---- the menu -------------------------------------------------------------------------------------------------

TEST_F(Tasks, StandInAMenuThatCanOpenByItself) {
  port.iPortType = PORTINFO::kNetwork;
  DeskWindow window = open(), menu = openMenu(window);
  const platform::Area button = window.area(IDC_TASKS);
  EXPECT_EQ(menu.left(), window.left() + button.x);
  EXPECT_EQ(menu.top(), window.top() + button.y + button.height);
  EXPECT_EQ(menu.area(), (platform::Area{0, 0, 279, 283}));
  keepPicture(menu, "preferences-task-menu");
  EXPECT_EQ(menu.flaws(), "");
  EXPECT_EQ(menu.colour(8, 0), "000000");
  EXPECT_EQ(handleAt(menu.left() + 8, menu.top()), handleOf(menu));
  EXPECT_NE(handleAt(menu.left(), menu.top()), handleOf(menu)) << "its corners are round";

  for (int i = 0; i < 5; ++i) menu.key("Down");
  const platform::Area item = menu.area(IDC_MULTI_PAGE_TASK);
  EXPECT_EQ(menu.colour(item.x + 1, item.y + 1), "0A246A") << "two-sided printing is disabled";
  menu.key("t");
  EXPECT_TRUE(menu.isChecked(IDC_SHOW_AT_START));

  const HWND handle = handleOf(menu);
  menu.key("Escape");
  EXPECT_TRUE(menu.isGone());
  windowProcedure = reinterpret_cast<WNDPROC>(
      SetWindowLongPtrA(handle, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(noteHeight)));
  heights.clear();
  openMenu(window).key("Escape");
  EXPECT_THAT(heights, ElementsAre(20, 40, 60, 80, 100, 120, 140, 160, 180, 200, 220, 246, 251, 256, 261, 266,
                                   271, 276, 281, 283));

  window.click(IDOK);
  result();
  EXPECT_EQ(setting("WANTTOMENU", "Show On Startup"), 1U);
  window = open();
  desk->until([&] { return (menu = desk->window()).has(IDC_SHOW_AT_START); });
  EXPECT_TRUE(menu.isChecked(IDC_SHOW_AT_START));
  menu.key("Tab");
  for (int keys = 0; keys < 100 && !menu.hasFocus(IDC_SHOW_AT_START); ++keys) menu.key("Tab");
  menu.key("Space");
  EXPECT_FALSE(menu.isChecked(IDC_SHOW_AT_START));
  menu.key("Escape");
  window.click(IDCANCEL);
  result();
  EXPECT_EQ(setting("WANTTOMENU", "Show On Startup"), 1U) << "cancelled";
}

TEST_F(Tasks, OpenWithEnterWhereTheFocusIs) {
  DeskWindow window = open(), menu = openMenu(window);
  while (!menu.hasFocus(IDC_BANNER_TASK_PICTURE)) menu.key("Tab");
  menu.key("Enter");
  desk->window("Print a banner").key("Escape");

  menu = openMenu(window);
  while (!menu.hasFocus(IDC_SHOW_AT_START)) menu.key("Tab");
  menu.key("Up").key("Down").key("Enter");
  EXPECT_TRUE(menu.isGone()) << "the arrows have left the check box, for the help";
  window.click(IDCANCEL);
}

TEST_F(Tasks, AreExplainedWhileTheirMenuIsOpen) {
  DeskWindow window = open();
  openMenu(window).key("F1");
  std::string shown;
  desk->until([&] { return (shown = Computer::own().read("C:\\help.txt")).ends_with('\n'); });
  EXPECT_THAT(shown, testing::StartsWith("-n" + std::to_string(IDH_TASKS) + ' '));
  window.click(IDCANCEL);
}

TEST_F(Tasks, ShowDialogsThatChangeNothingWhenTheyAreCancelled) {
  record.dmCopies = 3, record.dmMediaType = kPlainPaper, record.dmPaperSize = DMPAPER_LEGAL,
  record.dmSavePaperSize1 = DMPAPER_LEGAL;
  open().click(IDOK);
  const LCDEVMODE before = result();
  const struct {
    const char *letter, *title;
    int help;
    std::vector<int> controls, clicks;
  } dialogs[] = {
      {"q",
       "Print quality",
       IDH_QUALITY_TASK,
       {IDC_TASK_DRAFT, IDC_TASK_NORMAL, IDC_TASK_BETTER, IDC_FAST_TEXT, IDC_SLOW_TEXT, IDC_CLEAN, IDC_ALIGN,
        IDC_QUALITY_HELP_TEXT, IDC_QUALITY_HELP, IDC_SPOT1, IDC_SPOT3, IDC_SPOT4},
       {IDC_TASK_DRAFT_PICTURE}},
      {"p",
       "Print a photo",
       IDH_PHOTO_PAPER,
       {IDC_PHOTO_AUTOMATIC, IDC_PHOTO_BETTER, IDC_PHOTO_BORDERLESS, IDC_PHOTO_SIZE, IDC_QUALITY_HELP_TEXT,
        IDC_QUALITY_HELP, IDC_PHOTO_PAPER_HELP_TEXT, IDC_PHOTO_PAPER_HELP, IDC_SPOT1, IDC_SPOT2, IDC_SPOT3},
       {IDC_PHOTO_BETTER_PICTURE, IDC_PHOTO_BORDERLESS}},
      {"a",
       "Print a banner",
       IDH_BANNER_TASK,
       {IDC_BANNER_TEXT, IDC_BANNER_SIZE_NAME, IDC_BANNER_SIZE, IDC_BANNER_PAPER, IDC_BANNER_LOADING,
        IDC_PORTRAIT, IDC_LANDSCAPE, IDC_BANNER_HELP, IDC_SPOT2, IDC_SPOT3, IDC_SPOT4},
       {IDC_BANNER_PORTRAIT_PICTURE}},
      {"o",
       "Two-sided printing",
       IDH_DUPLEX,
       {IDC_BOTH_SIDES_TEXT, IDC_BOTH_SIDES, IDC_BIND_AT_SIDE, IDC_BIND_AT_HEAD, IDC_BOTH_SIDES_INSTRUCTIONS,
        IDC_SPOT1, IDC_SPOT2, IDC_SPOT3},
       {IDC_BOTH_SIDES}},
      {"e", "Print an envelope", IDH_ENVELOPE_TASK, {IDC_ENVELOPES}, {IDC_PORTRAIT}},
  };
  DeskWindow window = open();
  for (const auto& [letter, title, help, controls, clicks] : dialogs) {
    DeskWindow dialog = openTask(window, letter, title);
    expectControls(dialog, controls);
    EXPECT_EQ(dialog.flaws(), "") << title;
    keepPicture(dialog, std::string("preferences-task-") + letter);
    for (int control : clicks) dialog.click(control);
    EXPECT_EQ(dialog.flaws(), "") << title;
    keepPicture(dialog, std::string("preferences-task-") + letter + "-changed");
    dialog.key("F1").key("Escape");
    const std::string topic = "-n" + std::to_string(help) + ' ';
    desk->until([&] { return Computer::own().read("C:\\help.txt").find(topic) != std::string::npos; });
  }
  window.click(IDOK);
  EXPECT_EQ(memcmp(&result(), &before, sizeof before), 0);
}

// ---- quality --------------------------------------------------------------------------------------------------

TEST_F(Tasks, SetTheQualityAndCareForTheCartridges) {
  DeskWindow window = open(), dialog = openTask(window, "q", "Print quality");
  EXPECT_TRUE(dialog.isChecked(IDC_TASK_NORMAL));
  dialog.click(IDC_CLEAN);
  EXPECT_THAT(startedProgram(1), EndsWith(" /F=Office /T=305 /L=a"));
  dialog.click(IDC_ALIGN);
  EXPECT_THAT(startedProgram(2), EndsWith(" /F=Office /T=304 /L=a"));
  dialog.click(IDOK);
  EXPECT_TRUE(window.isChecked(IDC_NORMAL));

  DeskWindow menu = openMenu(window);
  PostMessageA(handleOf(menu), WM_COMMAND, IDC_SAVING_TASK, 0);
  dialog = desk->window("Save paper and ink");
  dialog.click(IDC_TASK_DRAFT).click(IDOK);
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmPrintQuality, LCDEVMODE::kDraft);
  EXPECT_EQ(record.dmSavePrintQuality, LCDEVMODE::kDraft);
  EXPECT_EQ(record.dmNupPages, 2);
  EXPECT_EQ(record.dmJFOption, LCDEVMODE::kNormalLayout);
}

TEST_F(Tasks, SavePaperAndInk) {
  record.dmCopies = 3, record.dmMediaType = kPlainPaper;
  record.dmPaperCategory = static_cast<LONG>(kBorderless), record.dmPaperSize = kA4Borderless;
  DeskWindow window = open(), menu = openMenu(window);
  PostMessageA(handleOf(menu), WM_COMMAND, IDC_SAVING_TASK, 0);
  DeskWindow dialog = desk->window("Save paper and ink");
  expectControls(dialog, {IDC_TASK_DRAFT, IDC_TASK_NORMAL, IDC_TASK_BETTER, IDC_SAVING_PAGES,
                          IDC_SAVING_2_PAGES, IDC_SAVING_3_PAGES, IDC_SAVING_4_PAGES, IDC_SAVING_8_PAGES,
                          IDC_SAVING_PAGE_BORDERS, IDC_SAVING_DUPLEX, IDC_SAVING_BIND_AT_SIDE,
                          IDC_SAVING_BIND_AT_HEAD, IDC_SPOT1, IDC_SPOT2, IDC_SPOT3});
  EXPECT_EQ(dialog.flaws(), "");
  keepPicture(dialog, "preferences-task-saving");
  EXPECT_FALSE(dialog.isEnabled(IDC_SAVING_8_PAGES));
  EXPECT_FALSE(dialog.isEnabled(IDC_SAVING_BIND_AT_SIDE));
  dialog.click(IDC_SAVING_PAGES).click(IDC_SAVING_DUPLEX);
  EXPECT_TRUE(dialog.isChecked(IDC_SAVING_2_PAGES));
  EXPECT_TRUE(dialog.isChecked(IDC_SAVING_BIND_AT_SIDE));
  dialog.click(IDC_SAVING_8_PAGES_PICTURE)
      .click(IDC_SAVING_PAGE_BORDERS)
      .click(IDC_SAVING_BIND_AT_HEAD_PICTURE);
  EXPECT_TRUE(dialog.isChecked(IDC_SAVING_8_PAGES));
  EXPECT_TRUE(dialog.isChecked(IDC_SAVING_BIND_AT_HEAD));
  keepPicture(dialog, "preferences-task-saving-changed");
  dialog.click(IDOK);
  window.click(IDOK);
  result();
  EXPECT_EQ(values(), (Values{1, 3, 1, 2, 1, 1, 9, 0}));
  EXPECT_EQ(record.dmNupPages, 8);
  EXPECT_EQ(record.dmDuplex, DMDUP_HORIZONTAL);
}

// ---- special paper --------------------------------------------------------------------------------------------

TEST_F(Tasks, PrintAPhotoAfterAPoster) {
  record.dmCopies = 3, record.dmMediaType = kPlainPaper,
  record.dmPrintQuality = record.dmSavePrintQuality = LCDEVMODE::kNormalQuality;
  const LCDEVMODE start = record;
  const Values poster{4, 1, 0, 2, 1, 1, 9, 0}, photo{0, 3, 1, 1, 1, 3, 9, 0},
      borderless{0, 3, 0, 2, 1, 3, 297, kBorderless};
  const struct {
    bool isTicked;
    int end;
    Values values;
    LONG quality;
  } ways[] = {{true, IDCANCEL, poster, -2}, {true, IDOK, borderless, -99}, {false, IDOK, photo, -99}};
  for (const auto& way : ways) {
    record = start;
    DeskWindow window = open(kLayoutTab);
    window.click(IDC_POSTER);
    DeskWindow dialog = openTask(window, "p", "Print a photo");
    EXPECT_TRUE(dialog.isChecked(IDC_PHOTO_AUTOMATIC));
    if (way.isTicked) {
      dialog.click(IDC_PHOTO_BORDERLESS);
      EXPECT_EQ(dialog.chosen(IDC_PHOTO_SIZE), "A4 210 x 297 mm");
      EXPECT_THAT(dialog.rows(IDC_PHOTO_SIZE), testing::SizeIs(6));
    }
    if (way.end == IDCANCEL) {
      dialog.click(IDC_PHOTO_BORDERLESS);
      EXPECT_EQ(dialog.chosen(IDC_PHOTO_SIZE), "A4 210 x 297 mm");
    }
    dialog.click(way.end);
    window.click(IDOK);
    result();
    EXPECT_EQ(values(), way.values);
    EXPECT_EQ(record.dmPrintQuality, way.quality);
    EXPECT_EQ(record.dmSavePrintQuality, way.quality);
  }
}

TEST_F(Tasks, PrintAPhotoOfAnySize) {
  record.dmMediaType = kPlainPaper;
  DeskWindow window = open(), dialog = openTask(window, "p", "Print a photo");
  dialog.choose(IDC_PHOTO_SIZE, "Legal 8.5 x 14 in").choose(IDC_PHOTO_SIZE, "Custom size");
  desk->window("Custom size").key("Escape");
  EXPECT_EQ(dialog.chosen(IDC_PHOTO_SIZE), "Legal 8.5 x 14 in");
  dialog.choose(IDC_PHOTO_SIZE, "Custom size");
  desk->window("Custom size").type(IDC_SIZE_WIDTH, "100").type(IDC_SIZE_HEIGHT, "150").click(IDOK);
  dialog.click(IDOK);
  EXPECT_EQ(window.text(IDC_SIZE_VALUE), "100 x 150 mm");
  window.click(IDOK);
  EXPECT_EQ(result().dmPaperSize, DMPAPER_USER);
}

TEST_F(Tasks, GoBackToALetterAfterABanner) {
  record.dmCopies = 3, record.dmMediaType = kGlossyPaper;
  DeskWindow window = open(), dialog = openTask(window, "a", "Print a banner");
  EXPECT_EQ(dialog.chosen(IDC_BANNER_SIZE), "A4 banner 210 x 297 mm");
  EXPECT_TRUE(dialog.isChecked(IDC_LANDSCAPE));
  dialog.click(IDOK);
  showTab(window, kLayoutTab);
  EXPECT_TRUE(window.isChecked(IDC_BANNER));
  window.click(IDC_NORMAL_LAYOUT).click(IDOK);
  result();
  EXPECT_EQ(values(), (Values{0, 3, 1, 1, 1, 1, 9, 0}));

  window = open();
  dialog = openTask(window, "a", "Print a banner");
  dialog.choose(IDC_BANNER_SIZE, "Letter banner 8.5 x 11 in");
  EXPECT_EQ(dialog.text(IDC_BANNER_PAPER), "Use banner paper, Letter");
  dialog.click(IDC_PORTRAIT).click(IDOK);
  window.click(IDOK);
  result();
  EXPECT_EQ(values(), (Values{0, 1, 0, 2, 1, 1, kLetterBanner, kBanner}));
}

/// On this model only programs choose another one, for letters or for banners of their own.
TEST_F(Tasks, PrintABannerFromTheFirstTray) {
  record.dmDefaultSource = LCDEVMODE::kByHand, record.dmMediaType = kPlainPaper;
  const LCDEVMODE letter = record;
  for (bool isBanner : {false, true})
    for (int after : {0, IDC_NORMAL_LAYOUT, IDC_PLAIN}) {
      record = letter;
      if (isBanner) record.dmPaperCategory = kBanner, record.dmPaperSize = kA4Banner;
      DeskWindow window = open();
      openTask(window, "a", "Print a banner").click(IDOK);
      if (after) showTab(window, after == IDC_PLAIN ? kPaperTab : kLayoutTab).click(after);
      window.click(IDOK);
      EXPECT_EQ(result().dmDefaultSource, after ? LCDEVMODE::kByHand : LCDEVMODE::kFirstTray)
          << isBanner << ' ' << after;
    }
}

// ---- both sides -----------------------------------------------------------------------------------------------

TEST_F(Tasks, PrintOnBothSidesOfPlainPaper) {
  record.dmCopies = 3, record.dmMediaType = kPlainPaper;
  DeskWindow window = open();
  openTask(window, "a", "Print a banner").click(IDOK);
  DeskWindow dialog = openTask(window, "o", "Two-sided printing");
  dialog.click(IDC_BIND_AT_HEAD_PICTURE).click(IDC_BOTH_SIDES_INSTRUCTIONS).click(IDC_BOTH_SIDES);
  EXPECT_FALSE(dialog.isEnabled(IDC_BIND_AT_HEAD));
  dialog.click(IDC_BOTH_SIDES);
  EXPECT_TRUE(dialog.isChecked(IDC_BIND_AT_HEAD));
  EXPECT_FALSE(dialog.isChecked(IDC_BOTH_SIDES_INSTRUCTIONS));
  dialog.click(IDOK);
  window.click(IDOK);
  result();
  EXPECT_EQ(values(), (Values{0, 3, 1, 2, 1, 1, 9, 0}));
  EXPECT_EQ(record.dmDuplex, DMDUP_HORIZONTAL);
  EXPECT_EQ(record.dmPrintInstructionSheet, LCDEVMODE::kWithoutInstructions);

  record.dmJFOption = LCDEVMODE::kBooklet;  // a booklet has two sides of its own
  window = open();
  openTask(window, "o", "Two-sided printing").click(IDC_BOTH_SIDES).click(IDOK);
  window.click(IDOK);
  EXPECT_EQ(result().dmJFOption, LCDEVMODE::kNormalLayout);
  EXPECT_EQ(record.dmDuplex, DMDUP_SIMPLEX);
}

}  // namespace
}  // namespace kiv
