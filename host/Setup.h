#pragma once
#include <string>

namespace kiv {

// The host program as a tool of the installation. Each action runs to its end on the program's main thread;
// whatever fails is noted in the fallback log, and the next step follows. Only an exception ends an action.

/// Everything: the configuration, then what makes the host reachable. On Windows 9x also the program that lets
/// other computers start the system here.
void install();
void uninstall();
/// Makes the host reachable, as a service where there are services; suspend takes that back.
void resume();
void suspend();
void addTransport(const std::string& plugin);
void addMonitor();
void deleteMonitor();

}  // namespace kiv
