#include "ui/prefs/tasks/QualityToolsTaskDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/StatusProgram.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

IMPLEMENT_DYNAMIC(QualityToolsTaskDlg, TaskDialog)

BEGIN_MESSAGE_MAP(QualityToolsTaskDlg, TaskDialog)
  ON_BN_CLICKED(IDC_CLEAN, &QualityToolsTaskDlg::OnClean)
  ON_BN_CLICKED(IDC_ALIGN, &QualityToolsTaskDlg::OnAlign)
END_MESSAGE_MAP()

BOOL QualityToolsTaskDlg::OnInitDialog() {
  TaskDialog::OnInitDialog();
  const UINT slow = hasBestQuality() ? TXT_SLOW_BEST_TEXT : TXT_SLOW_TEXT;
  SetTexts(TXT_QUALITY_TITLE, {{IDC_FAST_TEXT, TXT_FAST_TEXT},
                               {IDC_SLOW_TEXT, slow},
                               {IDC_CLEAN, TXT_CLEAN},
                               {IDC_ALIGN, TXT_ALIGN},
                               {IDC_QUALITY_HELP_TEXT, TXT_QUALITY_HELP_TEXT}});
  SetBold({IDC_FAST_TEXT, IDC_SLOW_TEXT});
  AddBands({{IDC_SPOT1, TXT_QUALITY_BAND, TXT_QUALITY_BALLOON,
             getQualityHint(TXT_QUALITY_HINT, TXT_PHOTO_QUALITY_HINT)},
            {IDC_SPOT3, TXT_CARTRIDGES_BAND, TXT_CARTRIDGES_BALLOON, TXT_CARTRIDGES_HINT},
            {IDC_SPOT4, TXT_QUALITY_PRESS_OK}});
  AddHelp({{IDC_QUALITY_HELP, IDH_QUALITY_TASK}});

  quality_ = settings_.job.GetPrintQuality();
  if (quality_ == LCDEVMODE::kAutomatic) quality_ = LCDEVMODE::kNormalQuality;
  AddChoices(
      quality_,
      {{LCDEVMODE::kDraft, IDC_TASK_DRAFT, TXT_DRAFT, IDC_TASK_DRAFT_PICTURE, PIC_DRAFT},
       {LCDEVMODE::kNormalQuality, IDC_TASK_NORMAL, TXT_NORMAL, IDC_TASK_NORMAL_PICTURE, PIC_NORMAL},
       {LCDEVMODE::kBetter, IDC_TASK_BETTER, getBetterQualityText(), IDC_TASK_BETTER_PICTURE, PIC_BETTER},
       {LCDEVMODE::kBest, IDC_TASK_BEST, TXT_BEST, IDC_TASK_BEST_PICTURE, PIC_BEST}});
  if (!hasBestQuality()) {
    HideChoice(IDC_TASK_BEST);
    const CPoint free = placeInParent(*GetDlgItem(IDC_TASK_BEST)).TopLeft();
    CWnd& text = *GetDlgItem(IDC_SLOW_TEXT);
    text.SetWindowPos(nullptr, placeInParent(text).left, free.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
  }

  if (PORTINFO::isNetwork(settings_.portType) || settings_.portType == PORTINFO::kUnknown)
    for (int button : {IDC_CLEAN, IDC_ALIGN}) GetDlgItem(button)->EnableWindow(FALSE);
  return TRUE;
}

void QualityToolsTaskDlg::OnClean() {
  startStatusProgram(settings_, StatusTopic::kCleaning);
}
void QualityToolsTaskDlg::OnAlign() {
  startStatusProgram(settings_, StatusTopic::kAlignment);
}

void QualityToolsTaskDlg::apply() {
  settings_.job.chooseQuality(quality_);
  settings_.ResolveConflicts();
}

}  // namespace kiv
