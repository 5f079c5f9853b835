#pragma once
#include "ui/prefs/model/SettingsWindow.h"
#include "ui/util/controls/CGUIFont.h"
#include "ui/util/controls/CTransStaticBmp.h"

namespace kiv {

/// Asks which of two settings a person wants to keep when they exclude each other. DoModal answers as
/// SettingsWindow::askConflict does: whoever closes it keeps the second one.
class SettingsConflictDlg : public CDialog {
  DECLARE_DYNAMIC(SettingsConflictDlg)
public:
  SettingsConflictDlg(const ConflictQuestion& question, CWnd* owner)
      : CDialog(5004, owner), question_(question) {}

protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override { EndDialog(SettingsWindow::kKeepSecond); }
  DECLARE_MESSAGE_MAP()

private:
  BOOL OnEraseBkgnd(CDC* dc);

  const ConflictQuestion question_;
  CGUIFont font_;
  CTransStaticBmp picture_;
};

}  // namespace kiv
