#include "ui/prefs/layout/NupPropPage.h"

#include <algorithm>

#include "ui/prefs/layout/PagesPicture.h"
#include "ui/prefs/resources/resource.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {
namespace {

constexpr struct Choice {
  LONG pages;
  int button;
  UINT name;
  int pictureControl;
} kChoices[] = {{2, IDC_2_PAGES, 89, IDC_2_PAGES_PICTURE},
                {3, IDC_3_PAGES, 90, IDC_3_PAGES_PICTURE},
                {4, IDC_4_PAGES, 91, IDC_4_PAGES_PICTURE},
                {8, IDC_8_PAGES, 92, IDC_8_PAGES_PICTURE}};

constexpr ControlHelp kHelp[] = {{IDC_PAGE_BORDERS, 31, 31},
                                 {IDC_2_PAGES, 997, 997},
                                 {IDC_3_PAGES, 996, 996},
                                 {IDC_4_PAGES, 995, 995},
                                 {IDC_8_PAGES, 994, 994}};

}  // namespace

IMPLEMENT_DYNAMIC(NupPropPage, OptionPage)

BEGIN_MESSAGE_MAP(NupPropPage, OptionPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_2_PAGES, IDC_8_PAGES, &NupPropPage::OnPages)
  ON_BN_CLICKED(IDC_PAGE_BORDERS, &NupPropPage::OnPageBorders)
  ON_WM_LBUTTONDOWN()
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

NupPropPage::NupPropPage() : OptionPage(5060, kHelp) {}

void NupPropPage::SetSettings(PrinterSettings* settings) {
  OptionPage::SetSettings(settings);
  LayoutSettings& layout = settings->layout;
  layout.SetNupPageBorders(layout.GetNupPageBorders() != 0);
  if (std::ranges::find(kChoices, layout.GetNupPages(), &Choice::pages) == std::end(kChoices))
    layout.SetNupPages(2);
  settings->ResolveConflicts();
}

BOOL NupPropPage::OnInitDialog() {
  OptionPage::OnInitDialog();
  for (const Choice& choice : kChoices) setText(choice.button, choice.name);
  setText(IDC_PAGE_BORDERS, 93);
  setText(IDC_PAGES_TEXT, 389);
  takeLetter(93);
  return TRUE;
}

void NupPropPage::showSettings() {
  for (const Choice& choice : kChoices)
    CheckDlgButton(choice.button, choice.pages == settings_->layout.GetNupPages());
  CheckDlgButton(IDC_PAGE_BORDERS, settings_->layout.GetNupPageBorders() == 1);
}

void NupPropPage::draw(PageBackground& ground) {
  const bool hasBorders = settings_->layout.GetNupPageBorders() == 1;
  for (const Choice& choice : kChoices)
    drawPicture(ground, choice.pictureControl, getPagesPicture(choice.pages, isPortrait(), hasBorders));
  drawPicture(ground, IDC_PAGE_PICTURE, isPortrait() ? 5126 : 5134);
}

void NupPropPage::OnPages(UINT control) {
  const LONG pages = std::ranges::find(kChoices, static_cast<int>(control), &Choice::button)->pages;
  if (pages == settings_->layout.GetNupPages()) return;
  settings_->layout.SetNupPages(pages);
  settings_->ResolveConflicts();
  redraw();
}

void NupPropPage::OnPageBorders() {
  settings_->layout.SetNupPageBorders(settings_->layout.GetNupPageBorders() == 0);
  settings_->ResolveConflicts();
  Invalidate();
}

void NupPropPage::OnLButtonDown(UINT, CPoint point) {
  for (const Choice& choice : kChoices)
    if (placeInParent(*GetDlgItem(choice.pictureControl)).PtInRect(point)) {
      GetDlgItem(choice.button)->SetFocus();  // an unmarked one reports a click then
      return;
    }
  Default();
}

}  // namespace kiv
