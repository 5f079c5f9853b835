/*
 * Runs the page on which a person chooses a layout, its options and two-sided printing. A click on
 * a layout and a call from an option page through LayoutChoice both end in choose(), which changes
 * the settings and then has UpdateFromSettings() read them back, as a conflict may have led to
 * another layout. The state of the buttons is never kept here: showSettings() derives it from
 * settings_, also each time the ground is painted. The lines from the buttons into the options are
 * drawn half here and half by options_, so both sides must use the same coordinates.
 */
#include "ui/prefs/layout/LayoutPropPage.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlHelp.h"
#include "ui/prefs/window/PageBackground.h"
#include "ui/util/dialogs/realizePalette.h"

namespace kiv {
namespace {

/// From top to bottom.
constexpr struct Row {
  // Each layout appears once, since the rows are searched both by layout and by control.
  PageLayout layout;
  int control;
  UINT name;
} kLayouts[] = {{PageLayout::kNormal, IDC_NORMAL_LAYOUT, TXT_NORMAL_LAYOUT},
                {PageLayout::kBanner, IDC_BANNER, TXT_BANNER},
                {PageLayout::kMirror, IDC_MIRROR, TXT_MIRROR},
                {PageLayout::kSeveralPages, IDC_PAGES_PER_SHEET, TXT_PAGES_PER_SHEET},
                {PageLayout::kPoster, IDC_POSTER, TXT_POSTER},
                {PageLayout::kBooklet, IDC_BOOKLET, TXT_BOOKLET},
                {PageLayout::kBorderless, IDC_BORDERLESS, TXT_BORDERLESS}};

// Each binding's picture shares the help topic of its button.
constexpr ControlHelp kHelp[] = {{IDH_NORMAL_LAYOUT, {IDC_NORMAL_LAYOUT}},
                                 {IDH_BANNER_LAYOUT, {IDC_BANNER}},
                                 {IDH_MIRROR, {IDC_MIRROR}},
                                 {IDH_PAGES_PER_SHEET, {IDC_PAGES_PER_SHEET}},
                                 {IDH_POSTER, {IDC_POSTER}},
                                 {IDH_BOOKLET, {IDC_BOOKLET}},
                                 {IDH_BORDERLESS, {IDC_BORDERLESS}},
                                 {IDH_DUPLEX, {IDC_DUPLEX}},
                                 {IDH_BIND_AT_SIDE, {IDC_BIND_AT_SIDE}, {IDC_BIND_AT_SIDE_PICTURE}},
                                 {IDH_BIND_AT_HEAD, {IDC_BIND_AT_HEAD}, {IDC_BIND_AT_HEAD_PICTURE}}};

}  // namespace

IMPLEMENT_DYNAMIC(LayoutPropPage, PreferencesPage)

BEGIN_MESSAGE_MAP(LayoutPropPage, PreferencesPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_NORMAL_LAYOUT, IDC_BOOKLET, &LayoutPropPage::OnLayout)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_POSTER, IDC_MIRROR, &LayoutPropPage::OnLayout)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_BANNER, IDC_BANNER, &LayoutPropPage::OnLayout)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_BORDERLESS, IDC_BORDERLESS, &LayoutPropPage::OnLayout)
  ON_BN_CLICKED(IDC_DUPLEX, &LayoutPropPage::OnTwoSided)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_BIND_AT_SIDE, IDC_BIND_AT_HEAD, &LayoutPropPage::OnBinding)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_BIND_AT_SIDE_PICTURE, IDC_BIND_AT_SIDE_PICTURE, &LayoutPropPage::OnBinding)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_BIND_AT_HEAD_PICTURE, IDC_BIND_AT_HEAD_PICTURE, &LayoutPropPage::OnBinding)
  ON_WM_ERASEBKGND()
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

// ---- beginning --------------------------------------------------------------------------------------------------

void LayoutPropPage::SetSettings(PrinterSettings* settings) {
  PreferencesPage::SetSettings(settings);
  // The page hands itself over as the LayoutChoice, so a layout chosen among the options comes
  // back to choose() here.
  options_.SetSettings(settings, this);
}

void LayoutPropPage::DoDataExchange(CDataExchange* exchange) {
  PreferencesPage::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_LAYOUT_HEADING, layoutHeading_);
  DDX_Control(exchange, IDC_DUPLEX_HEADING, duplexHeading_);
  DDX_Control(exchange, IDC_BIND_AT_SIDE_PICTURE, bindAtSide_);
  DDX_Control(exchange, IDC_BIND_AT_HEAD_PICTURE, bindAtHead_);
}

BOOL LayoutPropPage::OnInitDialog() {
  // Attaches the headings and pictures to their controls, which the lines below rely on.
  PreferencesPage::OnInitDialog();
  // Needed before the first painting, as OnEraseBkgnd() hands it to the PageBackground.
  palette_.CreatePalette256(PIC_PALETTE);
  boldFont_.SetBold(TRUE);
  for (const Row& row : kLayouts) setLabel(row.control, row.name);
  setLabel(IDC_DUPLEX, TXT_DUPLEX);
  setLabel(IDC_BIND_AT_SIDE, TXT_BIND_AT_SIDE);
  setLabel(IDC_BIND_AT_HEAD, TXT_BIND_AT_HEAD);
  layoutHeading_.SetWindowText(getText(TXT_LAYOUT_HEADING));
  duplexHeading_.SetWindowText(getText(TXT_DUPLEX_HEADING));
  for (transbkstatic* heading : {&layoutHeading_, &duplexHeading_}) heading->SetBold();
  bindAtSide_.Initialize(PIC_BIND_AT_SIDE, PIC_BIND_AT_SIDE, kTransparent, 0);
  bindAtHead_.Initialize(PIC_BIND_AT_HEAD, PIC_BIND_AT_HEAD, kTransparent, 0);

  // Beside the buttons: the lines of both then meet.
  const CRect panel = placeInParent(*GetDlgItem(IDC_LAYOUT_OPTIONS));
  // The top is 0 and not panel.top: a height on the page is then the same height in the options,
  // and connectOptions() can pass places on without converting them. The right edge goes 14 beyond
  // the placeholder.
  options_.embed(*this, {panel.left, 0, panel.right + 14, panel.Height()});
  options_.SetWindowPos(GetDlgItem(IDC_LAYOUT_OPTIONS), 0, 0, 0, 0,
                        SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);  // Tab comes from the layouts
  // Only now, since the options must exist to be told where the lines arrive.
  connectOptions();
  // FALSE keeps Windows from setting the focus to the first control.
  return FALSE;
}

CRect LayoutPropPage::placeOf(PageLayout layout) const {
  // The layout must have a row in kLayouts, as the row found is used at once.
  return placeInParent(*GetDlgItem(std::ranges::find(kLayouts, layout, &Row::layout)->control));
}

void LayoutPropPage::connectOptions() {
  // The same height at which drawWays() draws the line under a button: for one that ends at 80,
  // both give 81. Change the two together.
  auto below = [this](PageLayout layout) { return static_cast<int>(placeOf(layout).bottom) + 1; };
  // For the normal layout, from which a line leads to each of the other six. They go from top to
  // bottom, in the order of kLayouts.
  options_.ForwardToPage1({below(PageLayout::kBanner), below(PageLayout::kMirror),
                           below(PageLayout::kSeveralPages), below(PageLayout::kPoster),
                           below(PageLayout::kBooklet), below(PageLayout::kBorderless)});
  auto connect = [this](PageLayout layout, void (OptionsPropSheet::*forward)(int top, int bottom)) {
    // With another layout in force there is one opening instead of six lines. For a button from 60
    // to 80 it reaches from 58 to 80.
    const CRect place = placeOf(layout);
    (options_.*forward)(place.top - 2, place.bottom);
  };
  // The names of these methods do not all tell the layout, so the pairs here are what binds them;
  // SetOwnerInfo takes the opening for the borderless one.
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
  // The layout is read anew for the buttons and for the options, so both see the normal one if the
  // booklet has just been given up.
  showSettings();
  options_.show(getLayout(*settings_));
  redraw();
}

void LayoutPropPage::showSettings() {
  // OnEraseBkgnd() calls this too, so it must only set the state of controls and not ask for
  // another drawing of the page.
  const PageLayout current = getLayout(*settings_);
  for (const Row& row : kLayouts) {
    // Set for each row and not left to the click: if a person gives up the poster in a conflict,
    // the check has to return to the normal layout.
    setCheck(row.control, row.layout == current);
    enable({row.control}, canChoose(*settings_, row.layout));
  }
  // A product without borderless printing hides the button, and drawWays() then leaves out its
  // line.
  show({IDC_BORDERLESS}, preferences().product.CompareSetting("IDO_SUPPORT_E2E", 1));

  const LONG duplex = settings_->layout.GetDuplex();
  // Whether two-sided printing is on and whether it may be changed are separate: a setting can be
  // shown as checked and yet be disabled.
  const bool isTwoSided = settings_->layout.isTwoSided(), canChange = canPrintTwoSided(*settings_);
  setCheck(IDC_DUPLEX, isTwoSided);
  setCheck(IDC_BIND_AT_SIDE, duplex == DMDUP_VERTICAL);
  setCheck(IDC_BIND_AT_HEAD, duplex == DMDUP_HORIZONTAL);
  enable({IDC_DUPLEX}, canChange);
  // The bindings need both: a printer set-up that allows two sides, and two-sided printing turned
  // on.
  enable({IDC_BIND_AT_SIDE, IDC_BIND_AT_HEAD, IDC_BIND_AT_SIDE_PICTURE, IDC_BIND_AT_HEAD_PICTURE},
         canChange && isTwoSided);
}

BOOL LayoutPropPage::OnEraseBkgnd(CDC* dc) {
  {
    // Lives only in this block, so that the ground is finished before showSettings() touches the
    // controls.
    PageBackground ground(*this, dc, palette_);
    constexpr PageBackground::Separator kSeparator{.rise = 3, .endMargin = 10};
    // The headings were made bold in OnInitDialog(), so their separators get the bold font as
    // well.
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
    // Asks for the control's own style, as IsWindowVisible() would also say no while a parent is
    // hidden. The normal layout has no options to lead to.
    if (!(GetDlgItem(row.control)->GetStyle() & WS_VISIBLE) || row.layout == PageLayout::kNormal) continue;
    const CRect place = placeOf(row.layout);
    // The fourth last argument is a width: with a button that ends at 135, 120 from 15 on reaches
    // just that edge. If another layout is in force, only its own row gets a frame and the rest
    // get nothing.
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
  // Each control that the message map sends here needs a row in kLayouts. The map names ranges of
  // ids, so a new id that falls into one of them arrives here too.
  choose(std::ranges::find(kLayouts, static_cast<int>(control), &Row::control)->layout);
}

void LayoutPropPage::choose(PageLayout layout) {
  // Disabled buttons cannot be clicked, but the option pages call this as well and are stopped
  // only here.
  if (!canChoose(*settings_, layout)) return;
  chooseLayout(*settings_, layout);
  // Reads the settings again instead of showing the layout asked for, since chooseLayout() can end
  // with a different one.
  UpdateFromSettings();
}

void LayoutPropPage::OnTwoSided() {
  // Turning it on always starts with binding at the side; an earlier binding at the head is not
  // brought back.
  chooseDuplex(*settings_, settings_->layout.isTwoSided() ? DMDUP_SIMPLEX : DMDUP_VERTICAL);
  // Enough to bring the checks up to date, as painting the ground runs showSettings().
  redraw();
}

void LayoutPropPage::OnBinding(UINT control) {
  // A click on a picture counts as one on its button.
  const bool isLong = control == IDC_BIND_AT_SIDE || control == IDC_BIND_AT_SIDE_PICTURE;
  // Otherwise choosing a binding would turn on two-sided printing by itself.
  if (!settings_->layout.isTwoSided() || !canPrintTwoSided(*settings_)) return;
  chooseDuplex(*settings_, isLong ? DMDUP_VERTICAL : DMDUP_HORIZONTAL);
  redraw();
}

// ---- keys and help ------------------------------------------------------------------------------------------------

int LayoutPropPage::OnMnemonic(char key) {
  // The page's own letters come first: the options are asked only if it returns 0, so a letter
  // used in both belongs to the page.
  return PreferencesPage::OnMnemonic(key) || options_.OnMnemonic(key);
}

BOOL LayoutPropPage::OnHelpInfo(HELPINFO* request) {
  // If there is no help to show for the control, the request goes on to the default handling.
  return showHelpOf(*request, kHelp, *settings_) || Default();
}
void LayoutPropPage::OnContextMenu(CWnd* control, CPoint) {
  showHelpMenu(*control, kHelp, *settings_);
}

}  // namespace kiv
