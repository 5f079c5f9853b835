#pragma once
#include <winddi.h>

#include "driver/PageSetup.h"

namespace kiv {

// What programs and the system learn about a device.

GDIINFO describeDevice(const PageSetup& setup);
DEVINFO describeDrawing(const PageSetup& setup, HPALETTE colours);
/// The colours that it draws with. The caller deletes them; null when that fails.
HPALETTE makePalette(const PageSetup& setup);

}  // namespace kiv
