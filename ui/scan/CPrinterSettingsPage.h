#pragma once
#include "ui/scan/SubPage.h"

namespace kiv {

/// Only the job's name counts.
class CPrinterSettingsPage : public SubPage {
public:
  explicit CPrinterSettingsPage(CScanTestDlg& main) : SubPage(main) {}

  CString getJobName() const { return getText(IDC_JOB_NAME); }

private:
  void restore() override;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
