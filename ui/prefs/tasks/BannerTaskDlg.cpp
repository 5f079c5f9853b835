#include "ui/prefs/tasks/BannerTaskDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/drawPicture.h"

namespace kiv {

IMPLEMENT_DYNAMIC(BannerTaskDlg, TaskDialog)

BEGIN_MESSAGE_MAP(BannerTaskDlg, TaskDialog)
  ON_CBN_SELCHANGE(IDC_BANNER_SIZE, &BannerTaskDlg::OnSize)
END_MESSAGE_MAP()

BOOL BannerTaskDlg::OnInitDialog() {
  TaskDialog::OnInitDialog();
  SetTexts(TXT_BANNER_TITLE,
           {{IDC_BANNER_TEXT, TXT_BANNER_TEXT}, {IDC_BANNER_SIZE_NAME, TXT_BANNER_SIZE_NAME}});
  AddBands({{IDC_SPOT2, TXT_BANNER_BAND, TXT_BANNER_BALLOON, TXT_BANNER_HINT},
            {IDC_SPOT3, TXT_DIRECTION_BAND, TXT_BANNER_BALLOON, TXT_BANNER_DIRECTION_HINT},
            {IDC_SPOT4, TXT_BANNER_LOADING_BAND}});
  AddHelp({{IDC_BANNER_HELP, IDH_BANNER_TASK}});

  const bool isBanner = settings_.paper.isBanner();
  orientation_ = isBanner ? settings_.job.GetOrientation() : DMORIENT_LANDSCAPE;
  AddChoices(orientation_, {{DMORIENT_PORTRAIT, IDC_PORTRAIT, TXT_PORTRAIT, IDC_BANNER_PORTRAIT_PICTURE,
                             PIC_BANNER_TASK_PORTRAIT},
                            {DMORIENT_LANDSCAPE, IDC_LANDSCAPE, TXT_LANDSCAPE, IDC_BANNER_LANDSCAPE_PICTURE,
                             PIC_BANNER_TASK_LANDSCAPE}});
  size_ = isBanner ? settings_.paper.GetPaperSize() : settings_.bannerDefaultSize;
  sizes_.SubclassDlgItem(IDC_BANNER_SIZE, this);
  sizes_.add(getPlainText(TXT_LETTER_BANNER), kLetterBanner);
  sizes_.add(getPlainText(TXT_A4_BANNER), kA4Banner);
  sizes_.choose(size_ == kA4Banner ? kA4Banner : kLetterBanner);
  OnSize();
  return TRUE;
}

void BannerTaskDlg::OnSize() {
  size_ = sizes_.getChosen().value_or(kLetterBanner);
  const bool isLetter = size_ == kLetterBanner;
  const UINT paper = isLetter ? TXT_LETTER_BANNER_PAPER : TXT_A4_BANNER_PAPER,
             loading = isLetter ? TXT_LETTER_BANNER_LOADING : TXT_A4_BANNER_LOADING;
  renewText(*this, {IDC_BANNER_PAPER, paper}, font_);
  renewText(*this, {IDC_BANNER_LOADING, loading}, font_);
}

void BannerTaskDlg::drawOn(CDC& dc) {
  TaskDialog::drawOn(dc);
  drawPicture(
      dc, *this, IDC_BANNER_PICTURE,
      orientation_ == DMORIENT_LANDSCAPE ? PIC_BANNER_PREVIEW_LANDSCAPE : PIC_BANNER_PREVIEW_PORTRAIT);
}

void BannerTaskDlg::apply() {
  {
    SettingsChange change(settings_);
    PaperChooser(settings_).SwitchToBanner();
    settings_.paper.SetPaperSize(size_);
    settings_.ResolveConflicts();
  }
  // Only now are these values the banner's, and those of before come back after it.
  SettingsChange change(settings_);
  settings_.job.SetOrientation(orientation_);
  settings_.paper.SetPaperSource(LCDEVMODE::kFirstTray);
}

}  // namespace kiv
