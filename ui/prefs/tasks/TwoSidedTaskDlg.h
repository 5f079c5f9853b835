#pragma once
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/tasks/TaskDialog.h"

namespace kiv {

/// Prints on both sides, with a sheet that tells how to turn the paper over.
class TwoSidedTaskDlg : public TaskDialog {
  DECLARE_DYNAMIC(TwoSidedTaskDlg)
public:
  explicit TwoSidedTaskDlg(PrinterSettings& settings) : TaskDialog(5215, IDH_DUPLEX, settings) {}

protected:
  BOOL OnInitDialog() override;
  void apply() override;
  DECLARE_MESSAGE_MAP()

private:
  void OnBothSides() { enable(IsDlgButtonChecked(IDC_BOTH_SIDES) != 0); }
  void OnInstructions() { hasInstructions_ = !hasInstructions_; }
  void enable(bool isTwoSided);

  LONG edge_ = 0;
  bool hasInstructions_ = false;
};

}  // namespace kiv
