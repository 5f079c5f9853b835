#include "platform/computer/Growth.h"
#include "ui/prefs/tasks/BannerTaskDlg.h"
#include "ui/prefs/tasks/EnvelopeTaskDlg.h"
#include "ui/prefs/tasks/PhotoTaskDlg.h"
#include "ui/prefs/tasks/PlayedTask.h"
#include "ui/prefs/tasks/QualityLayoutTaskDlg.h"
#include "ui/prefs/tasks/QualityToolsTaskDlg.h"
#include "ui/prefs/tasks/TwoSidedTaskDlg.h"

namespace kiv {
namespace {

/// Paints itself once, and is cancelled.
template <class Dialog>
class Cancelled : public Dialog {
public:
  using Dialog::Dialog;

protected:
  BOOL OnInitDialog() override {
    const BOOL result = Dialog::OnInitDialog();
    this->ShowWindow(SW_SHOW);
    this->UpdateWindow();
    this->PostMessage(WM_COMMAND, IDCANCEL);
    return result;
  }
};

class TaskDialogs : public PlayedTask {
protected:
  template <class... Dialogs>
  void openAll() {
    desk.run([this] { (Cancelled<Dialogs>(settings).DoModal(), ...); }).get();
  }
};

TEST_F(TaskDialogs, LeaveNothingBehind) {
  platform::expectNoGrowth([this] {
    openAll<QualityToolsTaskDlg, QualityLayoutTaskDlg, PhotoTaskDlg, EnvelopeTaskDlg, BannerTaskDlg,
            TwoSidedTaskDlg>();
  });
}

}  // namespace
}  // namespace kiv
