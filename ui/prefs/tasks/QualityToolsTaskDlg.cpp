#include "ui/prefs/tasks/QualityToolsTaskDlg.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/StatusProgram.h"
#include "ui/prefs/resources/resource.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

IMPLEMENT_DYNAMIC(QualityToolsTaskDlg, TaskDialog)

BEGIN_MESSAGE_MAP(QualityToolsTaskDlg, TaskDialog)
  ON_BN_CLICKED(IDC_CLEAN, &QualityToolsTaskDlg::OnClean)
  ON_BN_CLICKED(IDC_ALIGN, &QualityToolsTaskDlg::OnAlign)
END_MESSAGE_MAP()

BOOL QualityToolsTaskDlg::OnInitDialog() {
  constexpr DWORD kSilentPorts[] = {5, 6, 7, 9};
  TaskDialog::OnInitDialog();
  SetTexts(138, {{IDC_FAST_TEXT, 379},
                 {IDC_SLOW_TEXT, hasBestQuality() ? 380U : 515U},
                 {IDC_CLEAN, 140},
                 {IDC_ALIGN, 141},
                 {IDC_QUALITY_HELP_TEXT, 142}});
  SetBold({IDC_FAST_TEXT, IDC_SLOW_TEXT});
  AddBands({{IDC_SPOT1, 232, 238, getQualityHint(235, 539)}, {IDC_SPOT3, 234, 240, 237}, {IDC_SPOT4, 241}});
  AddHelp({{IDC_QUALITY_HELP, 42}});

  quality_ = settings_.job.GetPrintQuality();
  if (quality_ == LCDEVMODE::kAutomatic) quality_ = LCDEVMODE::kNormalQuality;
  AddChoices(quality_, {{-1, IDC_TASK_DRAFT, 13, IDC_TASK_DRAFT_PICTURE, 5031},
                        {-2, IDC_TASK_NORMAL, 12, IDC_TASK_NORMAL_PICTURE, 5039},
                        {-3, IDC_TASK_BETTER, getBetterQualityText(), IDC_TASK_BETTER_PICTURE, 5038},
                        {-4, IDC_TASK_BEST, 337, IDC_TASK_BEST_PICTURE, 5320}});
  if (!hasBestQuality()) {
    HideChoice(IDC_TASK_BEST);
    const CPoint free = placeInParent(*GetDlgItem(IDC_TASK_BEST)).TopLeft();
    CWnd& text = *GetDlgItem(IDC_SLOW_TEXT);
    text.SetWindowPos(nullptr, placeInParent(text).left, free.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
  }

  if (std::ranges::find(kSilentPorts, settings_.portType) != std::end(kSilentPorts))
    for (int button : {IDC_CLEAN, IDC_ALIGN}) GetDlgItem(button)->EnableWindow(FALSE);
  return TRUE;
}

void QualityToolsTaskDlg::OnClean() {
  startStatusProgram(settings_, 305);
}
void QualityToolsTaskDlg::OnAlign() {
  startStatusProgram(settings_, 304);
}

void QualityToolsTaskDlg::apply() {
  settings_.job.chooseQuality(quality_);
  settings_.ResolveConflicts();
}

}  // namespace kiv
