/*
 * Lets the user choose among plain paper, envelopes, banners and borderless paper, and between the
 * trays where the printer has two. A click goes to a PaperChooser made for the occasion, which
 * changes the shared settings; UpdateFromSettings then puts right what does not go together and
 * has PaperPage show the result. Nothing is kept here about the choice itself: kind, sizes,
 * heading and tray buttons are worked out from the settings each time. The number of trays is read
 * once, in OnInitDialog.
 */
#include "ui/prefs/paper/PaperPropPage.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/paper/BorderlessAlertDlg.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

// Plain paper has to stay first: getKind falls back on this row, and putRight knows it by its
// address. Its 0 is also what the settings hold when no category is set.
constexpr PaperPage::Kind kKinds[] = {
    {0, IDC_PLAIN, TXT_PLAIN, TXT_PLAIN_SIZE},
    {static_cast<LONG>(kEnvelope), IDC_ENVELOPE, TXT_ENVELOPE, TXT_ENVELOPE_SIZE,
     PaperPage::Kind::kEnvelopes},
    {kBanner, IDC_BANNER, TXT_BANNER, TXT_BANNER_SIZE, PaperPage::Kind::kChain},
    {kBorderless, IDC_BORDERLESS, TXT_BORDERLESS, TXT_BORDERLESS_SIZE, PaperPage::Kind::kFull}};

constexpr struct {
  int button;
  LONG tray;
} kTrays[] = {{IDC_FIRST_TRAY, LCDEVMODE::kFirstTray},
              {IDC_SECOND_TRAY, LCDEVMODE::kSecondTray},
              {IDC_ANY_TRAY, LCDEVMODE::kAnyTray}};

bool isOneTray(LONG source) {
  return source == LCDEVMODE::kFirstTray || source == LCDEVMODE::kSecondTray;
}

constexpr ControlHelp kHelp[] = {{IDH_PLAIN, {IDC_PLAIN}},
                                 {IDH_ENVELOPE, {IDC_ENVELOPE}},
                                 {IDH_BANNER, {IDC_BANNER}},
                                 {IDH_BORDERLESS, {IDC_BORDERLESS}},
                                 {IDH_PORTRAIT, {IDC_PORTRAIT}, {IDC_PORTRAIT_PICTURE}},
                                 {IDH_LANDSCAPE, {IDC_LANDSCAPE}, {IDC_LANDSCAPE_PICTURE}},
                                 {IDH_FIRST_TRAY, {IDC_FIRST_TRAY}},
                                 {IDH_SECOND_TRAY, {IDC_SECOND_TRAY}},
                                 {IDH_ANY_TRAY, {IDC_ANY_TRAY}},
                                 {IDH_BOTH_TRAYS, {IDC_BOTH_TRAYS}},
                                 {IDH_SIZE, {}, {IDC_SIZES}}};

}  // namespace

IMPLEMENT_DYNAMIC(PaperPropPage, PaperPage)

BEGIN_MESSAGE_MAP(PaperPropPage, PaperPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_PLAIN, IDC_BANNER, &PaperPropPage::OnKind)
  ON_BN_CLICKED(IDC_BORDERLESS, &PaperPropPage::OnBorderless)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_FIRST_TRAY, IDC_FIRST_TRAY, &PaperPropPage::OnTray)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_SECOND_TRAY, IDC_ANY_TRAY, &PaperPropPage::OnTray)
  ON_BN_CLICKED(IDC_BOTH_TRAYS, &PaperPropPage::OnBothTrays)
END_MESSAGE_MAP()

PaperPropPage::PaperPropPage() : PaperPage(5042, kKinds, IDC_PAPER_HEADING, kHelp) {}

void PaperPropPage::DoDataExchange(CDataExchange* exchange) {
  PaperPage::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_SOURCE_HEADING, sourceHeading_);
}

BOOL PaperPropPage::OnInitDialog() {
  PaperPage::OnInitDialog();
  // Until this is read, the page behaves as with one tray.
  hasTwoTrays_ = preferences().product.CompareSetting("IDO_DUALPAPERTRAY", 1);
  show({IDC_SOURCE_HEADING, IDC_FIRST_TRAY, IDC_SECOND_TRAY, IDC_ANY_TRAY, IDC_BOTH_TRAYS}, hasTwoTrays_);
  sourceHeading_.SetBold();
  for (int button : {IDC_FIRST_TRAY, IDC_SECOND_TRAY, IDC_ANY_TRAY, IDC_BOTH_TRAYS}) {
    takeLetter(button);
    GetDlgItem(button)->SetFont(font_.GetFont(), FALSE);
  }
  return FALSE;
}

// ---- showing ----------------------------------------------------------------------------------------------------

void PaperPropPage::UpdateFromSettings() {
  // Before anything is shown, because the list and the buttons are worked out from these settings.
  putRight();
  PaperPage::UpdateFromSettings();
}

void PaperPropPage::putRight() {
  PaperSettings& paper = settings_->paper;
  // The category is not 0 and yet fits no row, so it is none that this page knows; it becomes
  // plain paper in the settings too, and not just on the screen.
  if (getKind() == kKinds && paper.GetPaperCategory()) paper.SetPaperCategory(0);
  // Both trays go together with "any tray" alone: a tray that is named rules out the other one.
  if (!hasTwoTrays_ || isOneTray(paper.GetPaperSource())) paper.SetUseBothTrays(0);
  // The kind of paper wins over the tray: a banner set to the second tray stays a banner and moves
  // to the first.
  if (hasTwoTrays_ && paper.GetPaperCategory() && paper.usesSecondTray())
    PaperChooser(*settings_).ChooseTray(LCDEVMODE::kFirstTray);
}

const PaperPage::Kind* PaperPropPage::getKind() const {
  const LONG category = settings_->paper.GetPaperCategory();
  // A test of bits, not of equality: the first row that shares a bit with the category is taken.
  // The 0 of plain paper shares none and is reached by the fallback below.
  const auto* kind = std::ranges::find_if(kKinds, [=](const Kind& kind) { return kind.value & category; });
  return kind == std::end(kKinds) ? kKinds : kind;
}

/// Printing on both sides and several pages on a sheet leave out the last size, which is the person's own.
void PaperPropPage::showSizes() {
  const PaperSettings& paper = settings_->paper;
  const LONG layout = settings_->layout.GetLayout();
  // Asked before the kinds, since the second tray and the booklet limit the sizes whatever the
  // category says.
  if (paper.usesSecondTray() || layout == LCDEVMODE::kBooklet) return sizes_.FillLetterA4Sizes();
  if (paper.isBanner()) return sizes_.FillBannerSizes();
  if (paper.GetMediaType() == LCDEVMODE::kPhotoCard) return;
  if (paper.isEnvelope()) return sizes_.FillEnvelopeSizes();
  if (paper.isBorderless()) return sizes_.FillBorderlessSizes();
  sizes_.FillPlainSizes();
  // Takes off the last row, so the custom size has to stay at the end of the plain table.
  if (layout == LCDEVMODE::kSeveralPages || layout == LCDEVMODE::kPoster || settings_->layout.isTwoSided())
    removeSize(list_.GetItemCount() - 1);
}

bool PaperPropPage::canChoose(const Kind& kind) const {
  if (kind.value == kBorderless && !preferences().product.CompareSetting("IDO_SUPPORT_E2E", 1)) return false;
  // Plain paper can be chosen at any time; the other kinds go while the second tray of two is in
  // use.
  return !kind.value || !hasTwoTrays_ || !settings_->paper.usesSecondTray();
}

void PaperPropPage::showSettings() {
  PaperPage::showSettings();
  for (const Kind& kind : kKinds) show({kind.button}, canChoose(kind));
  if (!hasTwoTrays_) return;
  const PaperSettings& paper = settings_->paper;
  const LONG source = paper.GetPaperSource();
  const bool isNamed = isOneTray(source);
  // A source that names neither tray is shown as "any tray", whatever its number.
  for (const auto& [button, tray] : kTrays)
    setCheck(button, tray == (isNamed ? source : LCDEVMODE::kAnyTray));
  setCheck(IDC_BOTH_TRAYS, paper.GetUseBothTrays() == 1);
  // Can be chosen for plain paper from any tray, the one combination that putRight leaves alone.
  enable({IDC_BOTH_TRAYS}, !isNamed && !paper.GetPaperCategory());
}

UINT PaperPropPage::getHeading() const {
  const bool isPlain = !settings_->paper.GetPaperCategory();
  return isPlain && settings_->paper.GetUseBothTrays() == 1 ? TXT_BOTH_TRAYS_SIZE : PaperPage::getHeading();
}

// ---- choosing ---------------------------------------------------------------------------------------------------

void PaperPropPage::OnKind(UINT control) {
  // SwitchToPlain itself does nothing on plain paper. The other two are asked for only when the
  // kind really changes, so a second click on a marked button starts no new switch.
  PaperChooser paper(*settings_);
  if (control == IDC_PLAIN) paper.SwitchToPlain();
  if (control == IDC_ENVELOPE && !settings_->paper.isEnvelope()) paper.SwitchToEnvelope();
  if (control == IDC_BANNER && !settings_->paper.isBanner()) paper.SwitchToBanner();
  UpdateFromSettings();
}

/// The button is marked before the notice opens: it gets the focus back, which on an unmarked one would be a click.
void PaperPropPage::OnBorderless() {
  if (!settings_->paper.isBorderless()) PaperChooser(*settings_).SwitchToBorderless();
  UpdateFromSettings();
  // Asked again, because the settings have been put right in between and the notice is for paper
  // that is still borderless. It also comes on a second click, until its reader has turned it off.
  if (!settings_->paper.isBorderless()) return;
  BorderlessAlertDlg::showUnlessKnown(*settings_);
  focusQuietly(IDC_BORDERLESS);
}

void PaperPropPage::OnTray(UINT control) {
  // The result of the search is used unchecked, so each id that the message map sends here needs
  // its row in kTrays.
  PaperChooser(*settings_).ChooseTray(std::ranges::find(kTrays, static_cast<int>(control), [](auto& row) {
                                        return row.button;
                                      })->tray);
  UpdateFromSettings();
}

void PaperPropPage::OnBothTrays() {
  // Turns round what the settings say, not what the button shows; any value but 1 counts as off.
  PaperChooser(*settings_).FeedFromBothTrays(settings_->paper.GetUseBothTrays() != 1);
  UpdateFromSettings();
}

}  // namespace kiv
