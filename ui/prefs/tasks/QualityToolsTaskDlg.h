#pragma once
#include "ui/prefs/tasks/TaskDialog.h"

namespace kiv {

/// Sets the quality, and leads to what helps when it is not good enough: clean and align the cartridges.
class QualityToolsTaskDlg : public TaskDialog {
  DECLARE_DYNAMIC(QualityToolsTaskDlg)
public:
  explicit QualityToolsTaskDlg(PrinterSettings& settings) : TaskDialog(5210, IDH_QUALITY_TASK, settings) {}

protected:
  BOOL OnInitDialog() override;
  void apply() override;
  DECLARE_MESSAGE_MAP()

private:
  void OnClean();
  void OnAlign();

  LONG quality_ = 0;
};

}  // namespace kiv
