/*
 * Shows kind, size and orientation of the paper out of the settings and writes the user's choice
 * back to them. A page built on this one says through getKind and showSizes which kind is in force
 * and what the list holds; UpdateFromSettings then fills the list, marks the size and brings the
 * other controls into line. Clicks and keys in the list go to sizes_, which changes the settings
 * itself, while the orientation is written here. OnInitDialog has to run first, since it gives
 * sizes_ its settings and its list.
 */
#include "ui/prefs/paper/PaperPage.h"

#include <utility>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/PageBackground.h"
#include "ui/util/controls/pagesTurnedBy.h"
#include "ui/util/dialogs/realizePalette.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PaperPage, PreferencesPage)

BEGIN_MESSAGE_MAP(PaperPage, PreferencesPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_PORTRAIT, IDC_LANDSCAPE, &PaperPage::OnOrientation)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_LANDSCAPE_PICTURE, IDC_PORTRAIT_PICTURE, &PaperPage::OnOrientation)
  ON_NOTIFY(NM_CLICK, IDC_SIZES, &PaperPage::OnListClick)
  ON_NOTIFY(NM_RCLICK, IDC_SIZES, &PaperPage::OnListClick)
  ON_WM_ERASEBKGND()
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

// ---- beginning --------------------------------------------------------------------------------------------------

void PaperPage::DoDataExchange(CDataExchange* exchange) {
  PreferencesPage::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_SIZES, list_);
  DDX_Control(exchange, IDC_PORTRAIT_PICTURE, portrait_);
  DDX_Control(exchange, IDC_LANDSCAPE_PICTURE, landscape_);
  // The heading over the kinds has another id on another page, so the constructor brings it.
  DDX_Control(exchange, kindHeading_, headings_[0]);
  DDX_Control(exchange, IDC_ORIENTATION_HEADING, headings_[1]);
}

BOOL PaperPage::OnInitDialog() {
  // First of all: MFC attaches the controls here by way of DoDataExchange, and list_ and headings_
  // have no window before that.
  PreferencesPage::OnInitDialog();
  palette_.CreatePalette256(PIC_PALETTE);
  boldFont_.SetBold(TRUE);
  for (transbkstatic& heading : headings_) heading.SetBold();
  setHeading(IDC_ORIENTATION_HEADING, TXT_ORIENTATION_LABEL);
  for (const Kind& kind : kinds_) setLabel(kind.button, kind.label);
  setLabel(IDC_LANDSCAPE, TXT_LANDSCAPE);
  setLabel(IDC_PORTRAIT, TXT_PORTRAIT);
  list_.SetFont(font_.GetFont(), FALSE);
  sizes_.Init(settings_, &list_);
  // FALSE tells Windows to leave the focus where it is.
  return FALSE;
}

// ---- showing ----------------------------------------------------------------------------------------------------

void PaperPage::UpdateFromSettings() {
  // Before SelectCurrent, which looks for the size among the rows that are there.
  showSizes();
  sizes_.SelectCurrent();
  showSettings();
  redraw();
}

void PaperPage::showSettings() {
  // Compared by address below, so getKind has to return an element of kinds_ itself and not a
  // copy. Null leaves every button unmarked.
  const Kind* current = getKind();
  for (const Kind& kind : kinds_) setCheck(kind.button, &kind == current);
  setHeading(kindHeading_, getHeading());
  showOrientation();
}

UINT PaperPage::getHeading() const {
  // Without a kind the first one lends its heading, so kinds_ must not be empty.
  const Kind* current = getKind();
  return current ? current->heading : kinds_.front().heading;
}

void PaperPage::setHeading(int control, UINT text) {
  // showSettings runs at each erasing of the background, so a text that is there already is not
  // set again: that would have the control painted once more.
  CString before;
  GetDlgItemText(control, before);
  if (const CString heading = getPlainText(text); heading != before) SetDlgItemText(control, heading);
}

/// By the kind's look; envelopes lie upright in two ways.
void PaperPage::showOrientation() {
  // Indexed by Kind::Look, so the rows keep the order of that enum: kChain is 2 and finds the
  // banner.
  constexpr struct {
    UINT portrait, landscape;
  } kPictures[] = {{PIC_SHEET_PORTRAIT, PIC_SHEET_LANDSCAPE},
                   {PIC_ENVELOPE_PORTRAIT, PIC_ENVELOPE_LANDSCAPE},
                   {PIC_BANNER_PORTRAIT, PIC_BANNER_LANDSCAPE},
                   {PIC_BORDERLESS_PORTRAIT, PIC_BORDERLESS_LANDSCAPE}};
  const LONG orientation = settings_->job.GetOrientation();
  setCheck(IDC_PORTRAIT, orientation == DMORIENT_PORTRAIT);
  setCheck(IDC_LANDSCAPE, orientation != DMORIENT_PORTRAIT);

  const Kind* current = getKind();
  auto [portrait, landscape] = kPictures[current ? current->look : Kind::kSheet];
  if (current && current->look == Kind::kEnvelopes &&
      PaperSettings::isUprightEnvelope(settings_->paper.GetPaperSize()))
    portrait = PIC_ENVELOPE_UPRIGHT;
  // The portrait picture stands for the pair, as a landscape one changes only together with it.
  // The 0 at the start makes the first call load both.
  if (std::exchange(shownPicture_, portrait) == portrait) return;
  portrait_.Initialize(portrait, portrait, kTransparent, 0);
  landscape_.Initialize(landscape, landscape, kTransparent, 0);
}

BOOL PaperPage::OnEraseBkgnd(CDC* dc) {
  {
    // ground lives to the end of this block and is gone before showSettings lets the controls
    // paint.
    constexpr PageBackground::Separator kSeparator{.rise = 3, .endMargin = 10};
    constexpr int kTowardsSizes = 10;
    PageBackground ground(*this, dc, palette_);
    // A page may lack the second heading, and PaperPropPage hides it where there is one tray;
    // neither case gets a line.
    for (int id : {IDC_ORIENTATION_HEADING, IDC_SOURCE_HEADING})
      if (CWnd* heading = GetDlgItem(id); heading && heading->GetStyle() & WS_VISIBLE)
        ground.DrawCaptionSeparator(*heading, boldFont_.GetFont(), kSeparator);
    if (const Kind* current = getKind()) {
      const CRect button = placeInParent(*GetDlgItem(current->button));
      // The frame runs from the button towards the list: a button that ends at 120 has it up to
      // 130.
      ground.drawOpenFrame(button, button.right + kTowardsSizes);
    }
  }
  showSettings();  // on that ground: some controls paint themselves at once
  return FALSE;
}

void PaperPage::OnSysColorChange() {
  realizePalette(*this, palette_);
}

// ---- choosing ---------------------------------------------------------------------------------------------------

void PaperPage::OnListClick(NMHDR* notice, LRESULT*) {
  // A click beside the rows comes as -1, and sizes_ then marks the current size again.
  sizes_.OnClick(reinterpret_cast<NMITEMACTIVATE*>(notice)->iItem);
  redraw();
}

BOOL PaperPage::PreTranslateMessage(MSG* message) {
  // The turning of pages is asked about first, because takesKey does not merely look: it may
  // change the size at once.
  if (pagesTurnedBy(*message) || !sizes_.takesKey(*message))
    return PreferencesPage::PreTranslateMessage(message);
  redraw();
  return TRUE;
}

/// The user's own choice: no SettingsChange takes it back.
void PaperPage::OnOrientation(UINT control) {
  const LONG orientation =
      control == IDC_PORTRAIT || control == IDC_PORTRAIT_PICTURE ? DMORIENT_PORTRAIT : DMORIENT_LANDSCAPE;
  // A click on the orientation in force stops here and leaves the other settings as they are.
  if (settings_->job.GetOrientation() == orientation) return;
  settings_->job.SetOrientation(orientation);
  // Before the page is shown again, so that it shows what the settings have settled on.
  settings_->ResolveConflicts();
  UpdateFromSettings();
}

// ---- help -------------------------------------------------------------------------------------------------------

BOOL PaperPage::OnHelpInfo(HELPINFO* request) {
  return showHelpOf(*request, help_, *settings_) || Default();
}
void PaperPage::OnContextMenu(CWnd* control, CPoint) {
  showHelpMenu(*control, help_, *settings_);
}

}  // namespace kiv
