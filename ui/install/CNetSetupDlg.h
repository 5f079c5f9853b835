#pragma once
#include "ui/install/CInstallDialog.h"

namespace kiv {

/// Whether the printer is shared by another computer or has its own place on the network, and on Windows XP whether the
/// firewall may be opened for that.
class CNetSetupDlg : public CInstallDialog {
public:
  explicit CNetSetupDlg(dialog::Callback* callback) : CInstallDialog(IDD_NET, callback) {}

private:
  void prepare() override;
  void OnContinue() override;
};

}  // namespace kiv
