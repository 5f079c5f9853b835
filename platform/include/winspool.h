#pragma once
// Printers, ports, jobs and print monitors. The program `spoolsv` keeps the documents, prints them and knows the
// ports; the registry lists printers and monitors below HKLM\SYSTEM\CurrentControlSet\Control\Print:
//
//   Printers\NAME    "Port"; "Monitor", the language monitor between spooler and port, if any; "Share Name"
//   Monitors\NAME    "Driver", its library
//
// Where these calls ask the spooler, they fail with 1722 when it does not run. They may be made from anywhere, also
// by a monitor inside a call of the spooler. Records that are read out have their texts behind them in the caller's
// buffer; a short buffer gets 122 and the size needed.

#include "winbase.h"

// ---- printers -------------------------------------------------------------------------------------------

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

/// Local printers at level 2, with printer, share and port name. Works without the spooler.
PLATFORM_API BOOL WINAPI EnumPrintersA(DWORD flags, LPSTR name, DWORD level, LPBYTE printers, DWORD size,
                                       LPDWORD needed, LPDWORD returned);

constexpr DWORD SERVER_ACCESS_ADMINISTER = 1;
constexpr DWORD PRINTER_ACCESS_USE = 8;

struct PRINTER_DEFAULTSA {
  LPSTR pDatatype;
  LPVOID pDevMode;
  DWORD DesiredAccess;
};
struct PRINTER_DEFAULTSW {
  LPWSTR pDatatype;
  LPVOID pDevMode;
  DWORD DesiredAccess;
};

/// A printer by its name; 1801 for an unknown one. Or a way to a monitor's own commands, for XcvDataW:
/// ",XcvMonitor NAME" or ",XcvPort NAME". The monitor learns the access that was asked for; all but
/// administrators get 5 for SERVER_ACCESS_ADMINISTER.
PLATFORM_API BOOL WINAPI OpenPrinterA(LPSTR name, LPHANDLE printer, PRINTER_DEFAULTSA* defaults);
PLATFORM_API BOOL WINAPI OpenPrinterW(LPWSTR name, LPHANDLE printer, PRINTER_DEFAULTSW* defaults);
PLATFORM_API BOOL WINAPI ClosePrinter(HANDLE printer);

// ---- jobs -----------------------------------------------------------------------------------------------

constexpr DWORD JOB_CONTROL_PAUSE = 1;
constexpr DWORD JOB_CONTROL_RESUME = 2;
constexpr DWORD JOB_CONTROL_CANCEL = 3;
constexpr DWORD JOB_CONTROL_RESTART = 4;
constexpr DWORD JOB_CONTROL_DELETE = 5;
constexpr DWORD JOB_CONTROL_SENT_TO_PRINTER = 6;
constexpr DWORD JOB_CONTROL_LAST_PAGE_EJECTED = 7;

constexpr DWORD JOB_STATUS_PAUSED = 0x1;
constexpr DWORD JOB_STATUS_ERROR = 0x2;
constexpr DWORD JOB_STATUS_DELETING = 0x4;
constexpr DWORD JOB_STATUS_SPOOLING = 0x8;
constexpr DWORD JOB_STATUS_PRINTING = 0x10;
constexpr DWORD JOB_STATUS_PRINTED = 0x80;
constexpr DWORD JOB_STATUS_DELETED = 0x100;
constexpr DWORD JOB_STATUS_COMPLETE = 0x1000;

struct JOB_INFO_1A {
  DWORD JobId;
  LPSTR pPrinterName;
  LPSTR pMachineName;
  LPSTR pUserName;
  LPSTR pDocument;
  LPSTR pDatatype;
  LPSTR pStatus;
  DWORD Status;
  DWORD Priority;
  DWORD Position;
  DWORD TotalPages;
  DWORD PagesPrinted;
  SYSTEMTIME Submitted;
};

/// `pStatus` says in a sentence why a document stands still; null for one that does not.
struct JOB_INFO_2A {
  DWORD JobId;
  LPSTR pPrinterName;
  LPSTR pMachineName;
  LPSTR pUserName;
  LPSTR pDocument;
  LPSTR pNotifyName;
  LPSTR pDatatype;
  LPSTR pPrintProcessor;
  LPSTR pParameters;
  LPSTR pDriverName;
  LPVOID pDevMode;
  LPSTR pStatus;
  LPVOID pSecurityDescriptor;
  DWORD Status;
  DWORD Priority;
  DWORD Position;
  DWORD StartTime;
  DWORD UntilTime;
  DWORD TotalPages;
  DWORD Size;
  SYSTEMTIME Submitted;
  DWORD Time;
  DWORD PagesPrinted;
};

/// So many of the printer's jobs from that place in its queue (0 is the first), at levels 1 and 2.
PLATFORM_API BOOL WINAPI EnumJobsA(HANDLE printer, DWORD first, DWORD count, DWORD level, LPBYTE jobs,
                                   DWORD size, LPDWORD needed, LPDWORD returned);
/// Level 2. 87 for a job that the printer does not have.
PLATFORM_API BOOL WINAPI GetJobA(HANDLE printer, DWORD job, DWORD level, LPBYTE record, DWORD size,
                                 LPDWORD needed);
/// Commands only: level 0, no record. A monitor says with "sent" that the document needs no second printing, and
/// with "last page ejected" that it is done.
PLATFORM_API BOOL WINAPI SetJobA(HANDLE printer, DWORD job, DWORD level, LPBYTE record, DWORD command);

// ---- print processors -----------------------------------------------------------------------------------

struct DATATYPES_INFO_1W {
  LPWSTR pName;
};

// ---- ports and monitors ---------------------------------------------------------------------------------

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
