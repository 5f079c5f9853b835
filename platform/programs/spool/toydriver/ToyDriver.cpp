// A printer driver and its print processor for tests, in one library. C:\driver.out tells what they were asked:
//
//   driver Toy Driver   DrvDriverEvent      printer 3 P1   DrvPrinterEvent      document 5   DrvDocumentEvent
//
// A printer or a driver called "Refused" is not accepted. The print processor knows the type TOY, and RAW documents;
// lines tell it what to do, behind "QEMF" if the document begins so:
//
//   page TEXT      prints it             endless     writes until that is refused; C:\driver.out has the code
//   fail 13        gives up with that    crash       ends in the middle
//   copy C:\a.txt  prints what is in that file, or the code of why it cannot be read
//
// A document of another form goes to the printer as it is.

#include <winddiui.h>
#include <windows.h>
#include <winsplp.h>

#include <cstdlib>
#include <cstring>
#include <memory>
#include <string>
#include <vector>

namespace {

std::string narrow(const WCHAR* text) {
  return text ? std::string(text, text + std::char_traits<WCHAR>::length(text)) : std::string();
}

void tell(const std::string& line) {
  HANDLE file = CreateFileA("C:\\driver.out", GENERIC_WRITE, 0, nullptr, OPEN_ALWAYS, 0, nullptr);
  SetFilePointer(file, 0, nullptr, FILE_END);
  DWORD done;
  WriteFile(file, (line + '\n').data(), static_cast<DWORD>(line.size() + 1), &done, nullptr);
  CloseHandle(file);
}

struct Document {
  std::u16string port;
  DWORD job;
};

std::string readAll(LPWSTR name) {
  HANDLE printer;
  if (!OpenPrinterW(name, &printer, nullptr)) return "";
  std::string all, piece(1000, '\0');
  for (DWORD size; ReadPrinter(printer, piece.data(), static_cast<DWORD>(piece.size()), &size) && size;)
    all.append(piece, 0, size);
  ClosePrinter(printer);
  return all;
}

std::string contentOf(const std::string& path) {
  HANDLE file = CreateFileA(path.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr);
  if (file == INVALID_HANDLE_VALUE) return std::to_string(GetLastError());
  std::string text(100, '\0');
  DWORD size = 0;
  ReadFile(file, text.data(), static_cast<DWORD>(text.size()), &size, nullptr);
  CloseHandle(file);
  return text.substr(0, size);
}

/// Both answer a code.
DWORD write(HANDLE printer, std::string text) {
  DWORD done;
  return WritePrinter(printer, text.data(), static_cast<DWORD>(text.size()), &done) ? 0 : GetLastError();
}

DWORD obey(HANDLE printer, const std::string& line) {
  if (line.starts_with("page ")) {
    if (DWORD code = write(printer, line.substr(5))) return code;
    return EndPagePrinter(printer) ? 0 : GetLastError();
  }
  if (line.starts_with("copy ")) return write(printer, contentOf(line.substr(5)));
  if (line == "crash") _Exit(3);
  if (line != "endless") return static_cast<DWORD>(atoi(line.c_str() + std::strlen("fail ")));
  DWORD code;
  while (!(code = write(printer, "."))) Sleep(1);
  tell("refused " + std::to_string(code));
  return code;
}

DWORD play(HANDLE printer, std::string text) {
  if (text.starts_with("QEMF")) text.erase(0, 4);
  size_t at = 0;
  for (size_t end; (end = text.find('\n', at)) != text.npos; at = end + 1)
    if (DWORD code = obey(printer, text.substr(at, end - at))) return code;
  return at ? 0 : write(printer, text);
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD, LPVOID) {
  return DisableThreadLibraryCalls(module);
}

// ---- the driver ----

extern "C" {

__declspec(dllexport) BOOL WINAPI DrvDriverEvent(DWORD, DWORD, LPBYTE driver, LPARAM) {
  const std::string name = narrow(reinterpret_cast<DRIVER_INFO_2W*>(driver)->pName);
  tell("driver " + name);
  return name != "Refused";
}

__declspec(dllexport) BOOL WINAPI DrvPrinterEvent(LPWSTR printer, int event, DWORD, LPARAM) {
  tell("printer " + std::to_string(event) + ' ' + narrow(printer));
  if (narrow(printer) != "Refused") return TRUE;
  return SetLastError(ERROR_NOT_READY), FALSE;
}

__declspec(dllexport) BOOL WINAPI
    DrvConvertDevMode(LPWSTR, DEVMODEW*, DEVMODEW* settings, LONG* size, DWORD) {
  constexpr LONG kSize = sizeof *settings + 4;
  bool isShort = *size < kSize;
  *size = kSize;
  if (isShort) return SetLastError(ERROR_INSUFFICIENT_BUFFER), FALSE;
  settings->dmSize = sizeof *settings;
  settings->dmDriverExtra = 4;
  std::memcpy(settings + 1, "toy", 4);
  return TRUE;
}

__declspec(dllexport) int WINAPI DrvDocumentEvent(HANDLE, HDC, int event, ULONG, PVOID, ULONG, PVOID) {
  static int count = 0;  // only as long as the library stays
  return tell("document " + std::to_string(event)), ++count;
}

// ---- the print processor ----

__declspec(dllexport) BOOL WINAPI EnumPrintProcessorDatatypes(LPWSTR, LPWSTR, DWORD, LPBYTE buffer,
                                                              DWORD size, LPDWORD needed, LPDWORD count) {
  static WCHAR raw[] = u"RAW", toy[] = u"TOY";
  *needed = 2 * sizeof(DATATYPES_INFO_1W);
  if (size < *needed) return SetLastError(ERROR_INSUFFICIENT_BUFFER), FALSE;
  auto* types = reinterpret_cast<DATATYPES_INFO_1W*>(buffer);
  types[0].pName = raw;
  types[1].pName = toy;
  return *count = 2, TRUE;
}

__declspec(dllexport) HANDLE WINAPI OpenPrintProcessor(LPWSTR port, PRINTPROCESSOROPENDATA* data) {
  return new Document{port, data->JobId};
}

__declspec(dllexport) BOOL WINAPI PrintDocumentOnPrintProcessor(HANDLE handle, LPWSTR source) {
  auto& document = *static_cast<Document*>(handle);
  HANDLE printer;
  if (!OpenPrinterW(document.port.data(), &printer, nullptr)) return FALSE;
  JOB_INFO_1A pages{};
  pages.TotalPages = 2;
  SetJobA(printer, document.job, 1, reinterpret_cast<LPBYTE>(&pages), 0);
  DOC_INFO_1W information{};
  DWORD code = StartDocPrinterW(printer, 1, reinterpret_cast<LPBYTE>(&information)) ? 0 : GetLastError();
  if (!code) code = play(printer, readAll(source));
  code ? AbortPrinter(printer) : EndDocPrinter(printer);
  ClosePrinter(printer);
  return code ? SetLastError(code), FALSE : TRUE;
}

__declspec(dllexport) BOOL WINAPI ClosePrintProcessor(HANDLE handle) {
  delete static_cast<Document*>(handle);
  return TRUE;
}
}
