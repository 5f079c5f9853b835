#pragma once
#include "ui/install/CInstallDialog.h"

namespace kiv {

/// Under which names another computer shares the printer. Ends with 1 when the caller has found it there.
class CPeerSetup : public CInstallDialog {
public:
  explicit CPeerSetup(dialog::Callback* callback) : CInstallDialog(IDD_PEER, callback) {}

private:
  void prepare() override;
  void OnContinue() override;
  /// Without backslashes: people type a computer's name with two of them.
  CString nameIn(int control) const;
  /// The caller's answer.
  int check(CString share);
};

}  // namespace kiv
