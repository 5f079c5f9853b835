#include "platform/computer/Growth.h"
#include "ui/prefs/tasks/PlayedTask.h"
#include "ui/prefs/tasks/QualityLayoutTaskDlg.h"

namespace kiv {
namespace {

/// Is cancelled as soon as all of it has been painted.
class CancelledTask : public QualityLayoutTaskDlg {
public:
  using QualityLayoutTaskDlg::QualityLayoutTaskDlg;

protected:
  BOOL OnInitDialog() override {
    SetTimer(1, 1, nullptr);
    return QualityLayoutTaskDlg::OnInitDialog();
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER) PostMessage(WM_COMMAND, IDCANCEL);
    return QualityLayoutTaskDlg::WindowProc(message, wParam, lParam);
  }
};

/// No item of the menu leads to this dialog, so it is opened alone.
TEST_F(PlayedTask, LeavesNothingBehind) {
  // On one thread: each new one would bring memory of its own.
  desk.run([this] { platform::expectNoGrowth([this] { CancelledTask(settings).DoModal(); }); }).get();
}

}  // namespace
}  // namespace kiv
