#pragma once
#include <string>

namespace kiv {

/// Writes an error into the product's log whatever the switches say, also where there is no logger yet and no
/// product any more: for the installation, and for the start of the service. Raises a Win32Exception when the
/// program's name cannot be had.
void criticalLog(const std::string& text);

}  // namespace kiv
