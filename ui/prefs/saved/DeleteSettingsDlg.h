#pragma once
#include "ui/prefs/tasks/PanelDialog.h"
#include "ui/util/dialogs/InsetWind.h"

namespace kiv {

/// Asks which of the saved settings are to go, and empties their slot.
class DeleteSettingsDlg : public PanelDialog {
  DECLARE_DYNAMIC(DeleteSettingsDlg)
public:
  explicit DeleteSettingsDlg(PrinterSettings& settings) : PanelDialog(5220, IDH_DELETING, settings) {}

protected:
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

private:
  void OnSlot(UINT control);
  void OnDelete();

  int slot_ = 0;  // none yet
  InsetWind heading_;
};

}  // namespace kiv
