#pragma once
#include "driver/settings/DriverDevMode.h"

namespace kiv {

// What the settings are in words and in pictures: numbers of the preferences' texts and bitmaps.

/// The value of that control of the page; 0 when it has none.
int getSummaryText(int control, const DriverDevMode& settings);
/// 0 for an empty place.
int getSummaryPicture(int control, const DriverDevMode& settings);

}  // namespace kiv
