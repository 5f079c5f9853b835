#pragma once
#include <array>

#include "ui/prefs/model/PrinterSettings.h"
#include "ui/util/registry/CRegistry.h"

namespace kiv {

/// The sets of settings that are kept for a printer, each a whole record in its registry key GUI\SLOT1 to GUI\SLOT6. The first
/// one has the defaults; the others have names, which people give them.
class SavedSettings {
public:
  static constexpr int kDefaults = 1, kFirst = 2, kLast = 6;

  explicit SavedSettings(PrinterSettings& settings);

  /// For a printer that has none yet. Throws nothing.
  void makeDefaults();

private:
  PrinterSettings& settings_;
  CRegistry key_;
};

}  // namespace kiv
