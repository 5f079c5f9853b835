#pragma once
#include <windows.h>

#include <optional>
#include <string>

namespace kiv {

/// What an installation, or the printer's other programs, have said about a printer.
struct PrinterData {
  /// Up to its NUL; empty for a number.
  std::string text() const;

  DWORD type;  // REG_SZ, ...
  std::string bytes;
};

/// Nothing when there is no such value.
std::optional<PrinterData> readPrinterData(HANDLE printer, const char* name);

}  // namespace kiv
