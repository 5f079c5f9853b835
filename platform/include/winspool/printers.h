#pragma once
// Printers: what is known of each, and the way to open one.

#include "../winbase.h"
#include "../wingdi/printing.h"

constexpr DWORD PRINTER_ENUM_LOCAL = 2;

constexpr DWORD PRINTER_ATTRIBUTE_QUEUED = 0x1;
constexpr DWORD PRINTER_ATTRIBUTE_SHARED = 0x8;
constexpr DWORD PRINTER_ATTRIBUTE_LOCAL = 0x40;
constexpr DWORD PRINTER_ATTRIBUTE_WORK_OFFLINE = 0x400;
constexpr DWORD PRINTER_ATTRIBUTE_ENABLE_BIDI = 0x800;
constexpr DWORD PRINTER_ATTRIBUTE_RAW_ONLY = 0x1000;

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
struct PRINTER_INFO_2W {
  LPWSTR pServerName;
  LPWSTR pPrinterName;
  LPWSTR pShareName;
  LPWSTR pPortName;
  LPWSTR pDriverName;
  LPWSTR pComment;
  LPWSTR pLocation;
  LPDEVMODEW pDevMode;
  LPWSTR pSepFile;
  LPWSTR pPrintProcessor;
  LPWSTR pDatatype;
  LPWSTR pParameters;
  LPVOID pSecurityDescriptor;
  DWORD Attributes;  // PRINTER_ATTRIBUTE_
  DWORD Priority;
  DWORD DefaultPriority;
  DWORD StartTime;
  DWORD UntilTime;
  DWORD Status;
  DWORD cJobs;
  DWORD AveragePPM;
};
struct PRINTER_INFO_4W {
  LPWSTR pPrinterName;
  LPWSTR pServerName;
  DWORD Attributes;
};
/// Level 7: whether the printer is listed in a directory of the network. There is none here.
struct PRINTER_INFO_7W {
  LPWSTR pszObjectGUID;
  DWORD dwAction;
};
constexpr DWORD DSPRINT_UPDATE = 2;
/// Levels 8, the printer's own settings, and 9, those of this user.
struct PRINTER_INFO_8W {
  LPDEVMODEW pDevMode;
};
using PRINTER_INFO_9W = PRINTER_INFO_8W;

/// Local printers at level 2. Works without the spooler.
PLATFORM_API BOOL WINAPI EnumPrintersA(DWORD flags, LPSTR name, DWORD level, LPBYTE printers, DWORD size,
                                       LPDWORD needed, LPDWORD returned);

constexpr DWORD SERVER_ACCESS_ADMINISTER = 1;
constexpr DWORD PRINTER_ACCESS_ADMINISTER = 4;
constexpr DWORD PRINTER_ACCESS_USE = 8;
constexpr DWORD PRINTER_ALL_ACCESS = 0xF000C;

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

/// What a handle is for, by the name that it was opened with:
///
///   PRINTER               that printer; 1801 for an unknown one
///   PRINTER,Job 7         to read a document, for its owner and administrators
///   PRINTER,Port          the same printer, but what is written goes to the paper at once: for the print processor
///                         that has its turn there, and nobody else
///   ,XcvMonitor NAME      a monitor's own commands, for XcvDataW; the monitor learns the access that was asked for.
///   ,XcvPort NAME         All but administrators get 5 for SERVER_ACCESS_ADMINISTER.
///
/// All but administrators get 5 for PRINTER_ACCESS_ADMINISTER.
PLATFORM_API BOOL WINAPI OpenPrinterA(LPSTR name, LPHANDLE printer, PRINTER_DEFAULTSA* defaults);
PLATFORM_API BOOL WINAPI OpenPrinterW(LPWSTR name, LPHANDLE printer, PRINTER_DEFAULTSW* defaults);
PLATFORM_API BOOL WINAPI ClosePrinter(HANDLE printer);

/// Levels 2, 4, 8 and 9. The settings are this user's if he has some, else the printer's, else null.
PLATFORM_API BOOL WINAPI GetPrinterW(HANDLE printer, DWORD level, LPBYTE record, DWORD size, LPDWORD needed);
/// Level 2 sets names, port, driver, print processor, datatype, attributes and, unless null, the settings; the printer
/// keeps its name. Levels 7, 8 and 9 as their records say. `command` is 0. For administrators, but for level 9.
PLATFORM_API BOOL WINAPI SetPrinterW(HANDLE printer, DWORD level, LPBYTE record, DWORD command);

/// A new printer, by a record of level 2, which names a port and may name a driver. The driver prepares it and may
/// refuse it: then there is none. Null when it fails. For administrators; 1802 for a name that is taken.
PLATFORM_API HANDLE WINAPI AddPrinterW(LPWSTR server, DWORD level, LPBYTE printer);
PLATFORM_API BOOL WINAPI DeletePrinter(HANDLE printer);

/// This user's. Null chooses the first printer there is.
PLATFORM_API BOOL WINAPI SetDefaultPrinterW(LPCWSTR printer);
/// `size` is in characters, with the end; 2 when there is none.
PLATFORM_API BOOL WINAPI GetDefaultPrinterW(LPWSTR printer, LPDWORD size);

// Values that belong to the printer, for its driver and the programs around it. They answer a code: 2 for a missing
// one, 234 and the size needed for a short buffer. Administrators may set them. Keys divide them; the calls without one
// mean "PrinterDriverData".

PLATFORM_API DWORD WINAPI GetPrinterDataA(HANDLE printer, LPSTR name, LPDWORD type, LPBYTE data, DWORD size,
                                          LPDWORD needed);
PLATFORM_API DWORD WINAPI GetPrinterDataW(HANDLE printer, LPWSTR name, LPDWORD type, LPBYTE data, DWORD size,
                                          LPDWORD needed);
PLATFORM_API DWORD WINAPI GetPrinterDataExA(HANDLE printer, LPCSTR key, LPCSTR name, LPDWORD type,
                                            LPBYTE data, DWORD size, LPDWORD needed);
PLATFORM_API DWORD WINAPI GetPrinterDataExW(HANDLE printer, LPCWSTR key, LPCWSTR name, LPDWORD type,
                                            LPBYTE data, DWORD size, LPDWORD needed);
PLATFORM_API DWORD WINAPI SetPrinterDataA(HANDLE printer, LPSTR name, DWORD type, LPBYTE data, DWORD size);
PLATFORM_API DWORD WINAPI SetPrinterDataW(HANDLE printer, LPWSTR name, DWORD type, LPBYTE data, DWORD size);
PLATFORM_API DWORD WINAPI SetPrinterDataExA(HANDLE printer, LPCSTR key, LPCSTR name, DWORD type, LPBYTE data,
                                            DWORD size);
PLATFORM_API DWORD WINAPI SetPrinterDataExW(HANDLE printer, LPCWSTR key, LPCWSTR name, DWORD type,
                                            LPBYTE data, DWORD size);
