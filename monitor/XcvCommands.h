#pragma once
#include <windows.h>

#include <string>

namespace kiv {

// The commands with which the port monitor's user interface configures ports. It sends them through the spooler, or
// calls this library directly where the spooler has no such road; then there is no client of the system, and what
// needs one answers 126.

struct XcvData {
  const BYTE* input;
  DWORD inputSize;
  BYTE* output;
  DWORD outputSize;
  DWORD* needed;
};

/// The handle carries the access that the spooler has granted. What is opened, the monitor or a port, does not matter.
BOOL openXcv(DWORD grantedAccess, HANDLE* handle);
BOOL closeXcv(HANDLE handle);
/// Answers a code; 87 for an unknown command.
///
///   "MonitorUI"            the library with the dialogs
///   "AddPort"              names the selected device, 183 when it has a port; administrators only, like the next one
///   "DeletePort"
///   "ValidatePortName"     52 when there is such a port
///   "EnumExternalAdapter"  the adapters of a print server
///   "DiscoverPrintServer"  selects the device at an address
///   "SetPortType"          selects one of the server's adapters
DWORD runXcvCommand(HANDLE handle, const std::u16string& command, const XcvData& data);

/// 52 when any monitor of this computer has a port of that name, in any case, or a device of the system bears it.
int validatePortName(const std::string& name);

/// Gives the selected device a port name.
int nameSelectedDevice(const std::string& name);

/// The library with the dialogs: "vr__ruzi.dll".
std::string getUserInterfaceName();

}  // namespace kiv
