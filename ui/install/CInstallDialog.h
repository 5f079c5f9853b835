#pragma once
#include "ui/install/PaintedDialog.h"

namespace kiv {

/// Leads through the installation: a title, what there is to choose, and buttons that are pictures. Enter does nothing,
/// so that nobody goes on by accident; Space presses a button.
///
/// A dialog switches on what it needs of the rest: a way back, links into the help, and polling. That asks the caller
/// once a second:
///
///   shall we quit? --yes--> polling ends; the user decides, and the dialog ends with kQuit
///         | no
///   are you busy?  --yes--> CWaitDlg stands in place of the dialog until he no longer is
class CInstallDialog : public PaintedDialog {
protected:
  using PaintedDialog::PaintedDialog;

  void prepare() override;
  virtual void OnContinue() { end(1); }
  void OnCancel() override { end(dialog::kCancelled); }

  // ---- controls ---------------------------------------------------------------------------------------------

  /// Without a subtitle its control is hidden.
  void setTitle(UINT title, UINT subtitle = 0);
  /// The button has three pictures, one behind the other.
  CGUIButton& addButton(int control, UINT text, UINT pictures = IDB_BUTTON);
  void addBackButton() { addButton(IDC_BACK, IDS_BACK, IDB_BACK); }
  void addHelpLink(int control, UINT text, DWORD topic);
  /// Of the status centre's help, in that folder.
  void showHelp(const CString& folder, DWORD topic);

  // ---- polling ----------------------------------------------------------------------------------------------

  void startPolling();
  void stopPolling() { KillTimer(kPolling); }
  /// The caller wants to end the installation.
  virtual bool agreesToQuit();

  DECLARE_MESSAGE_MAP()

private:
  static constexpr UINT_PTR kPolling = 1;

  void OnOK() override {}
  BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
  BOOL OnHelpInfo(HELPINFO*);
  void OnBack();
  void OnTimer(UINT_PTR id);
  void OnDestroy();
  void poll();

  std::map<int, DWORD> topics_;  // of the links
  bool isAsking_ = false;
};

}  // namespace kiv
