#pragma once
// What a print monitor offers to the spooler: a library with one of these exports, by the version of Windows:
//
//   InitializePrintMonitor2   a table, and a handle that comes back with every call
//   InitializePrintMonitor    a table alone; NT 4.0 prefers it when there are both
//
// The spooler calls from many threads at once, one for each port that prints, and holds no lock meanwhile: a monitor
// may call the functions of winspool.h from inside any of its own. Each function answers FALSE with the last error.

#include "winreg.h"
#include "winspool.h"

struct COMMTIMEOUTS;
struct BIDI_REQUEST_CONTAINER;
struct BIDI_RESPONSE_CONTAINER;

/// Both tables have these, for a port that is open.
///
/// pfnWritePort finds its count at 0. The spooler goes on after what was written even when the answer is FALSE, 10 s
/// later; but 1722 and 1726 mean that all of the document is lost, and it starts again.
///
/// pfnEndDocPort comes once for each document that was begun, also for a cancelled one. Whether it is printed, the
/// monitor alone says, with SetJobA: one without any mark stays in the queue, in error. But when the call leaves 1722
/// or 1726 as last error, that document starts again too.
using StartDocPortFunction = BOOL(WINAPI*)(HANDLE port, LPWSTR printer, DWORD job, DWORD level,
                                           LPBYTE document);
using TransferPortFunction = BOOL(WINAPI*)(HANDLE port, LPBYTE buffer, DWORD size, LPDWORD done);
using PortFunction = BOOL(WINAPI*)(HANDLE port);
using GetPrinterDataFromPortFunction = BOOL(WINAPI*)(HANDLE port, DWORD control, LPWSTR value, LPWSTR input,
                                                     DWORD inputSize, LPWSTR output, DWORD outputSize,
                                                     LPDWORD returned);
using SetPortTimeOutsFunction = BOOL(WINAPI*)(HANDLE port, COMMTIMEOUTS* timeOuts, DWORD reserved);

struct MONITOR2 {
  DWORD cbSize;  // on Windows 2000 without the last member
  BOOL(WINAPI* pfnEnumPorts)
  (HANDLE monitor, LPWSTR server, DWORD level, LPBYTE ports, DWORD size, LPDWORD needed, LPDWORD returned);
  BOOL(WINAPI* pfnOpenPort)(HANDLE monitor, LPWSTR port, LPHANDLE handle);
  /// Only of language monitors, which stand between the spooler and a port of another monitor.
  BOOL(WINAPI* pfnOpenPortEx)
  (HANDLE monitor, HANDLE portMonitor, LPWSTR port, LPWSTR printer, LPHANDLE handle,
   MONITOR2* portMonitorTable);
  StartDocPortFunction pfnStartDocPort;
  TransferPortFunction pfnWritePort;
  TransferPortFunction pfnReadPort;
  PortFunction pfnEndDocPort;
  PortFunction pfnClosePort;
  BOOL(WINAPI* pfnAddPort)(HANDLE monitor, LPWSTR server, HWND window, LPWSTR monitorName);
  BOOL(WINAPI* pfnAddPortEx)(HANDLE monitor, LPWSTR server, DWORD level, LPBYTE record, LPWSTR monitorName);
  BOOL(WINAPI* pfnConfigurePort)(HANDLE monitor, LPWSTR server, HWND window, LPWSTR port);
  BOOL(WINAPI* pfnDeletePort)(HANDLE monitor, LPWSTR server, HWND window, LPWSTR port);
  GetPrinterDataFromPortFunction pfnGetPrinterDataFromPort;
  SetPortTimeOutsFunction pfnSetPortTimeOuts;
  BOOL(WINAPI* pfnXcvOpenPort)(HANDLE monitor, LPCWSTR object, DWORD grantedAccess, LPHANDLE handle);
  /// Returns a code.
  DWORD(WINAPI* pfnXcvDataPort)
  (HANDLE handle, LPCWSTR command, LPBYTE input, DWORD inputSize, LPBYTE output, DWORD outputSize,
   LPDWORD outputNeeded);
  BOOL(WINAPI* pfnXcvClosePort)(HANDLE handle);
  void(WINAPI* pfnShutdown)(HANDLE monitor);
  DWORD(WINAPI* pfnSendRecvBidiDataFromPort)
  (HANDLE port, DWORD access, LPCWSTR action, BIDI_REQUEST_CONTAINER* request,
   BIDI_RESPONSE_CONTAINER** response);
};
static_assert(sizeof(MONITOR2) == 160);

struct MONITOR {
  BOOL(WINAPI* pfnEnumPorts)
  (LPWSTR server, DWORD level, LPBYTE ports, DWORD size, LPDWORD needed, LPDWORD returned);
  BOOL(WINAPI* pfnOpenPort)(LPWSTR port, LPHANDLE handle);
  BOOL(WINAPI* pfnOpenPortEx)(LPWSTR port, LPWSTR printer, LPHANDLE handle, MONITOR* portMonitor);
  StartDocPortFunction pfnStartDocPort;
  TransferPortFunction pfnWritePort;
  TransferPortFunction pfnReadPort;
  PortFunction pfnEndDocPort;
  PortFunction pfnClosePort;
  BOOL(WINAPI* pfnAddPort)(LPWSTR server, HWND window, LPWSTR monitorName);
  BOOL(WINAPI* pfnAddPortEx)(LPWSTR server, DWORD level, LPBYTE record, LPWSTR monitorName);
  BOOL(WINAPI* pfnConfigurePort)(LPWSTR server, HWND window, LPWSTR port);
  BOOL(WINAPI* pfnDeletePort)(LPWSTR server, HWND window, LPWSTR port);
  GetPrinterDataFromPortFunction pfnGetPrinterDataFromPort;
  SetPortTimeOutsFunction pfnSetPortTimeOuts;
};

struct MONITOREX {
  DWORD dwMonitorSize;  // of the table behind it
  MONITOR Monitor;
};
static_assert(sizeof(MONITOR) == 112);

struct MONITORINIT {
  DWORD cbSize;
  HANDLE hSpooler;
  HKEY hckRegistryRoot;
  LPVOID pMonitorReg;
  BOOL bLocal;
  LPCWSTR pszServerName;
};

/// What a monitor's user interface library offers: the one that its command "MonitorUI" names. The library's export
/// InitializePrintMonitorUI answers it, or null.
struct MONITORUI {
  DWORD dwMonitorUISize;
  BOOL(WINAPI* pfnAddPortUI)(LPCWSTR server, HWND window, LPCWSTR monitor, LPWSTR* port);
  BOOL(WINAPI* pfnConfigurePortUI)(LPCWSTR server, HWND window, LPCWSTR port);
  BOOL(WINAPI* pfnDeletePortUI)(LPCWSTR server, HWND window, LPCWSTR port);
};
static_assert(sizeof(MONITORUI) == 32);

using InitializePrintMonitor2Function = MONITOR2*(WINAPI*)(MONITORINIT* start, LPHANDLE monitor);
using InitializePrintMonitorFunction = MONITOREX*(WINAPI*)(LPWSTR registryRoot);
using InitializePrintMonitorUIFunction = MONITORUI*(WINAPI*)();

// ---- print processors -----------------------------------------------------------------------------------
//
// A library that prints documents of types which no printer understands. The registry lists it, and each document has
// it in a process of its own. It opens the document by the name that it is given, as a printer that can be read, and
// prints on "PRINTER,Port".

struct PRINTPROCESSOROPENDATA {
  DEVMODEW* pDevMode;
  LPWSTR pDatatype;
  LPWSTR pParameters;
  LPWSTR pDocumentName;
  DWORD JobId;
  LPWSTR pOutputFile;
  LPWSTR pPrinterName;
};

/// EnumPrintProcessorDatatypes, at level 1.
using EnumPrintProcessorDatatypesFunction = BOOL WINAPI(LPWSTR server, LPWSTR processor, DWORD level,
                                                        LPBYTE datatypes, DWORD size, LPDWORD needed,
                                                        LPDWORD returned);
/// OpenPrintProcessor, by the name to print on. Null when it fails.
using OpenPrintProcessorFunction = HANDLE WINAPI(LPWSTR printer, PRINTPROCESSOROPENDATA* document);
/// PrintDocumentOnPrintProcessor: returns when all of it is printed or has failed.
using PrintDocumentOnPrintProcessorFunction = BOOL WINAPI(HANDLE processor, LPWSTR document);
/// ControlPrintProcessor, with JOB_CONTROL_PAUSE, RESUME or CANCEL, from another thread. This spooler needs no such
/// thread: a held document waits in WritePrinter, and a cancelled one gets 63 there.
using ControlPrintProcessorFunction = BOOL WINAPI(HANDLE processor, DWORD command);
/// ClosePrintProcessor
using ClosePrintProcessorFunction = BOOL WINAPI(HANDLE processor);
