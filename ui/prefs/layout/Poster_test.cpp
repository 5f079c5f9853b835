// Posters, in the window of the preferences.

#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"
#include "ui/prefs/expectControls.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using testing::ElementsAreArray;

// Drives the preferences by clicks and keys, then checks the texts shown and the record that comes
// back. Tests that need other settings to begin with fill record before they call open.
class Poster : public PlayedPreferences {
protected:
  DeskWindow openSheets(DeskWindow& window) {
    window.click(IDC_CHOOSE_SHEETS);
    return desk->window("Sheets of the poster");
  }
  /// Two lines lead from the poster's button into its options.
  void expectLineToOptions(const DeskWindow& window) {
    // Places are relative to the area of the pages, so the check holds wherever that stands in the
    // window.
    const platform::Area page = window.area(IDC_PAGES);
    const Pixels pixels = read(window);
    for (int x = 10; x <= 174; ++x) {
      ASSERT_EQ(pixels.at(page.x + x, page.y + 144), GetSysColor(COLOR_BTNSHADOW)) << x;
      ASSERT_EQ(pixels.at(page.x + x, page.y + 162), GetSysColor(COLOR_BTNHIGHLIGHT)) << x;
    }
  }
  static std::vector<LONG> sheets(std::vector<LONG> first) {
    // Fills up with zeros to the 16 entries of the record: nine given sheets get seven more.
    first.resize(16);
    return first;
  }
};

TEST_F(Poster, IsPrintedWithoutTheSheetsThatAreLeftOut) {
  DeskWindow window = open(kLayoutTab);
  window.click(IDC_POSTER);
  window.key("Alt+M");
  EXPECT_TRUE(window.isChecked(IDC_CROP_MARKS));
  window.click(IDC_3_BY_3);
  keepPicture(window, "preferences-poster");
  expectLineToOptions(window);
  DeskWindow dialog = openSheets(window);
  EXPECT_EQ(dialog.text(IDC_CHOSEN), "Nothing selected");
  // While nothing is selected the dialog must show some pure red, and OK must stay disabled.
  EXPECT_GT(read(dialog).count(RGB(255, 0, 0)), 0);
  EXPECT_FALSE(dialog.isEnabled(IDOK));
  // Ids count from 0 and sheets from 1, so + 1, + 4 and + 8 are the sheets 2, 5 and 9.
  dialog.click(IDC_SHEETS_3_BY_3 + 1).click(IDC_SHEETS_3_BY_3 + 4).click(IDC_SHEETS_3_BY_3 + 8);
  EXPECT_EQ(dialog.text(IDC_CHOSEN), "2, 5, 9");
  keepPicture(dialog, "preferences-poster-sheets");
  EXPECT_EQ(dialog.flaws(), "");
  dialog.click(IDOK);
  EXPECT_EQ(window.text(IDC_PRINTED_SHEETS), "These sheets will be printed: 2, 5, 9");

  // Trying another size and coming back must not lose the choice.
  window.click(IDC_4_BY_4).click(IDC_3_BY_3);
  dialog = openSheets(window);
  EXPECT_EQ(dialog.text(IDC_CHOSEN), "2, 5, 9");
  dialog.click(IDOK);
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmPosterRows, 3);
  EXPECT_EQ(record.dmPosterColumns, 3);
  EXPECT_EQ(record.dmPosterCropMarks, 1);
  const std::vector<LONG> chosen = sheets({0, 1, 0, 0, 1, 0, 0, 0, 1});
  EXPECT_THAT(record.dmPosterPagesToSave, ElementsAreArray(chosen));
  EXPECT_THAT(record.dmPosterPagesToDisplay, ElementsAreArray(chosen));
}

TEST_F(Poster, IsWholeAgainTheNextTime) {
  record.dmJFOption = LCDEVMODE::kPoster;
  record.dmPosterRows = record.dmPosterColumns = 4;
  // The even places 0 to 14 are the odd sheets 1 to 15.
  for (int sheet = 0; sheet < 16; sheet += 2) record.dmPosterPagesToSave[sheet] = 1;
  DeskWindow window = open(kLayoutTab);
  keepPicture(window, "preferences-poster-chosen");
  EXPECT_EQ(window.text(IDC_PRINTED_SHEETS), "These sheets will be printed: 1, 3, 5, 7, 9, 11, 13, 15");
  EXPECT_THAT(window.text(IDC_LAYOUT_VALUE), testing::StartsWith("Poster: 1, 3, 5, 7"));
  // Leaving the poster and returning drops the choice: the text is empty, and every sheet is
  // stored as 1.
  window.click(IDC_NORMAL_LAYOUT).click(IDC_POSTER);
  EXPECT_EQ(window.text(IDC_PRINTED_SHEETS), "");
  window.click(IDOK);
  EXPECT_THAT(result().dmPosterPagesToSave, testing::Each(1));
}

TEST_F(Poster, HasAllSheetsWhenNoneIsChosen) {
  // Both counts are in range and so aren't repaired, but they have no common size, and the sheets
  // can't be selected.
  record.dmPosterRows = 3, record.dmPosterColumns = 2;
  DeskWindow window = open(kLayoutTab);
  window.click(IDC_POSTER);
  DeskWindow dialog = openSheets(window);
  dialog.click("Select all");
  EXPECT_EQ(dialog.text(IDC_CHOSEN), "Nothing selected") << "only square posters are chosen by their sheets";
  dialog.key("Escape");

  window.click(IDC_2_BY_2);
  dialog = openSheets(window);
  // Alt+C takes back what "Select all" chose. After Escape the poster is still printed whole, not
  // empty.
  dialog.click("Select all").key("Alt+C");
  EXPECT_FALSE(dialog.isEnabled(IDOK));
  dialog.key("Escape");
  window.click(IDOK);
  EXPECT_THAT(result().dmPosterPagesToSave, testing::Each(1));
}

TEST_F(Poster, CanBeChosenWithTheKeysAlone) {
  DeskWindow window = open(kLayoutTab);
  window.key("Alt+P").key("Alt+C");
  DeskWindow dialog = desk->window("Sheets of the poster");
  // Enter must act on a sheet here, not press the default button;
  // PosterSheetsPage::PreTranslateMessage sees to that.
  dialog.key("Enter").key("Right").key("Tab").key("Space");
  keepPicture(dialog, "preferences-poster-keys");
  EXPECT_EQ(dialog.text(IDC_CHOSEN), "1, 2");
  dialog.key("Escape").key("Escape");
}

}  // namespace
}  // namespace kiv
