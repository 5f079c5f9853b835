// vr__qemf.dll, the print processor: plays the journals that the graphics driver has written in place of pages.

#include <windows.h>
#include <winsplp.h>

#include <memory>

#include "framework/base/Exception.h"
#include "outside/qemf/PrintJob.h"

using namespace kiv;

namespace {

constexpr std::u16string_view kDatatypes[] = {u"RAW", u"QEMF"};

std::u16string textOf(LPCWSTR text) {
  return text ? text : u"";
}

template <class Work>
BOOL answer(Work work) {
  const int code = guard(work);
  if (code != ERROR_SUCCESS) SetLastError(static_cast<DWORD>(code));
  return code == ERROR_SUCCESS;
}

PrintJob& jobOf(HANDLE processor) {
  return *static_cast<PrintJob*>(processor);
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" {

__declspec(dllexport) BOOL WINAPI EnumPrintProcessorDatatypes(LPWSTR, LPWSTR, DWORD level, LPBYTE datatypes,
                                                              DWORD size, LPDWORD needed, LPDWORD returned) {
  return answer([&]() -> int {
    if (level != 1) return ERROR_INVALID_LEVEL;
    if (!needed || !returned) return ERROR_INVALID_PARAMETER;
    *returned = 0;
    constexpr DWORD kRecords = sizeof(DATATYPES_INFO_1W) * std::size(kDatatypes);
    *needed = kRecords;
    for (std::u16string_view datatype : kDatatypes)
      *needed += static_cast<DWORD>((datatype.size() + 1) * sizeof(WCHAR));
    if (size < *needed || !datatypes) return ERROR_INSUFFICIENT_BUFFER;
    auto* text = reinterpret_cast<LPWSTR>(datatypes + kRecords);
    for (std::u16string_view datatype : kDatatypes) {
      reinterpret_cast<DATATYPES_INFO_1W*>(datatypes)[(*returned)++].pName = text;
      text = std::ranges::copy(datatype, text).out;
      *text++ = 0;
    }
    return ERROR_SUCCESS;
  });
}

__declspec(dllexport) HANDLE WINAPI OpenPrintProcessor(LPWSTR printer, PRINTPROCESSOROPENDATA* document) {
  std::unique_ptr<PrintJob> job;
  answer([&]() -> int {
    if (!printer || !document) return ERROR_INVALID_PARAMETER;
    job = std::make_unique<PrintJob>(document->JobId, printer, textOf(document->pDocumentName),
                                     textOf(document->pDatatype));
    return ERROR_SUCCESS;
  });
  return job.release();
}

__declspec(dllexport) BOOL WINAPI PrintDocumentOnPrintProcessor(HANDLE processor, LPWSTR document) {
  return answer([&]() -> int {
    if (!processor || !document) return ERROR_INVALID_PARAMETER;
    try {
      jobOf(processor).print(document);
    } catch (const journal::Reader::Damaged&) {
      return ERROR_INVALID_DATA;
    }
    return ERROR_SUCCESS;
  });
}

__declspec(dllexport) BOOL WINAPI ControlPrintProcessor(HANDLE processor, DWORD command) {
  return answer([&]() -> int {
    if (!processor) return ERROR_INVALID_HANDLE;
    switch (command) {
      case JOB_CONTROL_PAUSE:
        jobOf(processor).pause();
        break;
      case JOB_CONTROL_RESUME:
        jobOf(processor).resume();
        break;
      case JOB_CONTROL_CANCEL:
        jobOf(processor).cancel();
        break;
      default:
        return ERROR_INVALID_PARAMETER;
    }
    return ERROR_SUCCESS;
  });
}

__declspec(dllexport) BOOL WINAPI ClosePrintProcessor(HANDLE processor) {
  const std::unique_ptr<PrintJob> job(static_cast<PrintJob*>(processor));
  return job != nullptr;
}

}  // extern "C"
