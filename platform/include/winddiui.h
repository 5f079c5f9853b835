#pragma once
// The half of a printer's driver that programs see: a library with these exports, loaded into the process that prints
// or that looks after printers. The other half draws: see winddi.h.

#include "wingdi.h"

// ---- documents ------------------------------------------------------------------------------------------

constexpr int DOCUMENTEVENT_UNSUPPORTED = 0;
constexpr int DOCUMENTEVENT_SUCCESS = 1;
constexpr int DOCUMENTEVENT_FAILURE = -1;

struct DOCEVENT_CREATEDCPRE {
  LPWSTR pszDriver;
  LPWSTR pszDevice;
  DEVMODEW* pdm;  // the program's; may be null
  BOOL bIC;
};

// What happens to a device context, and what stands in `input`. Only the first and the third answer something: in
// `output` the address of the settings that hold for it. The driver gets that address back with the next event and
// frees them.

constexpr int DOCUMENTEVENT_CREATEDCPRE = 1;  // DOCEVENT_CREATEDCPRE
// DEVMODEW**; without a device context when there is none after all.
constexpr int DOCUMENTEVENT_CREATEDCPOST = 2;
constexpr int DOCUMENTEVENT_RESETDCPRE = 3;   // DEVMODEW**, the program's
constexpr int DOCUMENTEVENT_RESETDCPOST = 4;  // DEVMODEW**
constexpr int DOCUMENTEVENT_STARTDOC = 5;     // DOCINFOW**
constexpr int DOCUMENTEVENT_STARTPAGE = 6;
constexpr int DOCUMENTEVENT_ENDPAGE = 7;
constexpr int DOCUMENTEVENT_ENDDOC = 8;
constexpr int DOCUMENTEVENT_ABORTDOC = 9;
constexpr int DOCUMENTEVENT_DELETEDC = 10;

/// DrvDocumentEvent. Answers one of the first three.
using DrvDocumentEventFunction = int WINAPI(HANDLE printer, HDC dc, int event, ULONG inputSize, PVOID input,
                                            ULONG outputSize, PVOID output);

// ---- printers -------------------------------------------------------------------------------------------

constexpr int PRINTER_EVENT_ADD_CONNECTION = 1;
constexpr int PRINTER_EVENT_INITIALIZE = 3;  // a printer with this driver has been added
constexpr int PRINTER_EVENT_DELETE = 4;      // and goes
constexpr DWORD PRINTER_EVENT_FLAG_NO_UI = 1;

/// DrvPrinterEvent. A printer that is not accepted with TRUE is not added.
using DrvPrinterEventFunction = BOOL WINAPI(LPWSTR printer, int event, DWORD flags, LPARAM parameter);

constexpr DWORD DRIVER_EVENT_INITIALIZE = 1;  // the driver has been installed, perhaps again
/// DrvDriverEvent, with a DRIVER_INFO_ record of that level.
using DrvDriverEventFunction = BOOL WINAPI(DWORD event, DWORD level, LPBYTE driver, LPARAM parameter);

struct DRIVER_UPGRADE_INFO_1W {
  LPWSTR pPrinterName;
  LPWSTR pOldDriverDirectory;
};
/// DrvUpgradePrinter: a printer has this driver anew, at level 1.
using DrvUpgradePrinterFunction = BOOL WINAPI(DWORD level, LPBYTE upgrade);

// ---- settings -------------------------------------------------------------------------------------------

constexpr DWORD CDM_CONVERT = 1;         // from one driver's record to this one's
constexpr DWORD CDM_DRIVER_DEFAULT = 4;  // for the printer
/// DrvConvertDevMode: 122 and the size needed for a short buffer.
using DrvConvertDevModeFunction = BOOL WINAPI(LPWSTR printer, DEVMODEW* input, DEVMODEW* output, LONG* size,
                                              DWORD mode);

/// DrvDeviceCapabilities: see DeviceCapabilitiesW.
using DrvDeviceCapabilitiesFunction = DWORD WINAPI(HANDLE printer, LPWSTR name, WORD capability, PVOID output,
                                                   DEVMODEW* settings);

struct DOCUMENTPROPERTYHEADER {
  WORD cbSize;
  WORD Reserved;
  HANDLE hPrinter;
  LPWSTR pszPrinterName;
  DEVMODEW* pdmIn;
  DEVMODEW* pdmOut;
  DWORD cbOut;
  DWORD fMode;  // DM_UPDATE and so on, winspool.h
};
static_assert(sizeof(DOCUMENTPROPERTYHEADER) == 48);
struct PROPSHEETUI_INFO;
/// DrvDocumentPropertySheets: with a sheet it adds its pages there; without one it only changes the settings.
using DrvDocumentPropertySheetsFunction = LONG WINAPI(PROPSHEETUI_INFO* sheet, LPARAM header);

struct DEVICEPROPERTYHEADER {
  WORD cbSize;
  WORD Flags;  // DPS_
  HANDLE hPrinter;
  LPWSTR pszPrinterName;
};
static_assert(sizeof(DEVICEPROPERTYHEADER) == 24);
constexpr WORD DPS_NOPERMISSION = 1;  // the person may only look
/// DrvDevicePropertySheets: the same for what belongs to the printer itself.
using DrvDevicePropertySheetsFunction = LONG WINAPI(PROPSHEETUI_INFO* sheet, LPARAM header);

// What only who may print asks, and how a program's pages shall lie on the sheets.

struct DEVQUERYPRINT_INFO {
  WORD cbSize;
  WORD Level;
  HANDLE hPrinter;
  DEVMODEW* pDevMode;
  LPWSTR pszErrorStr;
  DWORD cchErrorStr;
  DWORD cchNeeded;
};

struct ATTRIBUTE_INFO_3 {
  DWORD dwJobNumberOfPagesPerSide;
  DWORD dwDrvNumberOfPagesPerSide;
  DWORD dwNupBorderFlags;
  DWORD dwJobPageOrderFlags;
  DWORD dwDrvPageOrderFlags;
  DWORD dwJobNumberOfCopies;
  DWORD dwDrvNumberOfCopies;
  DWORD dwColorOptimization;
  SHORT dmPrintQuality;
  SHORT dmYResolution;
};
constexpr DWORD BORDER_PRINT = 0;  // around each page of several on a sheet
constexpr DWORD NO_BORDER_PRINT = 1;
constexpr DWORD NORMAL_PRINT = 0;
constexpr DWORD REVERSE_PRINT = 1;
constexpr DWORD BOOKLET_PRINT = 2;
