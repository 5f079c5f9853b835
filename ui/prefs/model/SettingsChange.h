#pragma once
#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// Some layouts and papers bring copies, collation, page order, orientation or trays of their own; when they end, the
/// user has his back. All of that happens here and nowhere else:
///
///   letter, 3 copies --> poster, 1 copy --> letter, 3 copies
///
/// Mirror writing ends with the iron-on paper that needs it, and the choice of a poster's sheets with the poster.
///
/// A handler that may begin or end one of them has a SettingsChange at its top, and leaves these values alone unless
/// the user sets them himself. They are right at the end of the scope, and when that has changed them the window shows
/// it. Scopes inside another one do nothing.
class SettingsChange {
public:
  explicit SettingsChange(PrinterSettings& settings);
  ~SettingsChange();
  SettingsChange(const SettingsChange&) = delete;
  SettingsChange& operator=(const SettingsChange&) = delete;

  /// Whether the paper in force has brought its direction, as banners and envelopes do: nobody has chosen that for the
  /// pages after it.
  static bool hasBroughtOrientation(const PrinterSettings& settings);
  /// What nothing has taken from the user is remembered as it is now.
  static void renewUnused(LCDEVMODE& record);

private:
  PrinterSettings& settings_;
  const bool isOutermost_;
  const LCDEVMODE before_;
};

}  // namespace kiv
