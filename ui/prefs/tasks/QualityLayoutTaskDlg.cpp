#include "ui/prefs/tasks/QualityLayoutTaskDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/layout/PagesPicture.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/drawPicture.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Quality;

constexpr struct {
  LONG pages;
  int control;
  UINT text;
  int picture;
} kPages[] = {{2, IDC_SAVING_2_PAGES, TXT_2_PAGES, IDC_SAVING_2_PAGES_PICTURE},
              {3, IDC_SAVING_3_PAGES, TXT_3_PAGES, IDC_SAVING_3_PAGES_PICTURE},
              {4, IDC_SAVING_4_PAGES, TXT_4_PAGES, IDC_SAVING_4_PAGES_PICTURE},
              {8, IDC_SAVING_8_PAGES, TXT_8_PAGES, IDC_SAVING_8_PAGES_PICTURE}};

}  // namespace

IMPLEMENT_DYNAMIC(QualityLayoutTaskDlg, TaskDialog)

BEGIN_MESSAGE_MAP(QualityLayoutTaskDlg, TaskDialog)
  ON_BN_CLICKED(IDC_SAVING_PAGES, &QualityLayoutTaskDlg::OnPages)
  ON_BN_CLICKED(IDC_SAVING_PAGE_BORDERS, &QualityLayoutTaskDlg::OnPageBorders)
  ON_BN_CLICKED(IDC_SAVING_DUPLEX, &QualityLayoutTaskDlg::OnDuplex)
END_MESSAGE_MAP()

BOOL QualityLayoutTaskDlg::OnInitDialog() {
  TaskDialog::OnInitDialog();
  SetTexts(TXT_SAVING_TITLE, {{IDC_SAVING_PAGES, TXT_PAGES_PER_SHEET},
                              {IDC_SAVING_PAGE_BORDERS, TXT_PAGE_BORDERS},
                              {IDC_SAVING_DUPLEX, TXT_DUPLEX}});
  AddBands({{IDC_SPOT1, TXT_SAVING_QUALITY_BAND, TXT_SAVING_QUALITY_BALLOON, TXT_SAVING_QUALITY_HINT},
            {IDC_SPOT2, TXT_SAVING_PAGES_BAND, TXT_SAVING_PAGES_BALLOON, TXT_SAVING_PAGES_HINT},
            {IDC_SPOT3, TXT_SAVING_DUPLEX_BAND, TXT_SAVING_DUPLEX_BALLOON, TXT_SAVING_DUPLEX_HINT}});
  prepareQuality();
  preparePages();
  prepareDuplex();
  return TRUE;
}

// ---- quality --------------------------------------------------------------------------------------------------

void QualityLayoutTaskDlg::prepareQuality() {
  quality_ = settings_.job.GetPrintQuality();
  if (quality_ != kDraft && quality_ != kBetter) quality_ = kNormalQuality;
  AddChoices(quality_, {{kDraft, IDC_TASK_DRAFT, TXT_DRAFT, IDC_TASK_DRAFT_PICTURE, PIC_DRAFT},
                        {kNormalQuality, IDC_TASK_NORMAL, TXT_NORMAL, IDC_TASK_NORMAL_PICTURE, PIC_NORMAL},
                        {kBetter, IDC_TASK_BETTER, TXT_BETTER, IDC_TASK_BETTER_PICTURE, PIC_BETTER}});
}

// ---- several pages on a sheet ---------------------------------------------------------------------------------

void QualityLayoutTaskDlg::preparePages() {
  const bool hasBorders = settings_.layout.GetNupPageBorders() == 1;
  CheckDlgButton(IDC_SAVING_PAGE_BORDERS, hasBorders);
  pages_ = settings_.layout.GetNupPages();
  std::vector<Choice> choices;
  for (const auto& [pages, control, text, picture] : kPages)
    choices.push_back({pages, control, text, picture, getPagesPicture(pages, isUpright(), hasBorders)});
  AddChoices(pages_, choices);
  const bool isOn = settings_.layout.GetLayout() == LCDEVMODE::kSeveralPages;
  CheckDlgButton(IDC_SAVING_PAGES, isOn);
  enablePages(isOn);
}

void QualityLayoutTaskDlg::enablePages(bool areEnabled) {
  EnableChoices(pages_, areEnabled);
  GetDlgItem(IDC_SAVING_PAGE_BORDERS)->EnableWindow(areEnabled);
}

void QualityLayoutTaskDlg::OnPages() {
  pages_ = 2;
  enablePages(IsDlgButtonChecked(IDC_SAVING_PAGES));
}

void QualityLayoutTaskDlg::OnPageBorders() {
  const bool hasBorders = IsDlgButtonChecked(IDC_SAVING_PAGE_BORDERS);
  for (const auto& row : kPages) SetPicture(row.picture, getPagesPicture(row.pages, isUpright(), hasBorders));
  Invalidate();
}

void QualityLayoutTaskDlg::drawOn(CDC& dc) {
  TaskDialog::drawOn(dc);
  drawPicture(dc, *this, IDC_SAVING_DIRECTION_PICTURE,
              isUpright() ? PIC_PAGES_PORTRAIT : PIC_PAGES_LANDSCAPE);
}

// ---- both sides -----------------------------------------------------------------------------------------------

void QualityLayoutTaskDlg::prepareDuplex() {
  duplex_ = settings_.layout.isTwoSided() ? settings_.layout.GetDuplex() : DMDUP_SIMPLEX;
  AddChoices(duplex_, {{DMDUP_VERTICAL, IDC_SAVING_BIND_AT_SIDE, TXT_BIND_AT_SIDE,
                        IDC_SAVING_BIND_AT_SIDE_PICTURE, PIC_SAVING_BIND_AT_SIDE},
                       {DMDUP_HORIZONTAL, IDC_SAVING_BIND_AT_HEAD, TXT_BIND_AT_HEAD,
                        IDC_SAVING_BIND_AT_HEAD_PICTURE, PIC_SAVING_BIND_AT_HEAD}});
  // Printers on these ports keep what was chosen elsewhere.
  const bool isFixed = PORTINFO::isNetwork(settings_.portType);
  const bool isOn = !isFixed && duplex_ != DMDUP_SIMPLEX;
  CheckDlgButton(IDC_SAVING_DUPLEX, isOn);
  GetDlgItem(IDC_SAVING_DUPLEX)->EnableWindow(!isFixed);
  EnableChoices(duplex_, isOn);
}

void QualityLayoutTaskDlg::OnDuplex() {
  const bool isOn = IsDlgButtonChecked(IDC_SAVING_DUPLEX);
  duplex_ = isOn ? DMDUP_VERTICAL : DMDUP_SIMPLEX;
  EnableChoices(duplex_, isOn);
}

// ---- the end --------------------------------------------------------------------------------------------------

void QualityLayoutTaskDlg::apply() {
  SettingsChange change(settings_);
  PaperSettings& paper = settings_.paper;
  LayoutSettings& layout = settings_.layout;
  const bool hasSeveralPages = IsDlgButtonChecked(IDC_SAVING_PAGES);
  const bool isSpecial = paper.isBanner() || paper.isBorderless();
  if (isSpecial ? hasSeveralPages || duplex_ != DMDUP_SIMPLEX
                : paper.isEnvelope() && duplex_ != DMDUP_SIMPLEX)
    usePlainPaper();
  settings_.job.chooseQuality(quality_);
  settings_.ResolveConflicts();

  layout.SetLayout(hasSeveralPages ? LCDEVMODE::kSeveralPages : LCDEVMODE::kNormalLayout);
  layout.SetNupPageBorders(IsDlgButtonChecked(IDC_SAVING_PAGE_BORDERS) != 0);
  if (hasSeveralPages) {
    layout.SetNupPages(pages_);
    layout.SetMirror(0);
    if (paper.GetPaperSize() == DMPAPER_USER) paper.SetPaperSize(settings_.plainDefaultSize);
  }
  layout.SetDuplex(duplex_);
  settings_.ResolveConflicts();
}

}  // namespace kiv
