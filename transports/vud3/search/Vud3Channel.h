#pragma once
#include <windows.h>

#include <string>

namespace kiv {

// A device's functions have channels of their own, with the same numbers in its record, in its messages and
// when a channel is opened: 1 for "CpdPrinter", 2 for "CpdScanner", 4 for "CpdHid".

/// 0 for other kinds.
DWORD getVud3Channel(const std::string& deviceKind);
/// Empty for other numbers.
std::string getVud3DeviceKind(DWORD channel);

}  // namespace kiv
