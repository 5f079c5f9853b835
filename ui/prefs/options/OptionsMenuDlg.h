#pragma once
#include "ui/prefs/menus/SlidingMenu.h"
#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// The menu under the button "Options": rarely needed settings, and ways into the printer's status program.
class OptionsMenuDlg : public SlidingMenu {
public:
  OptionsMenuDlg() : SlidingMenu(5056) {}

  void SetSettings(PrinterSettings* settings) { settings_ = settings; }

protected:
  std::vector<Entry> makeEntries() override;
  void drawOn(CDC& dc) override;

private:
  void openJobWindowOptions();
  void openVersions();

  PrinterSettings* settings_ = nullptr;
};

}  // namespace kiv
