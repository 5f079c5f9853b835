/*
 * Fills the boxes of output choices and the custom width and height in restore, its only code; the
 * OK and Cancel buttons run handlers inherited from SubPage. The clone entries pair a count with
 * its layout, as in 8 for 2x4.
 */
#include "ui/scan/COutputSettingsPage.h"

namespace kiv {

BEGIN_MESSAGE_MAP(COutputSettingsPage, SubPage)
  ON_BN_CLICKED(IDC_OUTPUT_OK, &COutputSettingsPage::OnReturn)
  ON_BN_CLICKED(IDC_OUTPUT_CANCEL, &COutputSettingsPage::OnRestore)
END_MESSAGE_MAP()

void COutputSettingsPage::restore() {
  offer(IDC_OUTPUT_TYPE, {"Normal", "Poster", "N-up"});
  offer(IDC_SIZE_TYPE, {"AUTOFIT", "Percentage", "Custom Size"});
  offer(IDC_PERCENTAGE, {"25", "50", "75", "100", "125", "150", "200", "250", "300", "350", "400"});
  offer(IDC_CLONE_SIZE, {"2 (1x2)", "3 (1x3)", "4 (2x2)", "8 (2x4)", "9 (3x3)", "12 (3x4)", "16 (4x4)"});
  offer(IDC_POSTER_SIZE, {"2x2", "3x3", "4x4"});
  replaceText(IDC_CUSTOM_WIDTH, "8");
  replaceText(IDC_CUSTOM_HEIGHT, "10");
}

}  // namespace kiv
