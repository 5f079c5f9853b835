#include "ui/prefs/tasks/TaskMenuDlg.h"

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/layout/MultiPageDlg.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/tasks/BannerTaskDlg.h"
#include "ui/prefs/tasks/EnvelopeTaskDlg.h"
#include "ui/prefs/tasks/PhotoTaskDlg.h"
#include "ui/prefs/tasks/QualityLayoutTaskDlg.h"
#include "ui/prefs/tasks/QualityToolsTaskDlg.h"
#include "ui/prefs/tasks/TwoSidedTaskDlg.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

namespace {

template <class Dialog>
void lead(PrinterSettings& settings) {
  Dialog(settings).DoModal();
}

constexpr struct Task {
  int item;
  UINT text;
  int pictureControl;
  UINT picture;
  void (*run)(PrinterSettings& settings);
} kTasks[] = {
    {IDC_QUALITY_TASK, TXT_QUALITY_TASK, IDC_QUALITY_TASK_PICTURE, PIC_QUALITY_TASK,
     lead<QualityToolsTaskDlg>},
    {IDC_PHOTO_TASK, TXT_PHOTO_TASK, IDC_PHOTO_TASK_PICTURE, PIC_PHOTO_TASK, lead<PhotoTaskDlg>},
    {IDC_ENVELOPE_TASK, TXT_ENVELOPE_TASK, IDC_ENVELOPE_TASK_PICTURE, PIC_ENVELOPE_TASK,
     lead<EnvelopeTaskDlg>},
    {IDC_BANNER_TASK, TXT_BANNER_TASK, IDC_BANNER_TASK_PICTURE, PIC_BANNER_TASK, lead<BannerTaskDlg>},
    {IDC_TWO_SIDED_TASK, TXT_TWO_SIDED_TASK, IDC_TWO_SIDED_TASK_PICTURE, PIC_TWO_SIDED_TASK,
     lead<TwoSidedTaskDlg>},
    {IDC_MULTI_PAGE_TASK, TXT_MULTI_PAGE_TASK, IDC_MULTI_PAGE_TASK_PICTURE, PIC_MULTI_PAGE_TASK,
     lead<MultiPageDlg>},
    {IDC_TASK_HELP, TXT_TASK_HELP, IDC_TASK_HELP_PICTURE, PIC_TASK_HELP,
     [](PrinterSettings& settings) { LaunchHelpTopic(settings, IDH_TASKS); }},
};

}  // namespace

BEGIN_MESSAGE_MAP(TaskMenuDlg, SlidingMenu)
  ON_WM_HELPINFO()
END_MESSAGE_MAP()

BOOL TaskMenuDlg::OnInitDialog() {
  SlidingMenu::OnInitDialog();
  head_.SubclassDlgItem(IDC_TASK_HEAD, this);
  head_.Initialize(PIC_TASK_HEAD, kTransparent, CTransStaticBmp::InParent);
  setTexts(*this, {{{IDC_SHOW_AT_START, TXT_SHOW_AT_START}}}, font_);
  CheckDlgButton(IDC_SHOW_AT_START, settings_->layout.GetShowOnStartup() == 1);
  takeShape();
  return TRUE;
}

// ---- what is in it --------------------------------------------------------------------------------------------

std::vector<SlidingMenu::Entry> TaskMenuDlg::makeEntries() {
  std::vector<Entry> entries;
  for (const Task& task : kTasks) {
    const bool isEnabled = task.item != IDC_TWO_SIDED_TASK || settings_->canDetectMedia();
    entries.push_back({.control = task.item,
                       .text = getText(task.text),
                       .run = [this, &task] { task.run(*settings_); },
                       .pictureControl = task.pictureControl,
                       .picture = task.picture,
                       .disabledPicture = PIC_DISABLED_TASK,
                       .isEnabled = isEnabled});
  }
  return entries;
}

BOOL TaskMenuDlg::OnCommand(WPARAM wParam, LPARAM lParam) {
  switch (LOWORD(wParam)) {
    case IDC_SAVING_TASK:
      leaveFor([this] { lead<QualityLayoutTaskDlg>(*settings_); });
      return TRUE;
    case IDC_SHOW_AT_START:
      storeShowOnStartup();
      return TRUE;
  }
  return SlidingMenu::OnCommand(wParam, lParam);
}

BOOL TaskMenuDlg::PreTranslateMessage(MSG* message) {
  if (message->message == WM_KEYDOWN || message->message == WM_SYSKEYDOWN) {
    CWnd& check = *GetDlgItem(IDC_SHOW_AT_START);
    const bool isForCheck = message->wParam == VK_SPACE || message->wParam == VK_RETURN;
    if (isForCheck && GetFocus() == &check) return CDialog::PreTranslateMessage(message);
    if (static_cast<char>(message->wParam) == letterOf(getText(TXT_SHOW_AT_START))) {
      CheckDlgButton(IDC_SHOW_AT_START, !IsDlgButtonChecked(IDC_SHOW_AT_START));
      storeShowOnStartup();
      return TRUE;
    }
  }
  return SlidingMenu::PreTranslateMessage(message);
}

/// Or the window behind would explain its page.
BOOL TaskMenuDlg::OnHelpInfo(HELPINFO*) {
  LaunchHelpTopic(*settings_, IDH_TASKS);
  return TRUE;
}

/// Kept with the printer when the preferences close with OK.
void TaskMenuDlg::storeShowOnStartup() {
  settings_->layout.SetShowOnStartup(IsDlgButtonChecked(IDC_SHOW_AT_START) != 0);
}

// ---- how it looks ---------------------------------------------------------------------------------------------

void TaskMenuDlg::takeShape() {
  CRect area;
  GetClientRect(area);
  const CRect head = placeInParent(head_);
  CTransparentBmp picture;
  const HRGN opaque = picture.LoadTransparent(PIC_TASK_HEAD, kTransparent, &head);
  shape_.DeleteObject();
  shape_.CreateRectRgn(0, head.bottom, area.right, area.bottom);
  if (opaque) CombineRgn(shape_, shape_, opaque, RGN_OR);  // both begin in the menu's corner
}

SlidingMenu::Rest TaskMenuDlg::getRest() const {
  return {placeInParent(*GetDlgItem(IDC_TASK_HELP)).bottom,
          placeInParent(*GetDlgItem(IDC_SHOW_AT_START)).top};
}

/// The tasks, and below them what concerns the menu itself.
void TaskMenuDlg::drawFrames(CDC& dc) {
  const auto [above, below] = getRest();
  const int line = (above + below) / 2;
  CRect area;
  GetClientRect(area);
  const int top = placeInParent(head_).bottom - 1;
  drawFrame(dc, {0, top, area.right, line});
  drawFrame(dc, {0, line - 1, area.right, area.bottom});
}

}  // namespace kiv
