#pragma once
#include "ui/status/pages/CTSAPageSheet.h"
#include "ui/util/controls/CTSAButton.h"

namespace kiv {

/// Six tabs above their pages. While people look at it, it asks the host for news; what the host says by itself always
/// shows.
class MainWindow : public WhiteWindow<CentreDialog> {
public:
  enum Page { kHome, kFeatures, kTroubleshooting, kInk, kContact, kAdvanced };

  /// Opens at that page; of the features one of the lists, 1 to 3, opens a moment later.
  MainWindow(CTSATabDlg& centre, Page page, int list = 0);

  bool show() override;
  void ShowPage(int page);
  void showRecords() override { sheet_->showRecords(); }
  /// Over all other windows, once.
  void bringToFront();
  /// The help on the page that shows.
  void showHelp();

protected:
  DECLARE_MESSAGE_MAP()

private:
  BOOL OnInitDialog() override;
  void prepareTabs();
  void showPagesBelowTabs();
  void watch(bool isSeen);

  void OnTab(UINT id);
  void OnActivate(UINT state, CWnd* other, BOOL isMinimized);
  void OnSize(UINT how, int width, int height);
  void OnTimer(UINT_PTR timer);
  BOOL OnHelpInfo(HELPINFO* info);

  CTSAButton tabs_[6];
  std::unique_ptr<CTSAPageSheet> sheet_;
  const Page first_;
  const int list_;
  bool hasTurnedMeanwhile_ = false;  // while another window had the focus
};

}  // namespace kiv
