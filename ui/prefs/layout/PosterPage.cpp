/*
 * Holds what the pages for a poster's options have in common. Settings come in through
 * SetSettings, which brings them into range before showSettings and draw rely on them. A click on
 * a size or on the crop marks writes to the shared settings, resolves conflicts and has the page
 * painted anew, so the controls keep no state of their own.
 */
#include "ui/prefs/layout/PosterPage.h"

#include "ui/prefs/layout/PosterDlg.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {

constexpr LONG kSmallest = 2, kLargest = 4;

IMPLEMENT_DYNAMIC(PosterPage, OptionPage)

BEGIN_MESSAGE_MAP(PosterPage, OptionPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_2_BY_2, IDC_4_BY_4, &PosterPage::OnPosterSize)
  ON_BN_CLICKED(IDC_CROP_MARKS, &PosterPage::OnCropMarks)
END_MESSAGE_MAP()

void PosterPage::SetSettings(PrinterSettings* settings) {
  OptionPage::SetSettings(settings);
  // Rows and columns are repaired apart: 7 by 3 becomes 2 by 3, which is still a poster without a
  // common size.
  auto repaired = [](LONG count) { return count < kSmallest || count > kLargest ? kSmallest : count; };
  LayoutSettings& layout = settings->layout;
  layout.SetPosterRows(repaired(layout.GetPosterRows()));
  layout.SetPosterColumns(repaired(layout.GetPosterColumns()));
  layout.SetPosterCropMarks(layout.GetPosterCropMarks() == 1);
  settings->ResolveConflicts();
}

BOOL PosterPage::OnInitDialog() {
  OptionPage::OnInitDialog();
  setText(IDC_2_BY_2, TXT_2_BY_2);
  setText(IDC_3_BY_3, TXT_3_BY_3);
  setText(IDC_4_BY_4, TXT_4_BY_4);
  setText(IDC_CROP_MARKS, TXT_CROP_MARKS);
  setText(look_.chooseButton, TXT_CHOOSE_SHEETS);
  return TRUE;
}

// ---- showing ----------------------------------------------------------------------------------------------------

void PosterPage::showSettings() {
  // Needs the three ids in a row. A size of 0 checks none of them.
  for (int button = IDC_2_BY_2; button <= IDC_4_BY_4; ++button)
    CheckDlgButton(button, sizeOf(static_cast<UINT>(button)) == settings_->layout.getPosterSize());
  CheckDlgButton(IDC_CROP_MARKS, settings_->layout.GetPosterCropMarks() == 1);
}

void PosterPage::draw(PageBackground& ground) {
  UINT picture = look_.otherPicture;
  if (const LONG size = settings_->layout.getPosterSize()) {
    // Size 3 takes pictures[1], so a size other than 0 must lie between 2 and 4.
    const auto& pictures = look_.pictures[size - kSmallest];
    picture = settings_->layout.GetPosterCropMarks() == 1 ? pictures.withCropMarks : pictures.plain;
  }
  drawPicture(ground, IDC_POSTER_PICTURE, picture);
}

// ---- choosing ---------------------------------------------------------------------------------------------------

LONG PosterPage::sizeOf(UINT control) {
  return static_cast<LONG>(control) - IDC_2_BY_2 + kSmallest;
}

void PosterPage::setSize(LONG size) {
  settings_->layout.setPosterSize(size);
  settings_->ResolveConflicts();
  redraw();
}

void PosterPage::OnCropMarks() {
  // Goes by the stored value, not by the check box: 0 becomes 1, anything else 0.
  settings_->layout.SetPosterCropMarks(settings_->layout.GetPosterCropMarks() == 0);
  settings_->ResolveConflicts();
  Invalidate();
}

void PosterPage::OnChooseSheets() {
  PosterDlg(*settings_, this).DoModal();
  redraw();
}

}  // namespace kiv
