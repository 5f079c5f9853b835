#pragma once
#include <string>

namespace kiv {

/// Tells the installer which port the user has chosen for the printer. Needs the program's Localize, and raises a
/// Win32Exception when the registry refuses.
void recordInstallToPort(const std::string& portName);
/// A choice of an earlier installation is not that of this one.
void forgetInstallToPort();

}  // namespace kiv
