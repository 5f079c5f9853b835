#pragma once
#include "ui/install/CInstallDialog.h"

namespace kiv {

/// Waits for the printer at its cable, unless it is reached in the second way. Products with one typical connection
/// show a picture of it in place of the choices.
class CConnectPrinterDlg : public CInstallDialog {
public:
  explicit CConnectPrinterDlg(dialog::Callback* callback);

private:
  void prepare() override;
  void showChoices();
  void OnContinue() override;
  void OnFirstWay();
  void OnSecondWay();
  bool agreesToQuit() override { return true; }

  const bool isTypical_;
  bool isReady_ = false;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
