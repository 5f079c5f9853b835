#pragma once
#include "ui/prefs/menus/SlidingMenu.h"
#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// The menu under the button "Saved settings": settings get a name, and come back by one key.
class SavedSettingsMenuDlg : public SlidingMenu {
public:
  SavedSettingsMenuDlg() : SlidingMenu(5053) {}

  void SetSettings(PrinterSettings* settings) { settings_ = settings; }

protected:
  std::vector<Entry> makeEntries() override;
  void drawOn(CDC& dc) override;

private:
  void save();
  void erase();
  void restore(int slot);

  PrinterSettings* settings_ = nullptr;
};

}  // namespace kiv
