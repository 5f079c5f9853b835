#include "ui/prefs/tasks/EnvelopeTaskDlg.h"

#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/PaperLook.h"

namespace kiv {
IMPLEMENT_DYNAMIC(EnvelopeTaskDlg, PanelDialog)

BEGIN_MESSAGE_MAP(EnvelopeTaskDlg, PanelDialog)
  ON_NOTIFY(NM_CLICK, IDC_ENVELOPES, &EnvelopeTaskDlg::OnSize)
  ON_NOTIFY(NM_RCLICK, IDC_ENVELOPES, &EnvelopeTaskDlg::OnSize)
  ON_BN_CLICKED(IDC_PORTRAIT, &EnvelopeTaskDlg::OnPortrait)
  ON_BN_CLICKED(IDC_PORTRAIT_PICTURE, &EnvelopeTaskDlg::OnPortrait)
  ON_BN_CLICKED(IDC_LANDSCAPE, &EnvelopeTaskDlg::OnLandscape)
  ON_BN_CLICKED(IDC_LANDSCAPE_PICTURE, &EnvelopeTaskDlg::OnLandscape)
  ON_BN_CLICKED(IDC_ENVELOPE_HELP, &EnvelopeTaskDlg::OnHelp)
END_MESSAGE_MAP()

BOOL EnvelopeTaskDlg::OnInitDialog() {
  PanelDialog::OnInitDialog();
  SetTexts(TXT_ENVELOPE_TITLE, {{IDC_ENVELOPE_TEXT, TXT_ENVELOPE_TEXT},
                                {IDC_ENVELOPE_NAME, TXT_ENVELOPE_NAME},
                                {IDC_ENVELOPE_HELP, TXT_HELP},
                                {IDC_PORTRAIT, TXT_PORTRAIT},
                                {IDC_LANDSCAPE, TXT_LANDSCAPE}});
  boldFont_.SetBold(TRUE);
  GetDlgItem(IDC_ENVELOPE_HELP)->SetFont(boldFont_.GetFont());
  AddBands({{IDC_SIZE_SPOT, TXT_ENVELOPE_BAND, TXT_ENVELOPE_BALLOON, TXT_ENVELOPE_HINT},
            {IDC_DIRECTION_SPOT, TXT_DIRECTION_BAND, TXT_ENVELOPE_DIRECTION, TXT_ENVELOPE_DIRECTION},
            {IDC_LOAD_SPOT, TXT_ENVELOPE_LOADING_BAND}});
  envelope_.SubclassDlgItem(IDC_ENVELOPE_PICTURE, this);
  loading_.SubclassDlgItem(IDC_LOADING_PICTURE, this);
  loading_.Initialize(PIC_ENVELOPE_LOADING, kTransparent, CTransStaticBmp::InParent);
  portrait_.SubclassDlgItem(IDC_PORTRAIT_PICTURE, this);
  landscape_.SubclassDlgItem(IDC_LANDSCAPE_PICTURE, this);
  landscape_.Initialize(PIC_ENVELOPE_LANDSCAPE, PIC_ENVELOPE_LANDSCAPE, kTransparent, 0);

  takeEnvelope();
  list_.SubclassDlgItem(IDC_ENVELOPES, this);
  sizes_.Init(&settings_, &list_);
  sizes_.FillEnvelopeSizes();
  sizes_.SelectCurrent();
  showEnvelope();
  return TRUE;
}

void EnvelopeTaskDlg::takeEnvelope() {
  before_ = settings_.getValues();
  SettingsChange change(settings_);
  const LONG layout = settings_.layout.GetLayout();
  hasClearedLayout_ =
      settings_.layout.GetMirror() == 1 || layout == LCDEVMODE::kPoster || layout == LCDEVMODE::kSeveralPages;
  if (hasClearedLayout_) {
    settings_.layout.SetMirror(0);
    settings_.layout.SetLayout(LCDEVMODE::kNormalLayout);
  }
  if (!settings_.paper.isEnvelope()) settings_.paper.SetPaperSize(settings_.paper.GetEnvelopePaperSize());
  settings_.paper.SetPaperCategory(static_cast<LONG>(kEnvelope));
  settings_.ResolveConflicts();
}

// ---- size and direction ---------------------------------------------------------------------------------------

void EnvelopeTaskDlg::OnSize(NMHDR* notice, LRESULT*) {
  sizes_.OnClick(reinterpret_cast<NMITEMACTIVATE*>(notice)->iItem);
  showEnvelope();
}

BOOL EnvelopeTaskDlg::PreTranslateMessage(MSG* message) {
  if (!sizes_.takesKey(*message)) return PanelDialog::PreTranslateMessage(message);
  showEnvelope();
  return TRUE;
}

void EnvelopeTaskDlg::setOrientation(LONG orientation) {
  settings_.job.SetOrientation(orientation);
  settings_.ResolveConflicts();
  showEnvelope();
}

void EnvelopeTaskDlg::showEnvelope() {
  const LONG size = settings_.paper.GetPaperSize();
  const bool isUpright = settings_.job.GetOrientation() == DMORIENT_PORTRAIT;
  CheckRadioButton(IDC_PORTRAIT, IDC_LANDSCAPE, isUpright ? IDC_PORTRAIT : IDC_LANDSCAPE);
  const UINT flap = PaperSettings::isUprightEnvelope(size) ? PIC_ENVELOPE_UPRIGHT : PIC_ENVELOPE_PORTRAIT;
  portrait_.Initialize(flap, flap, kTransparent, 0);
  const PaperLook look = PaperLook::get(size);
  envelope_.Initialize(isUpright ? look.portrait : look.landscape, kTransparent, CTransStaticBmp::InParent);
  Invalidate();
}

void EnvelopeTaskDlg::drawOn(CDC& dc) {
  loading_.DrawBmp(&dc);
  envelope_.DrawBmp(&dc);
  portrait_.DrawButton(&dc);
  landscape_.DrawButton(&dc);
}

// ---- the end --------------------------------------------------------------------------------------------------

/// A layout that was cleared comes back, and with it the question whether envelopes can have it.
void EnvelopeTaskDlg::OnOK() {
  {
    SettingsChange change(settings_);
    settings_.paper.SetPaperCategory(static_cast<LONG>(kEnvelope));
    settings_.layout.SetDuplex(DMDUP_SIMPLEX);
    if (settings_.layout.GetLayout() == LCDEVMODE::kBooklet)
      settings_.layout.SetLayout(LCDEVMODE::kNormalLayout);
    settings_.ResolveConflicts();
    if (hasClearedLayout_) {
      settings_.layout.SetMirror(before_.record.dmMirror);
      settings_.layout.SetLayout(before_.record.dmJFOption);
      settings_.layout.takePosterPages(before_);
      settings_.ResolveConflicts();
    }
  }
  if (settings_.window) settings_.window->UpdateTabButton();
  EndDialog(IDOK);
}

void EnvelopeTaskDlg::OnCancel() {
  settings_.putBack(before_);
  if (settings_.window) settings_.window->UpdateTabButton();
  EndDialog(IDOK);
}

}  // namespace kiv
