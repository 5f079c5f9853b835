#pragma once
// Where printers can be, and the monitors that know the way there.

#include "../winbase.h"

constexpr DWORD PORT_TYPE_WRITE = 1;
constexpr DWORD PORT_TYPE_READ = 2;

struct PORT_INFO_1A {
  LPSTR pName;
};
struct PORT_INFO_1W {
  LPWSTR pName;
};
struct PORT_INFO_2A {
  LPSTR pPortName;
  LPSTR pMonitorName;
  LPSTR pDescription;
  DWORD fPortType;
  DWORD Reserved;
};
struct PORT_INFO_2W {
  LPWSTR pPortName;
  LPWSTR pMonitorName;
  LPWSTR pDescription;
  DWORD fPortType;
  DWORD Reserved;
};
static_assert(sizeof(PORT_INFO_1W) == 8 && sizeof(PORT_INFO_2W) == 32);

/// The ports of all monitors, at levels 1 and 2.
PLATFORM_API BOOL WINAPI EnumPortsA(LPSTR server, DWORD level, LPBYTE ports, DWORD size, LPDWORD needed,
                                    LPDWORD returned);

// Monitors with commands have their dialogs in a library of their own: it is loaded into the calling process, and its
// windows stand before the given one. TRUE also when the person has thought better of it.

/// Others are asked for their own AddPort. Without a window one with commands answers 50: nobody can name the port.
PLATFORM_API BOOL WINAPI AddPortA(LPSTR server, HWND window, LPSTR monitor);
PLATFORM_API BOOL WINAPI ConfigurePortA(LPSTR server, HWND window, LPSTR port);
PLATFORM_API BOOL WINAPI DeletePortA(LPSTR server, HWND window, LPSTR port);

/// A command for a monitor, on a handle opened for that. What the monitor answers stands in `status`: the call itself
/// only fails when it did not reach the monitor.
PLATFORM_API BOOL WINAPI XcvDataW(HANDLE handle, LPCWSTR command, LPBYTE input, DWORD inputSize,
                                  LPBYTE output, DWORD outputSize, LPDWORD outputNeeded, LPDWORD status);

struct MONITOR_INFO_2A {
  LPSTR pName;
  LPSTR pEnvironment;  // null, empty or "W32X86"
  LPSTR pDLLName;
};

/// Records a monitor (level 2) after its library has been loaded, by the spooler or, when that does not run, once by
/// the calling process. Administrators only; 3006 for one that is there.
PLATFORM_API BOOL WINAPI AddMonitorA(LPSTR server, DWORD level, LPBYTE monitor);
/// 3000 for one that is not there.
PLATFORM_API BOOL WINAPI DeleteMonitorA(LPSTR server, LPSTR environment, LPSTR monitor);
