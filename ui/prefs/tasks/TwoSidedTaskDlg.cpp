/*
 * Turns the choice between one and two sides into the duplex, layout and instruction sheet
 * settings. OnInitDialog() reads the settings into edge_ and hasInstructions_, the instructions
 * button flips the latter, and apply() writes both back. enable() shows these members again
 * whenever the two-sided box changes, so unticking that box loses no choice.
 */
#include "ui/prefs/tasks/TwoSidedTaskDlg.h"

#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {

IMPLEMENT_DYNAMIC(TwoSidedTaskDlg, TaskDialog)

BEGIN_MESSAGE_MAP(TwoSidedTaskDlg, TaskDialog)
  ON_BN_CLICKED(IDC_BOTH_SIDES, &TwoSidedTaskDlg::OnBothSides)
  ON_BN_CLICKED(IDC_BOTH_SIDES_INSTRUCTIONS, &TwoSidedTaskDlg::OnInstructions)
END_MESSAGE_MAP()

BOOL TwoSidedTaskDlg::OnInitDialog() {
  TaskDialog::OnInitDialog();
  SetTexts(TXT_BOTH_SIDES_TITLE, {{IDC_BOTH_SIDES_TEXT, TXT_BOTH_SIDES_TEXT},
                                  {IDC_BOTH_SIDES, TXT_BOTH_SIDES},
                                  {IDC_BOTH_SIDES_INSTRUCTIONS, TXT_INSTRUCTION_SHEET}});
  AddBands({{IDC_SPOT1, TXT_BINDING_BAND, TXT_BINDING_BALLOON, TXT_BINDING_HINT},
            {IDC_SPOT2, TXT_INSTRUCTIONS_BAND, TXT_INSTRUCTIONS_BALLOON, TXT_INSTRUCTIONS_HINT},
            {IDC_SPOT3, TXT_PRESS_OK}});
  // A record that says DMDUP_SIMPLEX starts at DMDUP_VERTICAL, so that edge_ begins as one of the
  // two choices below.
  edge_ = settings_.layout.GetDuplex() == DMDUP_HORIZONTAL ? DMDUP_HORIZONTAL : DMDUP_VERTICAL;
  AddChoices(
      edge_,
      {{DMDUP_VERTICAL, IDC_BIND_AT_SIDE, TXT_BIND_AT_SIDE, IDC_BIND_AT_SIDE_PICTURE, PIC_BIND_AT_SIDE},
       {DMDUP_HORIZONTAL, IDC_BIND_AT_HEAD, TXT_BIND_AT_HEAD, IDC_BIND_AT_HEAD_PICTURE, PIC_BIND_AT_HEAD}});
  hasInstructions_ = settings_.job.GetPrintInstructionSheet() != LCDEVMODE::kWithoutInstructions;
  // Who comes here wants both sides.
  CheckDlgButton(IDC_BOTH_SIDES, settings_.canDetectMedia());
  // CheckDlgButton sends no click, so the dependent controls are set here; edge_ and
  // hasInstructions_ must be read before.
  enable(settings_.canDetectMedia());
  return TRUE;
}

/// The choices come back as they were.
void TwoSidedTaskDlg::enable(bool isTwoSided) {
  EnableChoices(edge_, isTwoSided);
  GetDlgItem(IDC_BOTH_SIDES_INSTRUCTIONS)->EnableWindow(isTwoSided);
  // One-sided shows an empty box, but hasInstructions_ keeps its value for the next tick.
  CheckDlgButton(IDC_BOTH_SIDES_INSTRUCTIONS, isTwoSided && hasInstructions_);
}

void TwoSidedTaskDlg::apply() {
  SettingsChange change(settings_);
  LayoutSettings& layout = settings_.layout;
  const bool isTwoSided = IsDlgButtonChecked(IDC_BOTH_SIDES);
  if (isTwoSided && settings_.paper.GetPaperCategory()) usePlainPaper();
  // A booklet is given up in both cases, a poster only for two sides: a one-sided poster stays a
  // poster.
  if (layout.GetLayout() == LCDEVMODE::kBooklet || (isTwoSided && layout.GetLayout() == LCDEVMODE::kPoster))
    layout.SetLayout(LCDEVMODE::kNormalLayout);
  layout.SetDuplex(isTwoSided ? edge_ : DMDUP_SIMPLEX);
  // One-sided printing leaves the stored choice of the sheet alone.
  if (isTwoSided)
    settings_.job.SetPrintInstructionSheet(hasInstructions_ ? LCDEVMODE::kWithInstructions
                                                            : LCDEVMODE::kWithoutInstructions);
  settings_.ResolveConflicts();
}

}  // namespace kiv
