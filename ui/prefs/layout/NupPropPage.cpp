/*
 * Runs the options for several pages on one sheet. SetSettings first brings the stored values into
 * the range the controls can show; afterwards a click writes to the layout settings, lets
 * ResolveConflicts adjust the rest and asks for a repaint. The repaint reads the settings back
 * through getSheet, so the controls show what was kept and not what was clicked.
 */
#include "ui/prefs/layout/NupPropPage.h"

#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {

// The base page holds only a span of this table, so the table must outlive the page.
constexpr ControlHelp kHelp[] = {{IDH_PAGE_BORDERS, {IDC_PAGE_BORDERS}},
                                 {IDH_2_PAGES, {IDC_2_PAGES}},
                                 {IDH_3_PAGES, {IDC_3_PAGES}},
                                 {IDH_4_PAGES, {IDC_4_PAGES}},
                                 {IDH_8_PAGES, {IDC_8_PAGES}}};

IMPLEMENT_DYNAMIC(NupPropPage, PagesPerSheetPage)

BEGIN_MESSAGE_MAP(NupPropPage, PagesPerSheetPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_2_PAGES, IDC_8_PAGES, &NupPropPage::OnPages)
  ON_BN_CLICKED(IDC_PAGE_BORDERS, &NupPropPage::OnPageBorders)
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

NupPropPage::NupPropPage() : PagesPerSheetPage(5060, IDC_2_PAGES, kHelp) {}

void NupPropPage::SetSettings(PrinterSettings* settings) {
  OptionPage::SetSettings(settings);
  LayoutSettings& layout = settings->layout;
  // Any non-zero value becomes 1. A stored 5 would otherwise look borderless to getSheet, which
  // tests for 1, while a click in OnPageBorders, which tests for 0, would turn it off instead of
  // on.
  layout.SetNupPageBorders(layout.GetNupPageBorders() != 0);
  layout.SetNupPages(toOffered(layout.GetNupPages()));
  settings->ResolveConflicts();
}

PagesPerSheetPage::Sheet NupPropPage::getSheet() const {
  return {settings_->layout.GetNupPages(), isPortrait(), settings_->layout.GetNupPageBorders() == 1};
}

BOOL NupPropPage::OnInitDialog() {
  PagesPerSheetPage::OnInitDialog();
  setText(IDC_PAGE_BORDERS, TXT_PAGE_BORDERS);
  setText(IDC_PAGES_TEXT, TXT_PAGES_TEXT);
  takeLetter(TXT_PAGE_BORDERS, IDC_PAGE_BORDERS);
  return TRUE;
}

void NupPropPage::showSettings() {
  PagesPerSheetPage::showSettings();
  CheckDlgButton(IDC_PAGE_BORDERS, getSheet().hasBorders);
}

void NupPropPage::draw(PageBackground& ground) {
  PagesPerSheetPage::draw(ground);
  drawPicture(ground, IDC_PAGE_PICTURE, isPortrait() ? PIC_PAGE_PORTRAIT : PIC_PAGE_LANDSCAPE);
}

void NupPropPage::OnPages(UINT control) {
  const LONG pages = pagesOf(control);
  // A click on the count already in force ends here, without another ResolveConflicts or repaint.
  if (pages == settings_->layout.GetNupPages()) return;
  settings_->layout.SetNupPages(pages);
  settings_->ResolveConflicts();
  redraw();
}

void NupPropPage::OnPageBorders() {
  settings_->layout.SetNupPageBorders(settings_->layout.GetNupPageBorders() == 0);
  settings_->ResolveConflicts();
  // Repaints the page alone; unlike OnPages, this leaves the summary as it is.
  Invalidate();
}

}  // namespace kiv
