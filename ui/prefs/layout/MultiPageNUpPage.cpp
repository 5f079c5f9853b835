#include "ui/prefs/layout/MultiPageNUpPage.h"

#include "ui/prefs/layout/PageLayout.h"
#include "ui/prefs/layout/PagesPicture.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {

IMPLEMENT_DYNAMIC(MultiPageNUpPage, PagesPerSheetPage)

BEGIN_MESSAGE_MAP(MultiPageNUpPage, PagesPerSheetPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_TASK_2_PAGES, IDC_TASK_8_PAGES, &MultiPageNUpPage::OnPages)
  ON_BN_CLICKED(IDC_TASK_PAGE_BORDERS, &MultiPageNUpPage::OnPageBorders)
  ON_BN_CLICKED(IDC_PORTRAIT, &MultiPageNUpPage::OnPortrait)
  ON_BN_CLICKED(IDC_TASK_PORTRAIT_PICTURE, &MultiPageNUpPage::OnPortrait)
  ON_BN_CLICKED(IDC_LANDSCAPE, &MultiPageNUpPage::OnLandscape)
  ON_BN_CLICKED(IDC_TASK_LANDSCAPE_PICTURE, &MultiPageNUpPage::OnLandscape)
END_MESSAGE_MAP()

void MultiPageNUpPage::SetSettings(PrinterSettings* settings) {
  OptionPage::SetSettings(settings);
  sheet_ = {toOffered(settings->layout.GetNupPages()), getPagesOrientation(*settings) == DMORIENT_PORTRAIT,
            settings->layout.GetNupPageBorders() != 0};
}

void MultiPageNUpPage::Apply() {
  settings_->layout.SetNupPages(sheet_.pages);
  settings_->layout.SetNupPageBorders(sheet_.hasBorders);
  // An envelope that was kept with them stays as it lies, unless somebody has turned the pages here.
  if (isTurned_ || !SettingsChange::hasBroughtOrientation(*settings_))
    settings_->job.SetOrientation(sheet_.isPortrait ? DMORIENT_PORTRAIT : DMORIENT_LANDSCAPE);
  settings_->ResolveConflicts();
}

BOOL MultiPageNUpPage::OnInitDialog() {
  PagesPerSheetPage::OnInitDialog();
  setText(IDC_TASK_PAGE_BORDERS, TXT_PAGE_BORDERS);
  setText(IDC_PORTRAIT, TXT_PORTRAIT);
  setText(IDC_LANDSCAPE, TXT_LANDSCAPE);
  portrait_.SubclassDlgItem(IDC_TASK_PORTRAIT_PICTURE, this);
  landscape_.SubclassDlgItem(IDC_TASK_LANDSCAPE_PICTURE, this);
  showDirections();
  return TRUE;
}

void MultiPageNUpPage::turn(bool isPortrait) {
  isTurned_ = true;
  change({sheet_.pages, isPortrait, sheet_.hasBorders});
}

void MultiPageNUpPage::change(const Sheet& sheet) {
  sheet_ = sheet;
  showDirections();
  showSettings();
  Invalidate();
}

void MultiPageNUpPage::showDirections() {
  const UINT upright = getPagesPicture(sheet_.pages, true, sheet_.hasBorders),
             turned = getPagesPicture(sheet_.pages, false, sheet_.hasBorders);
  portrait_.Initialize(upright, upright, kTransparent, 0);
  landscape_.Initialize(turned, turned, kTransparent, 0);
}

void MultiPageNUpPage::showSettings() {
  PagesPerSheetPage::showSettings();
  CheckDlgButton(IDC_TASK_PAGE_BORDERS, sheet_.hasBorders);
  CheckDlgButton(IDC_PORTRAIT, sheet_.isPortrait);
  CheckDlgButton(IDC_LANDSCAPE, !sheet_.isPortrait);
}

void MultiPageNUpPage::draw(PageBackground& ground) {
  PagesPerSheetPage::draw(ground);
  drawPicture(ground, IDC_ORIENTATION_PICTURE, sheet_.isPortrait ? PIC_PAGES_PORTRAIT : PIC_PAGES_LANDSCAPE);
}

}  // namespace kiv
