#pragma once
// The queue, and how far each document is.

#include "../winbase.h"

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
/// At level 0 a command, without a record. At level 1 only TotalPages counts: a print processor says so how many pages
/// it is going to print, copies and blank ones too. A monitor says with "sent" that the document needs no second
/// printing, and with "last page ejected" that it is done.
PLATFORM_API BOOL WINAPI SetJobA(HANDLE printer, DWORD job, DWORD level, LPBYTE record, DWORD command);
