#pragma once
#include <windows.h>
#include <winspool.h>

#include <vector>

#include "driver/settings/DriverDevMode.h"

namespace kiv {

/// What the spooler knows about a printer.
class PrinterInfo {
public:
  /// Raises a Win32Exception.
  explicit PrinterInfo(HANDLE printer);

  PRINTER_INFO_2W* operator->() { return reinterpret_cast<PRINTER_INFO_2W*>(record_.data()); }
  const PRINTER_INFO_2W* operator->() const {
    return reinterpret_cast<const PRINTER_INFO_2W*>(record_.data());
  }

private:
  std::vector<BYTE> record_;
};

/// The printer's settings, with a program's wishes where the printer can do that. One that was never set up for this
/// driver gets its first ones, which take over what they can from those it had.
DriverDevMode GetPrinterDevMode(const PrinterInfo& printer, const DEVMODEW* wishes = nullptr);

}  // namespace kiv
