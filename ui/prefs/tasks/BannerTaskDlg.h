#pragma once
#include "ui/prefs/tasks/TaskDialog.h"
#include "ui/prefs/window/NumberList.h"

namespace kiv {

/// Prints a banner: on which paper, how that is loaded, and along which side.
class BannerTaskDlg : public TaskDialog {
  DECLARE_DYNAMIC(BannerTaskDlg)
public:
  explicit BannerTaskDlg(PrinterSettings& settings) : TaskDialog(5214, IDH_BANNER_TASK, settings) {}

protected:
  BOOL OnInitDialog() override;
  void OnChoice() override { Invalidate(); }
  void apply() override;
  void drawOn(CDC& dc) override;
  DECLARE_MESSAGE_MAP()

private:
  void OnSize();

  LONG size_ = 0, orientation_ = 0;
  NumberList sizes_;
};

}  // namespace kiv
