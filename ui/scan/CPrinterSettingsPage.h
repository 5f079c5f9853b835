#pragma once
#include "ui/scan/ScanPage.h"

namespace kiv {

class CScanTestDlg;

/// Behind a button of the data director. Only the job's name counts.
class CPrinterSettingsPage : public ScanPage {
public:
  explicit CPrinterSettingsPage(CScanTestDlg& main) : main_(main) {}

  CString getJobName() const { return getText(IDC_JOB_NAME); }

private:
  BOOL OnInitDialog() override;
  void restore();
  void OnReturn();
  void OnRestore();

  CScanTestDlg& main_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
