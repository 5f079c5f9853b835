#pragma once
#include <string>

#include "platform/include/wingdi/printing.h"

namespace platform {

// The settings of printers as the registry keeps them. One that is shorter than it says is none: empty.

/// All bytes of a record, with what its driver has behind it.
std::string bytesOf(const DEVMODEW& settings);

/// The printer's own, which an administrator can change, and what this user has made of them.
std::string printerSettings(const std::string& printer);
std::string userSettings(const std::string& printer);
/// Answer a code. Nothing is kept of empty ones.
DWORD setPrinterSettings(const std::string& printer, const std::string& settings);
DWORD setUserSettings(const std::string& printer, const std::string& settings);

}  // namespace platform
