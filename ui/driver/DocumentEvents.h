#pragma once
#include <memory>

#include "ui/driver/PrinterInfo.h"

namespace kiv {

/// How a new device context prints: as its printer is set, and as the program wishes. The record also says what is to
/// become of the drawing.
std::unique_ptr<DriverDevMode> makeSettings(HANDLE printer, const DEVMODEW* wishes);

/// The device context stands: from now on its texts can name the fonts that this computer has.
void sendFontNames(HDC dc);

}  // namespace kiv
