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

/// Is cancelled as soon as all of it has been painted.
template <class Dialog>
class Cancelled : public Dialog {
public:
  using Dialog::Dialog;

protected:
  BOOL OnInitDialog() override {
    this->SetTimer(1, 1, nullptr);
    return Dialog::OnInitDialog();
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER) this->PostMessage(WM_COMMAND, IDCANCEL);
    return Dialog::WindowProc(message, wParam, lParam);
  }
};

class TaskDialogs : public PlayedTask {
protected:
  template <class... Dialogs>
  void openAll() {
    (Cancelled<Dialogs>(settings).DoModal(), ...);
  }
};

TEST_F(TaskDialogs, LeaveNothingBehind) {
  // On one thread: each new one would bring memory of its own.
  desk.run([this] {
        platform::expectNoGrowth([this] {
          openAll<QualityToolsTaskDlg, QualityLayoutTaskDlg, PhotoTaskDlg, EnvelopeTaskDlg, BannerTaskDlg,
                  TwoSidedTaskDlg>();
        });
      })
      .get();
}

}  // namespace
}  // namespace kiv
