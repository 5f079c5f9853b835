// What the spooler and the graphics system call, in the process of the program that prints or adds a printer.

#include <winddiui.h>

#include <cstring>

#include "framework/base/Exception.h"
#include "ui/driver/DocumentEvents.h"
#include "ui/driver/PrinterEvents.h"

using namespace kiv;

namespace {

template <class Record>
Record inputOf(ULONG size, const void* input) {
  if (!input || size < sizeof(Record))
    throw Win32Exception("inputOf(): no input", ERROR_INVALID_DATA, SourcePlace::here());
  Record record;
  std::memcpy(&record, input, sizeof record);
  return record;
}

/// The settings go out to the system, and come back with the next event.
void handOut(std::unique_ptr<DriverDevMode> settings, ULONG size, void* output) {
  DEVMODEW* address = &settings->general;
  if (!output || size < sizeof address)
    throw Win32Exception("handOut(): no output", ERROR_INVALID_DATA, SourcePlace::here());
  std::memcpy(output, &address, sizeof address);
  static_cast<void>(settings.release());
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" {

__declspec(dllexport) int WINAPI DrvDocumentEvent(HANDLE printer, HDC dc, int event, ULONG inputSize,
                                                  PVOID input, ULONG outputSize, PVOID output) {
  int answer = DOCUMENTEVENT_SUCCESS;
  const int code = guard([&] {
    switch (event) {
      case DOCUMENTEVENT_CREATEDCPRE:
        handOut(makeSettings(printer, inputOf<DOCEVENT_CREATEDCPRE>(inputSize, input).pdm), outputSize,
                output);
        break;
      case DOCUMENTEVENT_RESETDCPRE:
        handOut(makeSettings(printer, inputOf<DEVMODEW*>(inputSize, input)), outputSize, output);
        break;
      case DOCUMENTEVENT_CREATEDCPOST:
      case DOCUMENTEVENT_RESETDCPOST: {
        const std::unique_ptr<DriverDevMode> settings(
            reinterpret_cast<DriverDevMode*>(inputOf<DEVMODEW*>(inputSize, input)));
        if (dc) sendFontNames(dc);
        break;
      }
      default:
        answer = DOCUMENTEVENT_UNSUPPORTED;
    }
  });
  if (code == ERROR_SUCCESS) return answer;
  SetLastError(ERROR_INVALID_DATA);
  return DOCUMENTEVENT_FAILURE;
}

__declspec(dllexport) BOOL WINAPI DrvPrinterEvent(LPWSTR name, int event, DWORD, LPARAM) {
  if (event == PRINTER_EVENT_ADD_CONNECTION || event == PRINTER_EVENT_DELETE) return TRUE;
  if (event != PRINTER_EVENT_INITIALIZE) return FALSE;
  const int code = guard([&] { installPrinter(name); });
  if (code == ERROR_SUCCESS) return TRUE;
  SetLastError(static_cast<DWORD>(code));
  return FALSE;
}

}  // extern "C"
