#include "ui/prefs/tasks/BannerTaskDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/window/drawPicture.h"

namespace kiv {

IMPLEMENT_DYNAMIC(BannerTaskDlg, TaskDialog)

BEGIN_MESSAGE_MAP(BannerTaskDlg, TaskDialog)
  ON_CBN_SELCHANGE(IDC_BANNER_SIZE, &BannerTaskDlg::OnSize)
END_MESSAGE_MAP()

BOOL BannerTaskDlg::OnInitDialog() {
  TaskDialog::OnInitDialog();
  SetTexts(330, {{IDC_BANNER_TEXT, 149}, {IDC_BANNER_SIZE_NAME, 96}});
  AddBands({{IDC_SPOT2, 264, 268, 272}, {IDC_SPOT3, 265, 268, 392}, {IDC_SPOT4, 289}});
  AddHelp({{IDC_BANNER_HELP, 44}});

  const bool isBanner = settings_.paper.isBanner();
  orientation_ = isBanner ? settings_.job.GetOrientation() : DMORIENT_LANDSCAPE;
  AddChoices(orientation_, {{DMORIENT_PORTRAIT, IDC_PORTRAIT, 21, IDC_BANNER_PORTRAIT_PICTURE, 5288},
                            {DMORIENT_LANDSCAPE, IDC_LANDSCAPE, 20, IDC_BANNER_LANDSCAPE_PICTURE, 5289}});
  size_ = isBanner ? settings_.paper.GetPaperSize() : settings_.bannerDefaultSize;
  sizes_.SubclassDlgItem(IDC_BANNER_SIZE, this);
  sizes_.add(getPlainText(114), kLetterBanner);
  sizes_.add(getPlainText(115), kA4Banner);
  sizes_.choose(size_ == kA4Banner ? kA4Banner : kLetterBanner);
  OnSize();
  return TRUE;
}

void BannerTaskDlg::OnSize() {
  size_ = sizes_.getChosen().value_or(kLetterBanner);
  const bool isLetter = size_ == kLetterBanner;
  renewText(*this, {IDC_BANNER_PAPER, isLetter ? 94U : 291U}, font_);
  renewText(*this, {IDC_BANNER_LOADING, isLetter ? 95U : 290U}, font_);
}

void BannerTaskDlg::drawOn(CDC& dc) {
  TaskDialog::drawOn(dc);
  drawPicture(dc, *this, IDC_BANNER_PICTURE, orientation_ == DMORIENT_LANDSCAPE ? 5290 : 5291);
}

void BannerTaskDlg::apply() {
  {
    SettingsChange change(settings_);
    PaperChooser(settings_).SwitchToBanner();
    settings_.paper.SetPaperSize(size_);
    UseFirstTray();
    settings_.ResolveConflicts();
  }
  settings_.job.SetOrientation(orientation_);  // the banner has brought its own
}

}  // namespace kiv
