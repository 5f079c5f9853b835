#pragma once
#include "ui/status/centre/CTSATabDlg.h"
#include "ui/status/centre/WhiteWindow.h"

namespace kiv {

/// Tells that a cartridge does not fit the printer.
class CCartMessageDlg : public WhiteWindow<CentreDialog> {
public:
  explicit CCartMessageDlg(CTSATabDlg& centre);

private:
  BOOL OnInitDialog() override;
  void OnClosed() { OnCancel(); }
  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
