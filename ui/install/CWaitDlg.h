#pragma once
#include "ui/install/FrontDialog.h"

namespace kiv {

/// Asks once a second whether the caller is still busy, and ends when he is not. Only the close box ends it before.
class CWaitDlg : public FrontDialog {
public:
  explicit CWaitDlg(dialog::Callback* callback, CWnd* parent = nullptr)
      : FrontDialog(IDD_WAIT, callback, parent) {}

private:
  void prepare() override;
  void OnOK() override {}
  void OnCancel() override {}
  void OnClose() { end(0); }
  void OnTimer(UINT_PTR id);

  bool isAsking_ = false;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
