#pragma once
// Printer drivers: two libraries each, one that draws (winddi.h) and one that programs see (winddiui.h). The second one
// is loaded into the calling process for the calls below, never into the spooler.

#include "../winbase.h"
#include "../wingdi/printing.h"

struct DRIVER_INFO_2W {
  DWORD cVersion;
  LPWSTR pName;
  LPWSTR pEnvironment;
  LPWSTR pDriverPath;
  LPWSTR pDataFile;
  LPWSTR pConfigFile;  // the library for programs
};
struct DRIVER_INFO_3W {
  DWORD cVersion;
  LPWSTR pName;
  LPWSTR pEnvironment;
  LPWSTR pDriverPath;
  LPWSTR pDataFile;
  LPWSTR pConfigFile;
  LPWSTR pHelpFile;
  LPWSTR pDependentFiles;  // texts, and an empty one
  LPWSTR pMonitorName;
  LPWSTR pDefaultDataType;
};

/// Records a driver, whose files lie in the drivers' folder already, at level 2 or 3, and tells it; printers that have
/// it learn of the new one. At level 2 all files there that begin like the driver's belong to it. For administrators.
PLATFORM_API BOOL WINAPI AddPrinterDriverW(LPWSTR server, DWORD level, LPBYTE driver);
/// Of the printer's driver, with whole paths, at levels 2 and 3; 1797 when it has none.
PLATFORM_API BOOL WINAPI GetPrinterDriverW(HANDLE printer, LPWSTR environment, DWORD level, LPBYTE driver,
                                           DWORD size, LPDWORD needed);
/// The folder of all drivers, at level 1; each version's lie in a folder of its own there: "\3\".
PLATFORM_API BOOL WINAPI GetPrinterDriverDirectoryA(LPSTR server, LPSTR environment, DWORD level, LPBYTE path,
                                                    DWORD size, LPDWORD needed);
PLATFORM_API BOOL WINAPI GetPrinterDriverDirectoryW(LPWSTR server, LPWSTR environment, DWORD level,
                                                    LPBYTE path, DWORD size, LPDWORD needed);

/// What a print processor can print, by name.
struct DATATYPES_INFO_1W {
  LPWSTR pName;
};

constexpr DWORD DM_UPDATE = 1;
constexpr DWORD DM_COPY = 2;
constexpr DWORD DM_PROMPT = 4;
constexpr DWORD DM_MODIFY = 8;
constexpr DWORD DM_ADVANCED = 0x10;
constexpr DWORD DM_NOPERMISSION = 0x20;  // the person may only look
constexpr DWORD DM_OUT_BUFFER = DM_COPY;
constexpr DWORD DM_IN_PROMPT = DM_PROMPT;
constexpr DWORD DM_IN_BUFFER = DM_MODIFY;

/// The driver's settings for a document: the printer's, changed as `input` says, go to `output`. Without a mode it
/// answers how many bytes they have; else 1 (IDOK), or below 0 when it fails. With DM_PROMPT a person changes them,
/// too, and may answer 2 (IDCANCEL).
PLATFORM_API LONG WINAPI DocumentPropertiesW(HWND window, HANDLE printer, LPWSTR device, LPDEVMODEW output,
                                             LPDEVMODEW input, DWORD mode);

/// Shows what the driver says about the printer itself. FALSE when there is nothing to show.
PLATFORM_API BOOL WINAPI PrinterProperties(HWND window, HANDLE printer);

// What the printer can do. Without a word on sizes the answer is a number; where there is a list it is how many, and
// `output` gets them unless it is null.

constexpr WORD DC_FIELDS = 1;
constexpr WORD DC_PAPERS = 2;     // WORD each, DMPAPER_
constexpr WORD DC_PAPERSIZE = 3;  // POINT each, tenths of a millimetre
constexpr WORD DC_MINEXTENT = 4;
constexpr WORD DC_MAXEXTENT = 5;
constexpr WORD DC_BINS = 6;  // WORD each
constexpr WORD DC_DUPLEX = 7;
constexpr WORD DC_SIZE = 8;
constexpr WORD DC_EXTRA = 9;
constexpr WORD DC_VERSION = 10;
constexpr WORD DC_DRIVER = 11;
constexpr WORD DC_BINNAMES = 12;         // 24 characters each
constexpr WORD DC_ENUMRESOLUTIONS = 13;  // two LONG each
constexpr WORD DC_FILEDEPENDENCIES = 14;
constexpr WORD DC_TRUETYPE = 15;
constexpr WORD DC_PAPERNAMES = 16;  // 64 characters each
constexpr WORD DC_ORIENTATION = 17;
constexpr WORD DC_COPIES = 18;
constexpr WORD DC_COLLATE = 22;
constexpr WORD DC_MEDIAREADY = 29;
constexpr WORD DC_PRINTRATEPPM = 31;
constexpr WORD DC_COLORDEVICE = 32;

/// With these settings, or the printer's. -1 when it fails.
PLATFORM_API int WINAPI DeviceCapabilitiesW(LPCWSTR printer, LPCWSTR port, WORD capability, LPWSTR output,
                                            const DEVMODEW* settings);

/// What becomes of a program's device context, told to the driver: see DrvDocumentEvent. 0 without a driver.
PLATFORM_API int WINAPI DocumentEvent(HANDLE printer, HDC dc, int event, ULONG inputSize, PVOID input,
                                      ULONG outputSize, PVOID output);
