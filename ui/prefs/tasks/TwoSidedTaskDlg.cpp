#include "ui/prefs/tasks/TwoSidedTaskDlg.h"

#include "ui/prefs/model/SettingsChange.h"

namespace kiv {

IMPLEMENT_DYNAMIC(TwoSidedTaskDlg, TaskDialog)

BEGIN_MESSAGE_MAP(TwoSidedTaskDlg, TaskDialog)
  ON_BN_CLICKED(IDC_BOTH_SIDES, &TwoSidedTaskDlg::OnBothSides)
  ON_BN_CLICKED(IDC_BOTH_SIDES_INSTRUCTIONS, &TwoSidedTaskDlg::OnInstructions)
END_MESSAGE_MAP()

BOOL TwoSidedTaskDlg::OnInitDialog() {
  TaskDialog::OnInitDialog();
  SetTexts(150, {{IDC_BOTH_SIDES_TEXT, 153}, {IDC_BOTH_SIDES, 151}, {IDC_BOTH_SIDES_INSTRUCTIONS, 152}});
  AddBands({{IDC_SPOT1, 274, 276, 278}, {IDC_SPOT2, 275, 277, 393}, {IDC_SPOT3, 280}});
  edge_ = settings_.layout.GetDuplex() == DMDUP_HORIZONTAL ? DMDUP_HORIZONTAL : DMDUP_VERTICAL;
  AddChoices(edge_, {{DMDUP_VERTICAL, IDC_LONG_EDGE, 61, IDC_LONG_EDGE_PICTURE, 5167},
                     {DMDUP_HORIZONTAL, IDC_SHORT_EDGE, 62, IDC_SHORT_EDGE_PICTURE, 5166}});
  hasInstructions_ = settings_.job.GetPrintInstructionSheet() != LCDEVMODE::kWithoutInstructions;
  // Who comes here wants both sides.
  CheckDlgButton(IDC_BOTH_SIDES, settings_.canDetectMedia());
  enable(settings_.canDetectMedia());
  return TRUE;
}

/// The choices come back as they were.
void TwoSidedTaskDlg::enable(bool isTwoSided) {
  EnableChoices(edge_, isTwoSided);
  GetDlgItem(IDC_BOTH_SIDES_INSTRUCTIONS)->EnableWindow(isTwoSided);
  CheckDlgButton(IDC_BOTH_SIDES_INSTRUCTIONS, isTwoSided && hasInstructions_);
}

void TwoSidedTaskDlg::apply() {
  SettingsChange change(settings_);
  LayoutSettings& layout = settings_.layout;
  const bool isTwoSided = IsDlgButtonChecked(IDC_BOTH_SIDES);
  if (isTwoSided && settings_.paper.GetPaperCategory()) usePlainPaper();
  if (layout.GetLayout() == LCDEVMODE::kBooklet || (isTwoSided && layout.GetLayout() == LCDEVMODE::kPoster))
    layout.SetLayout(LCDEVMODE::kNormalLayout);
  layout.SetDuplex(isTwoSided ? edge_ : DMDUP_SIMPLEX);
  if (isTwoSided)
    settings_.job.SetPrintInstructionSheet(hasInstructions_ ? LCDEVMODE::kWithInstructions
                                                            : LCDEVMODE::kWithoutInstructions);
  settings_.ResolveConflicts();
}

}  // namespace kiv
