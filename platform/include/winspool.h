#pragma once
// Printers and print monitors of this computer. Until a spooler runs they are what the registry lists under
// HKLM\SYSTEM\CurrentControlSet\Control\Print: a key for each printer ("Port", "Share Name") and each monitor
// ("Driver", its library).

#include "winbase.h"

constexpr DWORD PRINTER_ENUM_LOCAL = 2;

struct PRINTER_INFO_2A {
  LPSTR pServerName;
  LPSTR pPrinterName;
  LPSTR pShareName;
  LPSTR pPortName;
  LPSTR pDriverName;
  LPSTR pComment;
  LPSTR pLocation;
  LPVOID pDevMode;
  LPSTR pSepFile;
  LPSTR pPrintProcessor;
  LPSTR pDatatype;
  LPSTR pParameters;
  LPVOID pSecurityDescriptor;
  DWORD Attributes;
  DWORD Priority;
  DWORD DefaultPriority;
  DWORD StartTime;
  DWORD UntilTime;
  DWORD Status;
  DWORD cJobs;
  DWORD AveragePPM;
};

struct MONITOR_INFO_2A {
  LPSTR pName;
  LPSTR pEnvironment;  // null, empty or "W32X86"
  LPSTR pDLLName;
};

/// Local printers at level 2, with printer, share and port name; the texts lie in the buffer behind the
/// records. A short buffer gets 122 and the size needed.
PLATFORM_API BOOL WINAPI EnumPrintersA(DWORD flags, LPSTR name, DWORD level, LPBYTE printers, DWORD size,
                                       LPDWORD needed, LPDWORD returned);

/// Records a monitor (level 2) after its library has been loaded once, in the calling process.
/// Administrators only; 3006 for one that is there.
PLATFORM_API BOOL WINAPI AddMonitorA(LPSTR server, DWORD level, LPBYTE monitor);
/// 3000 for one that is not there.
PLATFORM_API BOOL WINAPI DeleteMonitorA(LPSTR server, LPSTR environment, LPSTR monitor);
