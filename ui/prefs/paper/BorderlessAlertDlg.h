#pragma once
#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/controls/CGUIFont.h"

namespace kiv {

/// Says what borderless printing does, until its reader has seen it often enough. That is remembered for each printer.
class BorderlessAlertDlg : public CDialog {
  DECLARE_DYNAMIC(BorderlessAlertDlg)
public:
  /// Who may not open the printer's key could never turn the notice off, and is spared it.
  static void showUnlessKnown(const PrinterSettings& settings);

protected:
  BOOL OnInitDialog() override;
  void OnOK() override;

private:
  explicit BorderlessAlertDlg(const PrinterSettings& settings) : CDialog(5393), settings_(settings) {}

  const PrinterSettings& settings_;
  CGUIFont font_;
};

}  // namespace kiv
