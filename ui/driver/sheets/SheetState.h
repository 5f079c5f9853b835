#pragma once
#include <functional>
#include <string>

#include "driver/settings/DriverDevMode.h"
#include "ui/driver/PreferencesLibrary.h"

namespace kiv {

/// What one sheet shows and changes, from its first page to its end.
class SheetState {
public:
  /// The printer's settings, with the program's wishes if there are any. Raises a Win32Exception.
  SheetState(HANDLE printer, const DEVMODEW* wishes);

  /// In the preferences. False when the person leaves all as it was.
  bool edit();

  /// OK or Apply: the settings go to who has asked for the sheet.
  void accept() {
    isAccepted = mayChange;
    tellAccepted();
  }

  const HANDLE printer;
  const PreferencesLibrary preferences;
  std::string printerName;  // the whole of it
  std::string portName;
  DriverDevMode record;
  bool mayChange = true;
  bool isAccepted = false;
  std::function<void()> tellAccepted;
};

}  // namespace kiv
