#include "ui/prefs/layout/LayoutPropPage.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/window/ControlHelp.h"
#include "ui/prefs/window/PageBackground.h"
#include "ui/util/dialogs/realizePalette.h"

namespace kiv {
namespace {

/// From top to bottom.
constexpr struct Row {
  PageLayout layout;
  int control;
  UINT name;
} kLayouts[] = {
    {PageLayout::kNormal, IDC_NORMAL_LAYOUT, 32},  {PageLayout::kBanner, IDC_BANNER, 24},
    {PageLayout::kMirror, IDC_MIRROR, 59},         {PageLayout::kSeveralPages, IDC_PAGES_PER_SHEET, 56},
    {PageLayout::kPoster, IDC_POSTER, 58},         {PageLayout::kBooklet, IDC_BOOKLET, 57},
    {PageLayout::kBorderless, IDC_BORDERLESS, 483}};

constexpr ControlHelp kHelp[] = {{IDC_NORMAL_LAYOUT, 21, 21},
                                 {IDC_BANNER, 24, 24},
                                 {IDC_MIRROR, 26, 26},
                                 {IDC_PAGES_PER_SHEET, 22, 22},
                                 {IDC_POSTER, 25, 25},
                                 {IDC_BOOKLET, 23, 23},
                                 {IDC_BORDERLESS, 153, 153},
                                 {IDC_DUPLEX, 27, 27},
                                 {IDC_LONG_EDGE, 28, 28},
                                 {IDC_LONG_EDGE_PICTURE, 28},
                                 {IDC_SHORT_EDGE, 29, 29},
                                 {IDC_SHORT_EDGE_PICTURE, 29},
                                 {IDC_LAYOUT_HEADING, ControlHelp::kNone},
                                 {IDC_DUPLEX_HEADING, ControlHelp::kNone}};

}  // namespace

IMPLEMENT_DYNAMIC(LayoutPropPage, PreferencesPage)

BEGIN_MESSAGE_MAP(LayoutPropPage, PreferencesPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_NORMAL_LAYOUT, IDC_BOOKLET, &LayoutPropPage::OnLayout)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_POSTER, IDC_MIRROR, &LayoutPropPage::OnLayout)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_BANNER, IDC_BANNER, &LayoutPropPage::OnLayout)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_BORDERLESS, IDC_BORDERLESS, &LayoutPropPage::OnLayout)
  ON_BN_CLICKED(IDC_DUPLEX, &LayoutPropPage::OnTwoSided)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_LONG_EDGE, IDC_SHORT_EDGE, &LayoutPropPage::OnBinding)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_LONG_EDGE_PICTURE, IDC_LONG_EDGE_PICTURE, &LayoutPropPage::OnBinding)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_SHORT_EDGE_PICTURE, IDC_SHORT_EDGE_PICTURE, &LayoutPropPage::OnBinding)
  ON_WM_ERASEBKGND()
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

// ---- beginning --------------------------------------------------------------------------------------------------

void LayoutPropPage::SetSettings(PrinterSettings* settings) {
  PreferencesPage::SetSettings(settings);
  options_.SetSettings(settings, this);
}

void LayoutPropPage::DoDataExchange(CDataExchange* exchange) {
  PreferencesPage::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_LAYOUT_HEADING, layoutHeading_);
  DDX_Control(exchange, IDC_DUPLEX_HEADING, duplexHeading_);
  DDX_Control(exchange, IDC_LONG_EDGE_PICTURE, longEdge_);
  DDX_Control(exchange, IDC_SHORT_EDGE_PICTURE, shortEdge_);
}

BOOL LayoutPropPage::OnInitDialog() {
  PreferencesPage::OnInitDialog();
  palette_.CreatePalette256(5009);
  boldFont_.SetBold(TRUE);
  for (const Row& row : kLayouts) setLabel(row.control, row.name);
  setLabel(IDC_DUPLEX, 9);
  setLabel(IDC_LONG_EDGE, 61);
  setLabel(IDC_SHORT_EDGE, 62);
  layoutHeading_.SetWindowText(getText(60));
  duplexHeading_.SetWindowText(getText(446));
  for (transbkstatic* heading : {&layoutHeading_, &duplexHeading_}) heading->SetBold();
  longEdge_.Initialize(5167, 5167, kTransparent, 0);
  shortEdge_.Initialize(5166, 5166, kTransparent, 0);

  // Beside the buttons: the lines of both then meet.
  const CRect panel = placeInParent(*GetDlgItem(IDC_LAYOUT_OPTIONS));
  options_.embed(*this, {panel.left, 0, panel.right + 14, panel.Height()});
  connectOptions();
  return FALSE;
}

CRect LayoutPropPage::placeOf(PageLayout layout) const {
  return placeInParent(*GetDlgItem(std::ranges::find(kLayouts, layout, &Row::layout)->control));
}

void LayoutPropPage::connectOptions() {
  auto below = [this](PageLayout layout) { return static_cast<int>(placeOf(layout).bottom) + 1; };
  options_.ForwardToPage1({below(PageLayout::kBanner), below(PageLayout::kMirror),
                           below(PageLayout::kSeveralPages), below(PageLayout::kPoster),
                           below(PageLayout::kBooklet), below(PageLayout::kBorderless)});
  auto connect = [this](PageLayout layout, void (OptionsPropSheet::*forward)(int top, int bottom)) {
    const CRect place = placeOf(layout);
    (options_.*forward)(place.top - 2, place.bottom);
  };
  connect(PageLayout::kBanner, &OptionsPropSheet::ForwardToPage2);
  connect(PageLayout::kMirror, &OptionsPropSheet::ForwardToPage3);
  connect(PageLayout::kSeveralPages, &OptionsPropSheet::ForwardToPage4);
  connect(PageLayout::kPoster, &OptionsPropSheet::ForwardToPosterPage);
  connect(PageLayout::kBooklet, &OptionsPropSheet::ForwardToPage6);
  connect(PageLayout::kBorderless, &OptionsPropSheet::SetOwnerInfo);
}

// ---- showing ----------------------------------------------------------------------------------------------------

void LayoutPropPage::UpdateFromSettings() {
  LayoutSettings& layout = settings_->layout;
  // No envelope is folded to a booklet.
  if (settings_->paper.isEnvelope() && layout.GetLayout() == LCDEVMODE::kBooklet)
    chooseLayout(*settings_, PageLayout::kNormal);
  showSettings();
  options_.show(getLayout(*settings_));
  redraw();
}

void LayoutPropPage::showSettings() {
  const PageLayout current = getLayout(*settings_);
  for (const Row& row : kLayouts) {
    setCheck(row.control, row.layout == current);
    enable({row.control}, canChoose(*settings_, row.layout));
  }
  show({IDC_BORDERLESS}, preferences().product.CompareSetting("IDO_SUPPORT_E2E", 1));

  const LONG duplex = settings_->layout.GetDuplex();
  const bool isTwoSided = settings_->layout.isTwoSided(), canChange = canPrintTwoSided(*settings_);
  setCheck(IDC_DUPLEX, isTwoSided);
  setCheck(IDC_LONG_EDGE, duplex == DMDUP_VERTICAL);
  setCheck(IDC_SHORT_EDGE, duplex == DMDUP_HORIZONTAL);
  enable({IDC_DUPLEX}, canChange);
  enable({IDC_LONG_EDGE, IDC_SHORT_EDGE, IDC_LONG_EDGE_PICTURE, IDC_SHORT_EDGE_PICTURE},
         canChange && isTwoSided);
}

BOOL LayoutPropPage::OnEraseBkgnd(CDC* dc) {
  {
    PageBackground ground(*this, dc, palette_);
    constexpr PageBackground::Separator kSeparator{.rise = 3, .endMargin = 10};
    for (transbkstatic* heading : {&layoutHeading_, &duplexHeading_})
      ground.DrawCaptionSeparator(*heading, boldFont_.GetFont(), kSeparator);
    drawWays(ground);
  }
  showSettings();  // on that ground: some controls paint themselves at once
  return FALSE;
}

/// A line under each layout that the normal one leads to, or a frame around the one in force, open towards its options.
void LayoutPropPage::drawWays(PageBackground& ground) {
  constexpr int kLeft = 15;
  const PageLayout current = getLayout(*settings_);
  for (const Row& row : kLayouts) {
    if (!(GetDlgItem(row.control)->GetStyle() & WS_VISIBLE) || row.layout == PageLayout::kNormal) continue;
    const CRect place = placeOf(row.layout);
    if (current == PageLayout::kNormal)
      ground.FillSolidRect(kLeft, place.bottom + 1, place.right - kLeft, 1, GetSysColor(COLOR_BTNSHADOW));
    else if (current == row.layout)
      ground.drawOpenFrame(place, place.right);
  }
}

void LayoutPropPage::OnSysColorChange() {
  realizePalette(*this, palette_);
}

// ---- choosing ---------------------------------------------------------------------------------------------------

void LayoutPropPage::OnLayout(UINT control) {
  choose(std::ranges::find(kLayouts, static_cast<int>(control), &Row::control)->layout);
}

void LayoutPropPage::choose(PageLayout layout) {
  if (!canChoose(*settings_, layout)) return;
  chooseLayout(*settings_, layout);
  UpdateFromSettings();
}

void LayoutPropPage::OnTwoSided() {
  chooseDuplex(*settings_, settings_->layout.isTwoSided() ? DMDUP_SIMPLEX : DMDUP_VERTICAL);
  redraw();
}

void LayoutPropPage::OnBinding(UINT control) {
  const bool isLong = control == IDC_LONG_EDGE || control == IDC_LONG_EDGE_PICTURE;
  if (!settings_->layout.isTwoSided() || !canPrintTwoSided(*settings_)) return;
  chooseDuplex(*settings_, isLong ? DMDUP_VERTICAL : DMDUP_HORIZONTAL);
  redraw();
}

// ---- keys and help ------------------------------------------------------------------------------------------------

int LayoutPropPage::OnMnemonic(char key) {
  return PreferencesPage::OnMnemonic(key) || options_.OnMnemonic(key);
}

BOOL LayoutPropPage::OnHelpInfo(HELPINFO* request) {
  showHelpOf(*request, kHelp, *settings_);
  return TRUE;
}
void LayoutPropPage::OnContextMenu(CWnd* control, CPoint) {
  showHelpMenu(*control, kHelp, *settings_);
}

}  // namespace kiv
