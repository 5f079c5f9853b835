#pragma once
#include "driver/settings/DriverDevMode.h"

namespace kiv {

/// What a printer with these settings can do: see DeviceCapabilitiesW for the questions.
DWORD getCapability(const DriverDevMode& settings, WORD question, void* output);

}  // namespace kiv
