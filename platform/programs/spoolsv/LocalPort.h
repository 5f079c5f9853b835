#pragma once
// The monitor "Local Port": files, the printers on this computer's USB, and those that other computers share.
//
//   /tmp/out.prn, C:\out.prn    a file, which each document replaces; added by name (HKLM\...\Monitors\Local Port)
//   USB001                      the printer with that port number, present or not: its bytes go to the out pipe as
//                               they are
//   \\PC\SHARE                  the queue that PC shares under that name; added like a file. The spooler hands its
//                               documents over itself (HandOver.h): no monitor can open it
//
// A port that was added as a file is one, also when it is called USB001.

#include <string>

#include "platform/include/winsplp.h"

namespace platform {

inline constexpr char kLocalPort[] = "Local Port";

/// Whether a port of that name has been added.
bool isAddedPort(const std::string& name);

MONITOR& localPortMonitor();
/// "AddPort" and "DeletePort", each with a name in UTF-16; for administrators.
const MONITOR2& localPortCommands();

}  // namespace platform
