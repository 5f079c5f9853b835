#pragma once
#include <string>

#include "platform/base/Inner.h"
#include "platform/registry/MachineKey.h"

namespace platform {

/// Where the registry keeps printers and monitors, below HKEY_LOCAL_MACHINE: "Printers\Office".
PLATFORM_INNER std::string printPath(const std::string& name);

struct PrinterSettings {
  std::string name, port, monitor, share;  // as in winspool.h
  explicit operator bool() const { return !name.empty(); }
};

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
