#pragma once
#include "ui/status/centre/CTSATabDlg.h"
#include "ui/status/centre/WhiteWindow.h"
#include "ui/status/resources/dialogs.h"

namespace kiv {

/// How the printer prints what programs for DOS send: whether at all, and in which letters. OK keeps it for this
/// printer.
class CDosSettingsDlg : public EnterPresses<CentreDialog> {
public:
  explicit CDosSettingsDlg(CTSATabDlg& centre) : EnterPresses(IDD_DOS, kPageDialog, centre) {}

private:
  BOOL OnInitDialog() override;
  void select(int typeFace, int pitch, int characters);

  void OnEnable();
  void OnDefaults();
  void OnSave();
  void OnClosed() { OnCancel(); }
  void OnHelp();
  BOOL OnHelpInfo(HELPINFO*) { return OnHelp(), TRUE; }
  DECLARE_MESSAGE_MAP()

  CComboBox fonts_, characters_;
};

}  // namespace kiv
