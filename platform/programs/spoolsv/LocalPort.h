#pragma once
// The monitor "Local Port": files, and the printers on this computer's USB.
//
//   /tmp/out.prn, C:\out.prn    a file, which each document replaces; added by name (HKLM\...\Monitors\Local Port)
//   USB001                      the printer with that port number, present or not: its bytes go to the out pipe as
//                               they are
//
// A port that was added as a file is one, also when it is called USB001.

#include "platform/include/winsplp.h"

namespace platform {

inline constexpr char kLocalPort[] = "Local Port";

MONITOR& localPortMonitor();
/// "AddPort" and "DeletePort", each with a name in UTF-16; for administrators.
const MONITOR2& localPortCommands();

}  // namespace platform
