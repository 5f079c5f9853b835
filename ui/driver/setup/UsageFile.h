#pragma once
#include <windows.h>

#include <string>

namespace kiv {

// What the file of driver/settings/CounterFile.h says about installations of printer and driver. Products without such
// a file count nothing.

/// The printer is there for the first time; what was said before stays.
void WriteInstallRecord(const std::string& model, const std::string& port);
/// The driver has been installed, perhaps again, for all printers of the model.
void countInstallation(const std::string& model);

/// Out of a DRIVER_INFO_ record of that level.
std::string getDriverName(DWORD level, const BYTE* driver);

}  // namespace kiv
