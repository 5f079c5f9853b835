/*
 * Looks up printer drivers in the registry and loads the library that a driver has for programs.
 * For a new pair of printer and driver, prepareWithDriver does both, stores the driver's first
 * settings and then tells it of the printer. The library is released when the function ends.
 */
#include "platform/spooler/PrinterDriver.h"

#include "platform/base/LastError.h"
#include "platform/include/winddiui.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/StoredSettings.h"
#include "platform/text/CodePage.h"

namespace platform {

PrinterDriver PrinterDriver::find(const std::string& name) {
  MachineKey key(printPath(kDriversKey + name));
  // With an empty name the path would be that of the key that holds all drivers.
  if (name.empty() || !key.exists()) return {};
  return {.name = name,
          .drawing = key.text("Driver"),
          .forPrograms = key.text("Configuration File"),
          .data = key.text("Data File"),
          .help = key.text("Help File"),
          .monitor = key.text("Monitor"),
          .datatype = key.text("Datatype"),
          .others = key.bytes("Dependent Files", REG_MULTI_SZ)};
}

DriverForPrograms::DriverForPrograms(const PrinterDriver& driver)
    : library_(driver ? LoadLibraryA((kDriverFolder + driver.forPrograms).c_str())
                      : fail<HMODULE>(ERROR_UNKNOWN_PRINTER_DRIVER)) {}

DriverForPrograms::~DriverForPrograms() {
  if (library_) FreeLibrary(library_);
}

static std::string firstSettings(const DriverForPrograms& driver, std::u16string& printer) {
  LONG size = 0;
  auto convert = [&](DEVMODEW* settings) {
    return driver.call<DrvConvertDevModeFunction>("DrvConvertDevMode", FALSE, printer.data(), nullptr,
                                                  settings, &size, CDM_DRIVER_DEFAULT);
  };
  SetLastError(ERROR_SUCCESS);
  // Without room the call should fail with ERROR_INSUFFICIENT_BUFFER and leave the size. A driver
  // that does not know it gives FALSE with size 0, and so has no first settings.
  if (convert(nullptr) || GetLastError() != ERROR_INSUFFICIENT_BUFFER || size <= 0) return {};
  std::string settings(static_cast<size_t>(size), '\0');
  return convert(reinterpret_cast<DEVMODEW*>(settings.data())) ? settings : std::string();
}

DWORD prepareWithDriver(const std::string& printer, const std::string& driver) {
  DriverForPrograms library(PrinterDriver::find(driver));
  if (!library) return GetLastError();
  std::u16string name = toUtf16(printer);
  // Having no first settings is no failure; being unable to store them is.
  if (std::string settings = firstSettings(library, name); !settings.empty())
    if (DWORD code = setPrinterSettings(printer, settings)) return code;
  SetLastError(ERROR_SUCCESS);
  // TRUE stands in for a missing function: a driver without DrvPrinterEvent accepts the printer.
  if (library.call<DrvPrinterEventFunction>("DrvPrinterEvent", TRUE, name.data(), PRINTER_EVENT_INITIALIZE,
                                            DWORD{0}, LPARAM{0}))
    return ERROR_SUCCESS;
  // A driver may refuse without setting an error, and 0 would pass for success.
  return GetLastError() ? GetLastError() : ERROR_GEN_FAILURE;
}

}  // namespace platform
