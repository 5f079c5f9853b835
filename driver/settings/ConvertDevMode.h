#pragma once
#include "driver/settings/DriverDevMode.h"

namespace kiv {

// From one form of the settings to another, older programs' for example: what both know is copied, and the output says
// before how long it is and whose. The caller vouches for both records' lengths.

/// Answers the bytes copied; -1 for a record that does not say what it is.
LONG ConvertDevMode(const DEVMODEW& from, DEVMODEW& to);
/// For who has asked for `size` bytes: the whole record, or no more than the one that he came with knows.
bool WriteOutputDevMode(const DriverDevMode& record, const DEVMODEW* input, DEVMODEW& output, DWORD size);

}  // namespace kiv
