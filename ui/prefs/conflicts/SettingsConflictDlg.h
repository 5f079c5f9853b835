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
  /// Stands before the dialog in front, if there is one; only without any before the main window.
  SettingsConflictDlg(const ConflictQuestion& question, CWnd* mainWindow)
      : CDialog(5004, ::GetActiveWindow() ? nullptr : mainWindow), question_(question) {}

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
