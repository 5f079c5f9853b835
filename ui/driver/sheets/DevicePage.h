#pragma once
#include <prsht.h>

#include "ui/driver/PrinterInfo.h"

namespace kiv {

/// The page that says what the printer has. `printer` outlives it.
HPROPSHEETPAGE makeDevicePage(const PrinterInfo& printer);

}  // namespace kiv
