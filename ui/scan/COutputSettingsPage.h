#pragma once
#include "ui/scan/ScanPage.h"

namespace kiv {

class CScanTestDlg;

/// Behind a button of the data director. Nobody asks for what is chosen here.
class COutputSettingsPage : public ScanPage {
public:
  explicit COutputSettingsPage(CScanTestDlg& main) : main_(main) {}

private:
  BOOL OnInitDialog() override;
  void restore();
  void OnReturn();
  void OnRestore();

  CScanTestDlg& main_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
