#pragma once
#include <array>

#include "ui/prefs/saved/SavedSettings.h"
#include "ui/prefs/tasks/PanelDialog.h"
#include "ui/util/controls/transbkstatic.h"
#include "ui/util/dialogs/InsetWind.h"

namespace kiv {

/// Asks under which name the settings are to be saved, and saves them. Each slot has a field; only that of the chosen
/// one takes a name, the others say what is there.
class SaveSettingsDlg : public PanelDialog {
  DECLARE_DYNAMIC(SaveSettingsDlg)
public:
  explicit SaveSettingsDlg(PrinterSettings& settings) : PanelDialog(5219, IDH_SAVING, settings) {}

protected:
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

private:
  void OnSlot(UINT control);
  void OnNameChange(UINT control);
  void OnSave();

  void readNames();
  void choose(int slot);
  CEdit& field(int slot) { return fields_[static_cast<size_t>(slot - SavedSettings::kFirst)]; }
  /// Empty for an empty slot.
  CString& nameBefore(int slot) { return names_[static_cast<size_t>(slot - SavedSettings::kFirst)]; }
  CString getName();
  bool isName(const CString& text) const { return SavedSettings::isName(text) && text != emptyText_; }

  static constexpr size_t kSlots = SavedSettings::kLast - SavedSettings::kFirst + 1;
  std::array<CEdit, kSlots> fields_;
  std::array<CString, kSlots> names_;
  int slot_ = SavedSettings::kFirst;
  CString emptyText_;
  InsetWind heading_;
  transbkstatic warning_;
};

}  // namespace kiv
