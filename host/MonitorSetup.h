#pragma once

namespace kiv {

// Take the print monitor from the spooler.

void deleteMonitorNT();
/// A monitor that hangs is given 5 seconds; then its key in the registry goes instead.
void deleteMonitor9x();

}  // namespace kiv
