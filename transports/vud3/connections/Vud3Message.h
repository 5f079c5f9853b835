#pragma once
// Devices and hosts send each other messages, mostly in datagrams (numbers high byte first):
//
//   0   "VUD3"
//   4   port of the device, one bit; a host that asks for the cache sets all
//   8   function: 1 printer, 2 scanner, 4 panel
//   12  a number, which the answer repeats
//   16  type, see below; an answer has the highest bit
//   20  size of what follows in a host's message
//   24  ...
//
// A registration has 24: 1 to register, 0 to take it back; 28: PIN, 4 characters; 32: the host's id, 6 bytes; 38: its
// code page, 2 bytes; 40: size of its name, 2 bytes; 42: its name.

#include "framework/base/Data.h"
#include "transports/vud3/connections/Vud3InternalVisitors.h"

namespace kiv {

enum Vud3MessageType : DWORD {
  kVud3AskCache = 1,                // a host asks
  kVud3Cache = 0x80000001,          // 24: hardware address; 32: IP address; 40: the printer's cache
  kVud3Announcement = 2,            // 36 bytes and more, of no interest
  kVud3Yes = 3,                     // the device has understood
  kVud3Register = 4,                // a host asks
  kVud3Registered = 0x80000004,     // 24: what has become of it
  kVud3Report = 5,                  // 24: the report of a panel
  kVud3ReportReceived = 0x80000005  // a host confirms
};

/// Whether the data begins with a whole head of a message that a device may send, and of which type it is.
bool isVud3ControlMessage(const Data& data, DWORD& type);
/// Leaves what follows the head of this type.
void stripControlHeader(Data& message, DWORD type);
/// The TCP port of a printer, by the port of the device that it says.
WORD controlTcpPort(DWORD portSelector);

Data makeCacheRequest();
Data makeRegistration(const Vud3HostRegistration& host, bool isWanted);
Data makeReportConfirmation(const Data& report);

/// The code for what a device answers to a registration; 1460 when the answer is cut off.
int getRegistrationResult(const Data& answer);

}  // namespace kiv
