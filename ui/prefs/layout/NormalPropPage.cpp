#include "ui/prefs/layout/NormalPropPage.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {
namespace {

/// In the order of the lines.
constexpr struct Layout {
  int control;
  UINT picture;
  void (LayoutChoice::*choose)();
} kChoices[] = {{IDC_TO_BANNER, PIC_TO_BANNER, &LayoutChoice::OnBannerLayout},
                {IDC_TO_MIRROR, PIC_TO_MIRROR, &LayoutChoice::OnMirrorLayout},
                {IDC_TO_PAGES_PER_SHEET, PIC_TO_PAGES_PER_SHEET, &LayoutChoice::OnNUpLayout},
                {IDC_TO_POSTER, PIC_TO_POSTER, &LayoutChoice::OnPosterLayout},
                {IDC_TO_BOOKLET, PIC_TO_BOOKLET, &LayoutChoice::OnBookletLayout},
                {IDC_TO_BORDERLESS, PIC_TO_BORDERLESS, &LayoutChoice::OnBorderlessLayout}};
constexpr int kBorderlessPlace = 5;

}  // namespace

IMPLEMENT_DYNAMIC(NormalPropPage, OptionPage)

BEGIN_MESSAGE_MAP(NormalPropPage, OptionPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_TO_MIRROR, IDC_TO_BOOKLET, &NormalPropPage::OnLayout)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_TO_BORDERLESS, IDC_TO_BORDERLESS, &NormalPropPage::OnLayout)
END_MESSAGE_MAP()

bool NormalPropPage::hasBorderless() {
  return preferences().product.CompareSetting("IDO_SUPPORT_E2E", 1);
}

BOOL NormalPropPage::SetConnectorLines(const int (&lines)[kLayouts]) {
  std::ranges::copy(lines, lines_);
  if (!hasBorderless()) lines_[kBorderlessPlace] = 0;
  return hasBorderless();
}

void NormalPropPage::DoDataExchange(CDataExchange* exchange) {
  OptionPage::DoDataExchange(exchange);
  for (int i = 0; i < kLayouts; ++i) DDX_Control(exchange, kChoices[i].control, buttons_[i]);
}

BOOL NormalPropPage::OnInitDialog() {
  OptionPage::OnInitDialog();
  for (int i = 0; i < kLayouts; ++i) {
    const UINT picture = kChoices[i].picture;
    buttons_[i].Initialize(picture, picture, kTransparent, 0);
  }
  if (!hasBorderless()) buttons_[kBorderlessPlace].ShowWindow(SW_HIDE);
  if (!settings_->canDetectMedia()) GetDlgItem(IDC_TO_BOOKLET)->EnableWindow(FALSE);
  return TRUE;
}

void NormalPropPage::draw(PageBackground& ground) {
  constexpr int kUnderPicture = 20;
  for (int i = 0; i < kLayouts; ++i) {
    if (i == kBorderlessPlace && !hasBorderless()) continue;
    const int end = placeInParent(buttons_[i]).left + kUnderPicture;
    ground.FillSolidRect(0, lines_[i], end, 1, GetSysColor(COLOR_BTNSHADOW));
  }
  for (CGUIButton& button : buttons_) button.DrawButton(ground);
}

/// A custom size can only be mirrored.
void NormalPropPage::OnLayout(UINT control) {
  if (settings_->paper.GetPaperSize() == DMPAPER_USER && control != IDC_TO_MIRROR) return;
  const Layout& layout = *std::ranges::find(kChoices, static_cast<int>(control), &Layout::control);
  (owner_->*layout.choose)();
}

}  // namespace kiv
