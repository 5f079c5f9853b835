#pragma once
#include <array>

#include "ui/prefs/menus/SlidingMenu.h"
#include "ui/prefs/saved/SavedSettings.h"

namespace kiv {

/// The menu under the button "Saved settings": settings get a name, and come back by one key.
class SavedSettingsMenuDlg : public SlidingMenu {
public:
  SavedSettingsMenuDlg() : SlidingMenu(5053) {}

  void SetSettings(PrinterSettings* settings) { settings_ = settings; }

protected:
  BOOL OnInitDialog() override;
  std::vector<Entry> makeEntries() override;
  void drawOn(CDC& dc) override;

private:
  /// Each name can be read whole.
  void makeRoomFor(const CString& name);

  void OnSaveSettings();
  void OnDeleteSettings();
  void OnRestoreSlot(int slot);

  PrinterSettings* settings_ = nullptr;
};

}  // namespace kiv
