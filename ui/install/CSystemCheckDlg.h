#pragma once
#include "ui/install/CInstallDialog.h"

namespace kiv {

/// What the caller has found out about this computer, and whether that is enough.
class CSystemCheckDlg : public CInstallDialog {
public:
  explicit CSystemCheckDlg(dialog::Callback* callback) : CInstallDialog(IDD_SYSTEM_CHECK, callback) {}

private:
  void prepare() override;
};

}  // namespace kiv
