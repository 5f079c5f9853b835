#pragma once
#include <windows.h>

namespace kiv {

/// Sets up a printer that has been added: its key for what is learned about it, and what plays its documents. Raises a
/// Win32Exception when it can't be used.
void installPrinter(LPWSTR name);

}  // namespace kiv
