#pragma once
#include <windows.h>

namespace kiv {

/// A printer that may be changed, for a scope.
class OpenPrinter {
public:
  /// Raises a Win32Exception with ERROR_INVALID_PARAMETER, whatever the reason.
  explicit OpenPrinter(LPWSTR name);
  ~OpenPrinter();
  OpenPrinter(const OpenPrinter&) = delete;
  OpenPrinter& operator=(const OpenPrinter&) = delete;
  operator HANDLE() const { return printer_; }

private:
  HANDLE printer_;
};

/// Whether this person may, which only shows when it is tried.
bool mayWritePrinterData(HANDLE printer);

}  // namespace kiv
