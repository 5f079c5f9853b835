#pragma once
#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

/// Runs the install helper, which shares a printer on USB with other computers; once in each wizard.
class InstallHelper {
public:
  void run(const CTSATabDlg& centre, CWnd* wizard);

private:
  bool hasRun_ = false;
};

}  // namespace kiv
