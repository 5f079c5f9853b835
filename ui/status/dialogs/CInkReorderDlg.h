#pragma once
#include "ui/status/centre/CTSATabDlg.h"
#include "ui/status/centre/WhiteWindow.h"
#include "ui/util/controls/CGUIInkDisplay.h"
#include "ui/util/links/OEMTeleIni.h"

namespace kiv {

/// Says which ink is running out and how to get more: from the shop on the web, or by telephone. Both want to know the
/// printer's unit badge, which is kept for its model.
class CInkReorderDlg : public WhiteWindow<CentreDialog> {
public:
  explicit CInkReorderDlg(CTSATabDlg& centre);

  /// Opens the shop without the dialog.
  void OrderOnline();

  /// Enter orders or closes where the focus is. Space and Escape do nothing. An open list has them all.
  BOOL PreTranslateMessage(MSG* message) override;

private:
  BOOL OnInitDialog() override;
  void paint(CDC& dc) override;
  void OnCancel() override;

  void showCountries();
  void storeBadge();
  void order(CGUIUrlLink& link);

  void OnOrder();
  void OnClosed() { OnCancel(); }
  void OnCountry();
  DECLARE_MESSAGE_MAP()

  CGUIInkDisplay ink_;
  CGUIInkTank tanks_[4];
  OEMTeleIni phones_;
  CComboBox countries_;
  CEdit badge_;
};

}  // namespace kiv
