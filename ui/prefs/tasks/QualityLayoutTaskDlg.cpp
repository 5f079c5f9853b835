#include "ui/prefs/tasks/QualityLayoutTaskDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/layout/PagesPicture.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/window/drawPicture.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Quality;

constexpr struct {
  LONG pages;
  int control;
  UINT text;
  int picture;
} kPages[] = {{2, IDC_SAVING_2_PAGES, 89, IDC_SAVING_2_PAGES_PICTURE},
              {3, IDC_SAVING_3_PAGES, 90, IDC_SAVING_3_PAGES_PICTURE},
              {4, IDC_SAVING_4_PAGES, 91, IDC_SAVING_4_PAGES_PICTURE},
              {8, IDC_SAVING_8_PAGES, 92, IDC_SAVING_8_PAGES_PICTURE}};

}  // namespace

IMPLEMENT_DYNAMIC(QualityLayoutTaskDlg, TaskDialog)

BEGIN_MESSAGE_MAP(QualityLayoutTaskDlg, TaskDialog)
  ON_BN_CLICKED(IDC_SAVING_PAGES, &QualityLayoutTaskDlg::OnPages)
  ON_BN_CLICKED(IDC_SAVING_PAGE_BORDERS, &QualityLayoutTaskDlg::OnPageBorders)
  ON_BN_CLICKED(IDC_SAVING_DUPLEX, &QualityLayoutTaskDlg::OnDuplex)
END_MESSAGE_MAP()

BOOL QualityLayoutTaskDlg::OnInitDialog() {
  TaskDialog::OnInitDialog();
  SetTexts(144, {{IDC_SAVING_PAGES, 56}, {IDC_SAVING_PAGE_BORDERS, 93}, {IDC_SAVING_DUPLEX, 9}});
  AddBands({{IDC_SPOT1, 242, 245, 248}, {IDC_SPOT2, 243, 246, 249}, {IDC_SPOT3, 244, 247, 250}});
  prepareQuality();
  preparePages();
  prepareDuplex();
  return TRUE;
}

// ---- quality --------------------------------------------------------------------------------------------------

void QualityLayoutTaskDlg::prepareQuality() {
  quality_ = settings_.job.GetPrintQuality();
  if (quality_ != kDraft && quality_ != kBetter) quality_ = kNormalQuality;
  AddChoices(quality_, {{kDraft, IDC_TASK_DRAFT, 13, IDC_TASK_DRAFT_PICTURE, 5031},
                        {kNormalQuality, IDC_TASK_NORMAL, 12, IDC_TASK_NORMAL_PICTURE, 5039},
                        {kBetter, IDC_TASK_BETTER, 11, IDC_TASK_BETTER_PICTURE, 5038}});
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
  drawPicture(dc, *this, IDC_SAVING_DIRECTION_PICTURE, isUpright() ? 5293 : 5292);
}

// ---- both sides -----------------------------------------------------------------------------------------------

void QualityLayoutTaskDlg::prepareDuplex() {
  duplex_ = settings_.layout.isTwoSided() ? settings_.layout.GetDuplex() : DMDUP_SIMPLEX;
  AddChoices(duplex_, {{DMDUP_VERTICAL, IDC_SAVING_LONG_EDGE, 61, IDC_SAVING_LONG_EDGE_PICTURE, 5294},
                       {DMDUP_HORIZONTAL, IDC_SAVING_SHORT_EDGE, 62, IDC_SAVING_SHORT_EDGE_PICTURE, 5295}});
  // Printers on these ports keep what was chosen elsewhere.
  const bool isFixed = settings_.portType >= 5 && settings_.portType <= 7;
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
