#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/PrintingCancelled.h"
#include "platform/spooler/narrow.h"

using namespace platform;

namespace {

/// What a document that goes into a file has instead of a job's id; no job has it.
constexpr DWORD kNoJob = 0x7FFFFFFF;

DWORD start(HANDLE handle, DWORD level, const std::string& document, const std::string& file,
            std::string datatype) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return 0;
  if (level != 1) return fail<DWORD>(ERROR_INVALID_LEVEL);
  if (printer->name.empty() || printer->read) return fail<DWORD>(ERROR_INVALID_HANDLE);
  if (datatype.empty()) datatype = printer->datatype;
  if (datatype.empty()) datatype = findPrinter(printer->name).datatype;
  std::lock_guard lock(printer->one);
  if (printer->document) return fail<DWORD>(ERROR_INVALID_PARAMETER);
  DWORD id = kNoJob;
  printer->document = !file.empty()     ? writeToFile(file)
                      : printer->isPort ? writeToPort(document, datatype, id)
                                        : writeToQueue(printer->name, document, datatype, id);
  return printer->document ? id : 0;
}

/// The document that is being written; null with the last error.
std::shared_ptr<WrittenDocument> documentOf(HANDLE handle, bool isOver = false) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return nullptr;
  std::lock_guard lock(printer->one);
  auto document = isOver ? std::move(printer->document) : printer->document;
  if (!document) SetLastError(ERROR_SPL_NO_STARTDOC);
  return document;
}

BOOL answer(DWORD code) {
  return code ? fail(code) : TRUE;
}

}  // namespace

DWORD WINAPI StartDocPrinterW(HANDLE printer, DWORD level, LPBYTE record) {
  auto* document = reinterpret_cast<const DOC_INFO_1W*>(record);
  if (!document) return fail<DWORD>(ERROR_INVALID_PARAMETER);
  return start(printer, level, narrow(document->pDocName), narrow(document->pOutputFile),
               narrow(document->pDatatype));
}

DWORD WINAPI StartDocPrinterA(HANDLE printer, DWORD level, LPBYTE record) {
  auto* document = reinterpret_cast<const DOC_INFO_1A*>(record);
  if (!document) return fail<DWORD>(ERROR_INVALID_PARAMETER);
  auto text = [](LPCSTR given) { return std::string(given ? given : ""); };
  return start(printer, level, text(document->pDocName), text(document->pOutputFile),
               text(document->pDatatype));
}

BOOL WINAPI StartPagePrinter(HANDLE printer) {
  auto document = documentOf(printer);
  return document && answer(document->code());
}

BOOL WINAPI WritePrinter(HANDLE printer, LPVOID data, DWORD size, LPDWORD written) {
  if (!written || (size && !data)) return fail(ERROR_INVALID_PARAMETER);
  *written = 0;
  auto document = documentOf(printer);
  if (!document) return FALSE;
  if (DWORD code = document->write({static_cast<const char*>(data), size})) return fail(code);
  *written = size;
  return TRUE;
}

BOOL WINAPI EndPagePrinter(HANDLE printer) {
  auto document = documentOf(printer);
  return document && answer(document->endPage());
}

BOOL WINAPI EndDocPrinter(HANDLE printer) {
  auto document = documentOf(printer, true);
  return document && answer(document->end());
}

BOOL WINAPI AbortPrinter(HANDLE printer) {
  return documentOf(printer, true) != nullptr;
}

bool platform::isPrintingCancelled(HANDLE handle) {
  auto printer = std::dynamic_pointer_cast<OpenedPrinter>(findObject(handle));
  if (!printer) return false;
  std::lock_guard lock(printer->one);
  return printer->document && printer->document->code();
}

BOOL WINAPI ReadPrinter(HANDLE handle, LPVOID data, DWORD size, LPDWORD read) {
  constexpr DWORD kMost = kLongestPiece;
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  if (!printer->read) return fail(ERROR_INVALID_HANDLE);
  if (!read || (size && !data)) return fail(ERROR_INVALID_PARAMETER);
  std::lock_guard lock(printer->one);
  std::string bytes;
  for (*read = 0; *read < size;) {
    if (DWORD code = printer->read(printer->place, std::min(size - *read, kMost), bytes)) return fail(code);
    if (bytes.empty()) break;
    bytes.copy(static_cast<char*>(data) + *read, bytes.size());
    *read += static_cast<DWORD>(bytes.size());
    printer->place += bytes.size();
  }
  return TRUE;
}

BOOL WINAPI SeekPrinter(HANDLE handle, LARGE_INTEGER distance, PLARGE_INTEGER place, DWORD origin,
                        BOOL isForWriting) {
  auto printer = find<OpenedPrinter>(handle);
  if (!printer) return FALSE;
  if (!printer->read) return fail(ERROR_INVALID_HANDLE);
  if (isForWriting || origin > FILE_END) return fail(ERROR_INVALID_PARAMETER);
  std::lock_guard lock(printer->one);
  const uint64_t kOrigins[] = {0, printer->place, printer->size};
  uint64_t wanted = kOrigins[origin] + static_cast<uint64_t>(distance.QuadPart);
  // Less than nothing has its highest bit.
  if (static_cast<LONGLONG>(wanted) < 0) return fail(ERROR_NEGATIVE_SEEK);
  printer->place = wanted;
  if (place) place->QuadPart = static_cast<LONGLONG>(wanted);
  return TRUE;
}
