#pragma once
#include "ui/install/FrontDialog.h"
#include "ui/util/controls/CTransStaticBmp.h"

namespace kiv {

// Plain questions that nobody has to be asked for.

/// 1 for OK.
class COkCancelDlg : public FrontDialog {
public:
  explicit COkCancelDlg(dialog::Callback*) : FrontDialog(IDD_OK_CANCEL) {}

private:
  void prepare() override;
  void OnCancel() override { end(0); }
};

/// 1 for yes.
class CYesNoDlg : public FrontDialog {
public:
  explicit CYesNoDlg(dialog::Callback*) : FrontDialog(IDD_YES_NO) {}

private:
  void prepare() override;
  void OnYes() { end(1); }
  void OnCancel() override { end(0); }

  DECLARE_MESSAGE_MAP()
};

/// 1 for the first choice.
class CPlainChoiceDlg : public FrontDialog {
public:
  explicit CPlainChoiceDlg(dialog::Callback*) : FrontDialog(IDD_PLAIN_CHOICE) {}

private:
  void prepare() override;
  void OnOK() override { end(isChecked(IDC_FIRST_CHOICE)); }
  void OnCancel() override { end(0); }
};

/// Something to be done before the installation goes on: IDOK or IDCANCEL.
class CNoticeDlg : public FrontDialog {
public:
  explicit CNoticeDlg(dialog::Callback*, CWnd* parent = nullptr) : FrontDialog(IDD_NOTICE, nullptr, parent) {}

private:
  void prepare() override;
  BOOL paintGround(CDC* dc) override;

  CTransStaticBmp picture_;
};

}  // namespace kiv
