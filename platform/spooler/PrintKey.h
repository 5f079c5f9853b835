#pragma once
#include <string>

#include "platform/base/Inner.h"
#include "platform/registry/MachineKey.h"

namespace platform {

/// Where the registry keeps printers and monitors, below HKEY_LOCAL_MACHINE: "Printers\Office".
PLATFORM_INNER std::string printPath(const std::string& name);
inline std::string printerPath(const std::string& printer) {
  return printPath("Printers\\" + printer);
}

/// What every printer has that names no other.
inline constexpr char kNoProcessor[] = "winprint";

struct PrinterSettings {
  std::string name, port, monitor, share, driver, processor, datatype;  // as in winspool.h
  explicit operator bool() const { return !name.empty(); }
};

/// Below it are the printer drivers, by name.
inline constexpr char kDriversKey[] = "Environments\\Windows NT x86\\Drivers\\Version-3\\";
/// The folder of printer drivers, with a "\" at its end.
inline constexpr char kDriverFolder[] = "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\";
/// The path of a print processor's library; empty for one that is not registered. For a printer without a driver
/// nothing but its port does anything with a document.
PLATFORM_INNER std::string processorOf(const PrinterSettings& printer);

/// Without a name when there is no such printer; names are the same in any case.
PLATFORM_INNER PrinterSettings findPrinter(const std::string& name);
PLATFORM_INNER std::vector<PrinterSettings> allPrinters();
/// The printer that other computers know by that name.
PLATFORM_INNER PrinterSettings findSharedPrinter(const std::string& share);

/// What a port "\\PC\SHARE" stands for.
struct PLATFORM_INNER SharePort {
  /// Without a computer for a name of another form.
  explicit SharePort(const std::string& port);
  explicit operator bool() const { return !computer.empty(); }

  std::string computer, share;
};

}  // namespace platform
