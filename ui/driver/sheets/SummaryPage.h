#pragma once
#include <prsht.h>

#include "ui/driver/sheets/SheetState.h"

namespace kiv {

/// The page that says how documents come out, and opens the preferences, where that is changed. As the first page of
/// its sheet it opens them at once, and closes the sheet behind them before anybody has seen it: then people only meet
/// one window. `state` outlives it. Null when there is no such page.
HPROPSHEETPAGE makeSummaryPage(SheetState& state);

}  // namespace kiv
