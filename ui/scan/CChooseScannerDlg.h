#pragma once
#include <afxwin.h>

#include "ui/scan/resource.h"

namespace kiv {

/// Lets people choose a scanner. Remembers the last one that was confirmed from one time to the next.
class CChooseScannerDlg : public CDialog {
public:
  CChooseScannerDlg() : CDialog(IDD_CHOOSE_SCANNER) {}

  /// Empty until the first time.
  const CString& getName() const { return name_; }
  void forget() { name_.Empty(); }

private:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;

  CListBox scanners_;
  CString name_;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
