// The task for posters and several pages on a sheet.

#include "driver/settings/PaperTable.h"
#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"
#include "ui/prefs/expectControls.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using testing::Each;

class MultiPage : public PlayedPreferences {
protected:
  DeskWindow openTask(DeskWindow& window) {
    window.key("Alt+T").key("s");
    return desk->window("Poster or several pages");
  }
};

TEST_F(MultiPage, MakesAPoster) {
  record.dmPaperSize = DMPAPER_USER, record.dmCustomPaperWidth = 2550, record.dmCustomPaperLength = 3300;
  record.dmCopies = 3;
  DeskWindow window = open();
  DeskWindow task = openTask(window);
  task.click(IDC_4_BY_4).key("Alt+M");
  expectControls(task, {IDC_MULTI_PAGE_SPOT, IDC_TASK_PANEL, IDC_MAKE_POSTER, IDC_MAKE_SEVERAL_PAGES,
                        IDC_MAKE_NEITHER, IDC_MAKE_POSTER_PICTURE, IDC_MAKE_SEVERAL_PAGES_PICTURE,
                        IDC_MULTI_PAGE_OPTIONS, IDC_PAGE_SPOT, IDC_2_BY_2, IDC_3_BY_3, IDC_4_BY_4,
                        IDC_CROP_MARKS, IDC_TASK_CHOOSE_SHEETS, IDC_POSTER_PICTURE, IDOK, IDCANCEL});
  EXPECT_EQ(task.flaws(), "");
  keepPicture(task, "preferences-task-poster");
  task.click(IDOK);
  EXPECT_EQ(window.text(IDC_LAYOUT_VALUE), "Poster");
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmJFOption, LCDEVMODE::kPoster);
  EXPECT_EQ(record.dmPosterRows, 4);
  EXPECT_EQ(record.dmPosterColumns, 4);
  EXPECT_EQ(record.dmPosterCropMarks, 1);
  EXPECT_EQ(record.dmCopies, 1);
  EXPECT_EQ(record.dmSaveCopies, 3);
  EXPECT_EQ(record.dmPaperSize, DMPAPER_A4) << "no poster is made of sheets of any size";
}

TEST_F(MultiPage, PutsSeveralPagesOnASheet) {
  record.dmPaperCategory = kBanner, record.dmPaperSize = kA4Banner, record.dmOrientation = DMORIENT_LANDSCAPE;
  DeskWindow window = open();
  DeskWindow task = openTask(window);
  task.click(IDC_MAKE_SEVERAL_PAGES_PICTURE);
  const platform::Area four = task.area(IDC_4_PAGES_PICTURE);
  task.clickAt(four.x + 5, four.y + 5).key("Alt+G").click(IDC_TASK_LANDSCAPE_PICTURE);
  EXPECT_TRUE(task.isChecked(IDC_TASK_4_PAGES));
  EXPECT_TRUE(task.isChecked(IDC_LANDSCAPE));
  expectControls(task, {IDC_PAGE_SPOT, IDC_ORIENTATION_SPOT, IDC_TASK_2_PAGES, IDC_TASK_3_PAGES,
                        IDC_TASK_4_PAGES, IDC_TASK_8_PAGES, IDC_TASK_PAGE_BORDERS, IDC_PORTRAIT,
                        IDC_TASK_PORTRAIT_PICTURE, IDC_ORIENTATION_PICTURE});
  EXPECT_EQ(task.flaws(), "");
  keepPicture(task, "preferences-task-several-pages");
  task.click(IDOK);
  EXPECT_EQ(window.text(IDC_LAYOUT_VALUE), "Several pages");
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmJFOption, LCDEVMODE::kSeveralPages);
  EXPECT_EQ(record.dmNupPages, 4);
  EXPECT_EQ(record.dmNupPageBorders, 0);
  EXPECT_EQ(record.dmOrientation, DMORIENT_LANDSCAPE);
  EXPECT_EQ(record.dmPaperCategory, 0);
  EXPECT_EQ(record.dmPaperSize, DMPAPER_A4);
}

/// A banner lies across by itself.
TEST_F(MultiPage, LeavesLettersUprightAfterABanner) {
  DeskWindow window = open(kLayoutTab);
  window.click(IDC_BANNER);
  DeskWindow task = openTask(window);
  task.click(IDC_MAKE_SEVERAL_PAGES);
  EXPECT_TRUE(task.isChecked(IDC_PORTRAIT));
  task.click(IDOK);
  window.click(IDOK);
  EXPECT_EQ(result().dmOrientation, DMORIENT_PORTRAIT);
}

/// So does an envelope. One that is kept together with the pages stays as it lies.
TEST_F(MultiPage, TurnsNothingAfterAnEnvelope) {
  const struct {
    int answer;
    LONG category, orientation;
  } rows[] = {{IDC_KEEP_SECOND, 0, DMORIENT_PORTRAIT},
              {IDC_KEEP_BOTH, static_cast<LONG>(kEnvelope), DMORIENT_LANDSCAPE}};
  const LCDEVMODE letter = record;
  for (const auto& row : rows) {
    record = letter;
    DeskWindow window = open(kPaperTab);
    window.click(IDC_ENVELOPE);
    DeskWindow task = openTask(window);
    task.click(IDC_MAKE_SEVERAL_PAGES);
    EXPECT_TRUE(task.isChecked(IDC_PORTRAIT));
    task.clickNow(IDOK);
    desk->window("Settings that do not go together").click(row.answer).click(IDOK);
    task = openTask(window);
    task.click(IDC_MAKE_SEVERAL_PAGES);
    EXPECT_EQ(task.isChecked(IDC_PORTRAIT), row.orientation == DMORIENT_PORTRAIT) << "as they lie now";
    task.click(IDOK);
    window.click(IDOK);
    result();
    EXPECT_EQ(record.dmJFOption, LCDEVMODE::kSeveralPages);
    EXPECT_EQ(record.dmPaperCategory, row.category);
    EXPECT_EQ(record.dmOrientation, row.orientation);
  }
}

TEST_F(MultiPage, LeadsBackToOnePageOnASheet) {
  record.dmPaperCategory = kBanner, record.dmPaperSize = kA4Banner, record.dmOrientation = DMORIENT_LANDSCAPE;
  record.dmMediaType = LCDEVMODE::kGlossyPaper;
  DeskWindow window = open();
  openTask(window).key("Alt+E").click(IDOK);
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmJFOption, LCDEVMODE::kNormalLayout);
  EXPECT_EQ(record.dmPaperCategory, 0);
  EXPECT_EQ(record.dmPaperSize, DMPAPER_A4);
  EXPECT_EQ(record.dmMediaType, LCDEVMODE::kPlainPaper);
  EXPECT_EQ(record.dmMediaType1, LCDEVMODE::kPlainPaper);
  EXPECT_EQ(record.dmOrientation, DMORIENT_PORTRAIT);
}

TEST_F(MultiPage, ChoosesTheSheetsThatTheLayoutPageFinds) {
  DeskWindow window = open(kLayoutTab);
  DeskWindow task = openTask(window);
  task.click(IDC_3_BY_3).click(IDC_TASK_CHOOSE_SHEETS);
  constexpr int kFifth = IDC_SHEETS_3_BY_3 + 4;
  desk->window("Sheets of the poster").click(kFifth).click(IDOK);
  task.click(IDOK);
  window.click(IDC_4_BY_4).click(IDC_3_BY_3).click(IDC_CHOOSE_SHEETS);
  DeskWindow sheets = desk->window("Sheets of the poster");
  EXPECT_EQ(sheets.text(IDC_CHOSEN), "5");
  sheets.click(IDCANCEL);
  window.click(IDOK);
  EXPECT_EQ(result().dmPosterPagesToSave[4], 1);
  EXPECT_EQ(std::ranges::count(record.dmPosterPagesToSave, 1), 1);
}

TEST_F(MultiPage, ChangesNothingWhenItIsCancelled) {
  record.dmPosterRows = record.dmPosterColumns = 3;
  record.dmPosterPagesToSave[4] = 1;
  open().click(IDOK);
  const LCDEVMODE before = result();
  DeskWindow window = open();
  DeskWindow task = openTask(window);
  task.click(IDC_MAKE_SEVERAL_PAGES).click(IDC_TASK_8_PAGES).click(IDC_MAKE_POSTER).click(IDC_2_BY_2);
  task.key("Alt+M").click(IDC_TASK_CHOOSE_SHEETS);
  desk->window("Sheets of the poster").click("Select all").click(IDOK);
  task.key("Escape");
  window.click(IDOK);
  EXPECT_EQ(memcmp(&before, &result(), sizeof before), 0);
}

}  // namespace
}  // namespace kiv
