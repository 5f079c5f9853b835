#pragma once
#include "ui/status/pages/CentrePage.h"
#include "ui/util/dialogs/CWizardSheet.h"

namespace kiv {

/// The pages of the main window, which turns them.
class CTSAPageSheet : public CWizardSheet {
public:
  /// It fills the owner.
  CTSAPageSheet(CTSATabDlg& centre, CWnd& owner);

  /// Those that nobody has seen yet show them when they open.
  void showRecords();
  /// Of the features.
  void openList(int list);

private:
  std::unique_ptr<CentrePage> pages_[6];
};

}  // namespace kiv
