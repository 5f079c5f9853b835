// Posters, in the window of the preferences.

#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"
#include "ui/prefs/expectControls.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using testing::ElementsAreArray;

class Poster : public PlayedPreferences {
protected:
  DeskWindow openSheets(DeskWindow& window) {
    window.click(IDC_CHOOSE_SHEETS);
    return desk->window("Sheets of the poster");
  }
  static std::vector<LONG> sheets(std::vector<LONG> first) {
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
  DeskWindow dialog = openSheets(window);
  EXPECT_EQ(dialog.text(IDC_CHOSEN), "Nothing selected");
  EXPECT_FALSE(dialog.isEnabled(IDOK));
  dialog.click(5223).click(5226).click(5230);
  EXPECT_EQ(dialog.text(IDC_CHOSEN), "2, 5, 9");
  keepPicture(dialog, "preferences-poster-sheets");
  EXPECT_EQ(dialog.flaws(), "");
  dialog.click(IDOK);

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

}  // namespace
}  // namespace kiv
