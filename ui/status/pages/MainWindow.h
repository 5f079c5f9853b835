#pragma once
#include "ui/status/centre/CTSATabDlg.h"

namespace kiv {

/// Six tabs above their pages.
class MainWindow : public CentreDialog {
public:
  enum Page { kHome, kFeatures, kTroubleshooting, kInk, kContact, kAdvanced };

  /// Opens at that page; of the features one of the lists, 1 to 3, opens a moment later.
  MainWindow(CTSATabDlg& centre, Page page, int list = 0);

  void ShowPage(Page page);
  /// The centre has new records: what differs from what stands there is changed.
  void showRecords();
  /// Over all other windows, once.
  void bringToFront();

private:
  Page page_;
  int list_;
};

}  // namespace kiv
