// What the spooler, the graphics system and programs call, each in the process that prints or looks after printers.
// Only DrvDocumentEvent also runs where journals are printed.
//
//   Capabilities       what a printer can do
//   DocumentEvents     a device context begins: its settings
//   DocumentStages     what the driver learns while the document is drawn
//   PrinterEvents      a printer comes or goes; setup/ has the steps
//   sheets/            the windows
//   strings/           texts, dialogs and pictures, in a library of their own

#include <winddiui.h>

#include <cstring>

#include "driver/settings/ConvertDevMode.h"
#include "framework/base/Exception.h"
#include "ui/driver/Capabilities.h"
#include "ui/driver/DocumentEvents.h"
#include "ui/driver/DocumentStages.h"
#include "ui/driver/JobAttributes.h"
#include "ui/driver/OpenPrinter.h"
#include "ui/driver/PrinterEvents.h"
#include "ui/driver/StringLibrary.h"
#include "ui/driver/setup/UsageFile.h"
#include "ui/driver/sheets/Sheets.h"
#include "ui/util/registry/CSpy.h"

using namespace kiv;

namespace {

BOOL refuse(DWORD code) {
  SetLastError(code);
  return FALSE;
}

/// Runs the work, whose result is the answer; FALSE with the code of what it raised.
template <class Work>
BOOL answer(Work work) {
  BOOL result = FALSE;
  const int code = guard([&] { result = work(); });
  return code == ERROR_SUCCESS ? result : refuse(static_cast<DWORD>(code));
}

template <class Record>
Record inputOf(ULONG size, const void* input) {
  if (!input || size < sizeof(Record))
    throw Win32Exception("inputOf(): no input", ERROR_INVALID_DATA, SourcePlace::here());
  Record record;
  std::memcpy(&record, input, sizeof record);
  return record;
}

/// The settings go out to the system, and come back with the next event. Nothing goes out when they cannot be made.
void handOut(HANDLE printer, const DEVMODEW* wishes, ULONG size, void* output) {
  DEVMODEW* address = nullptr;
  if (!output || size < sizeof address)
    throw Win32Exception("handOut(): no output", ERROR_INVALID_DATA, SourcePlace::here());
  std::memcpy(output, &address, sizeof address);
  address = &makeSettings(printer, wishes).release()->general;
  std::memcpy(output, &address, sizeof address);
}

void takeBack(HDC dc, DEVMODEW* handedOut) {
  const std::unique_ptr<DriverDevMode> settings(reinterpret_cast<DriverDevMode*>(handedOut));
  if (!dc || !settings) return;
  rememberContext(dc, *settings);
  sendFontNames(dc);
}

/// A program's own settings when they are this driver's, else the printer's.
DriverDevMode settingsOf(HANDLE printer, const DEVMODEW* given) {
  if (given && IsDriverDevMode(*given)) return *reinterpret_cast<const DriverDevMode*>(given);
  return GetPrinterDevMode(PrinterInfo(printer));
}

}  // namespace

extern "C" {

/// What the library begins and ends with, by the name that older systems call.
__declspec(dllexport) BOOL WINAPI DllInitialize(HINSTANCE, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_ATTACH) return StringLibrary::load();
  if (reason == DLL_PROCESS_DETACH) StringLibrary::unload();
  return TRUE;
}

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID reserved) {
  return DllInitialize(module, reason, reserved);
}

// ---- documents ------------------------------------------------------------------------------------------

__declspec(dllexport) int WINAPI DrvDocumentEvent(HANDLE printer, HDC dc, int event, ULONG inputSize,
                                                  PVOID input, ULONG outputSize, PVOID output) {
  int result = DOCUMENTEVENT_SUCCESS;
  const int code = guard([&] {
    static CSpy spy;
    spy.trace("UI:EVENT:DrvDocumentEvent --entry esc = %d [0x%08X]", event, static_cast<unsigned>(event));
    switch (event) {
      case DOCUMENTEVENT_CREATEDCPRE:
        handOut(printer, inputOf<DOCEVENT_CREATEDCPRE>(inputSize, input).pdm, outputSize, output);
        break;
      case DOCUMENTEVENT_RESETDCPRE:
        handOut(printer, inputOf<DEVMODEW*>(inputSize, input), outputSize, output);
        break;
      case DOCUMENTEVENT_CREATEDCPOST:
      case DOCUMENTEVENT_RESETDCPOST:
        takeBack(dc, inputOf<DEVMODEW*>(inputSize, input));
        break;
      case DOCUMENTEVENT_STARTDOC: {
        const auto* document = inputOf<const DOCINFOW*>(inputSize, input);
        startDocument(printer, dc, document ? document->lpszOutput : nullptr);
        break;
      }
      case DOCUMENTEVENT_STARTPAGE:
        startPage(printer, dc);
        break;
      case DOCUMENTEVENT_ENDDOC:
        endDocument(printer, dc);
        break;
      case DOCUMENTEVENT_DELETEDC:
        forgetContext(dc);
        [[fallthrough]];
      default:
        result = DOCUMENTEVENT_UNSUPPORTED;
    }
  });
  if (code == ERROR_SUCCESS) return result;
  SetLastError(ERROR_INVALID_DATA);
  return DOCUMENTEVENT_FAILURE;
}

__declspec(dllexport) BOOL WINAPI DevQueryPrintEx(DEVQUERYPRINT_INFO*) {
  return TRUE;
}

__declspec(dllexport) BOOL WINAPI
    DrvQueryJobAttributes(HANDLE printer, DEVMODEW* settings, DWORD level, LPBYTE attributes) {
  if (level != 3 || !attributes) return FALSE;
  return answer([&] {
    const ATTRIBUTE_INFO_3 found = getJobAttributes(settingsOf(printer, settings));
    std::memcpy(attributes, &found, sizeof found);
    return TRUE;
  });
}

// ---- settings -------------------------------------------------------------------------------------------

__declspec(dllexport) DWORD WINAPI
    DrvDeviceCapabilities(HANDLE printer, LPWSTR, WORD capability, PVOID output, DEVMODEW* settings) {
  constexpr WORD kVersion = 10;
  if (capability == kVersion) return DriverDevMode::kSpecVersion;
  DWORD found = 0;
  const int code = guard([&] { found = getCapability(settingsOf(printer, settings), capability, output); });
  return code == ERROR_SUCCESS ? found : 0xFFFFFFFF;
}

__declspec(dllexport) BOOL WINAPI
    DrvConvertDevMode(LPWSTR printer, DEVMODEW* input, DEVMODEW* output, LONG* size, DWORD mode) {
  if (!size) return refuse(ERROR_INVALID_PARAMETER);
  if (mode == CDM_CONVERT) {
    if (!input || !output || *size < output->dmSize + output->dmDriverExtra ||
        ConvertDevMode(*input, *output) <= 0)
      return refuse(ERROR_INVALID_PARAMETER);
    *size = output->dmSize + output->dmDriverExtra;
    return TRUE;
  }
  if (mode != CDM_DRIVER_DEFAULT) return FALSE;
  const bool hasRoom = output && *size >= LONG{sizeof(DriverDevMode)};
  *size = sizeof(DriverDevMode);
  if (!hasRoom) return refuse(ERROR_INSUFFICIENT_BUFFER);
  return answer([&] {
    const OpenPrinter opened(printer);
    const int code = guard([&] {
      const DriverDevMode record = GetPrinterDevMode(PrinterInfo(opened));
      std::memcpy(output, &record, sizeof record);
    });
    return code == ERROR_SUCCESS ? TRUE : refuse(ERROR_INVALID_DATA);
  });
}

__declspec(dllexport) LONG WINAPI DrvDocumentPropertySheets(PROPSHEETUI_INFO* sheet, LPARAM parameter) {
  LONG result = -1;
  guard([&] { result = serveDocumentSheet(sheet, parameter); });
  return result;
}

__declspec(dllexport) LONG WINAPI DrvDevicePropertySheets(PROPSHEETUI_INFO* sheet, LPARAM parameter) {
  LONG result = -1;
  guard([&] { result = serveDeviceSheet(sheet, parameter); });
  return result;
}

/// 1 after OK, 2 after Cancel.
__declspec(dllexport) LONG WINAPI DrvDocumentProperties(HWND window, HANDLE printer, LPWSTR name,
                                                        DEVMODEW* output, DEVMODEW* input, DWORD mode) {
  constexpr DWORD kPrompt = 4;
  DOCUMENTPROPERTYHEADER header{sizeof header, 0, printer, name, input, output, 0, mode};
  if (!mode || !output) return sizeof(DriverDevMode);
  const auto parameter = reinterpret_cast<LPARAM>(&header);
  const LONG result = mode & kPrompt ? showSheet(window, DrvDocumentPropertySheets, parameter)
                                     : DrvDocumentPropertySheets(nullptr, parameter);
  return result > 0 ? 1 : result == 0 ? 2 : result;
}

__declspec(dllexport) LONG WINAPI DrvAdvancedDocumentProperties(HWND window, HANDLE printer, LPWSTR name,
                                                                DEVMODEW* output, DEVMODEW* input) {
  constexpr DWORD kCopyPromptAdvanced = 22;
  if (!output) return sizeof(DriverDevMode);
  return DrvDocumentProperties(window, printer, name, output, input, kCopyPromptAdvanced) == 1;
}

__declspec(dllexport) BOOL WINAPI PrinterProperties(HWND window, HANDLE printer) {
  return answer([&] {
    PrinterInfo info(printer);
    DEVICEPROPERTYHEADER header{sizeof header, 0, printer, info->pPrinterName};
    if (!mayWritePrinterData(printer)) header.Flags |= DPS_NOPERMISSION;
    return showSheet(window, DrvDevicePropertySheets, reinterpret_cast<LPARAM>(&header)) >= 0;
  });
}

// ---- printers and drivers -------------------------------------------------------------------------------

__declspec(dllexport) BOOL WINAPI DrvPrinterEvent(LPWSTR name, int event, DWORD flags, LPARAM) {
  return answer([&]() -> BOOL {
    const OpenPrinter printer(name);
    switch (event) {
      case PRINTER_EVENT_ADD_CONNECTION:
        return TRUE;
      case PRINTER_EVENT_INITIALIZE:
        installPrinter(printer, !(flags & PRINTER_EVENT_FLAG_NO_UI));
        return TRUE;
      case PRINTER_EVENT_DELETE:
        forgetPrinter();
        return TRUE;
      default:
        return FALSE;
    }
  });
}

__declspec(dllexport) BOOL WINAPI DrvUpgradePrinter(DWORD level, LPBYTE upgrade) {
  const auto* info = reinterpret_cast<const DRIVER_UPGRADE_INFO_1W*>(upgrade);
  if (level != 1 || !info) return refuse(ERROR_INVALID_PARAMETER);
  return answer([&] {
    const OpenPrinter printer(info->pPrinterName);
    GetPrinterDevMode(PrinterInfo(printer));
    return TRUE;
  });
}

__declspec(dllexport) BOOL WINAPI DrvDriverEvent(DWORD event, DWORD level, LPBYTE driver, LPARAM) {
  if (event != DRIVER_EVENT_INITIALIZE) return TRUE;
  if (!level || !driver) return refuse(ERROR_INVALID_PARAMETER);
  return answer([&] {
    const std::string name = getDriverName(level, driver);
    guard([&] { countInstallation(name); });  // without counts it is a driver, too
    return TRUE;
  });
}

}  // extern "C"
