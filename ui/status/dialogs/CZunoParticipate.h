#pragma once
#include "ui/status/dialogs/SessionDialog.h"

namespace kiv {

/// Shows whether the customer takes part in the counting of use, and lets him change it. It keeps his choice however it
/// closes; no choice means that he does not.
class CZunoParticipate : public WhiteWindow<SessionDialog> {
public:
  explicit CZunoParticipate(CTSATabDlg& centre);

private:
  BOOL OnInitDialog() override;
  void paint(CDC& dc) override;
  void store() override;

  void showLevel();
  void OnClosed() { OnCancel(); }
  void OnChoice();
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO*) { return OnHelp(), TRUE; }
  void OnPrivacyHelp();
  void OnViewData();
  DECLARE_MESSAGE_MAP()

  bool isChecked(int control) const { return IsDlgButtonChecked(control) == BST_CHECKED; }
};

}  // namespace kiv
