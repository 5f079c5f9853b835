#include <cstring>

#include "platform/base/Root.h"
#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/Records.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

bool isOwnName(std::string_view server) {
  char own[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD size = sizeof own;
  server.remove_prefix(std::min(server.find_first_not_of('\\'), server.size()));
  return server.empty() ||
         (GetComputerNameA(own, &size) && foldCase(server) == foldCase(std::string_view(own)));
}

// "\\SERVER\,XcvMonitor NAME"; the server's part may be missing.
BOOL openXcv(const std::string& name, size_t comma, DWORD access, LPHANDLE result) {
  size_t server = comma > 0 && name[comma - 1] == '\\' ? comma - 1 : comma;
  if (!isOwnName(std::string_view(name).substr(0, server))) return fail(RPC_S_SERVER_UNAVAILABLE);
  auto printer = std::make_shared<OpenedPrinter>();
  printer->xcv.emplace(SpoolerRequest::kXcv, std::string_view(name).substr(comma + 1), access);
  if (DWORD code = printer->xcv->code()) return fail(code);
  *result = publish(std::move(printer));
  return *result != nullptr;
}

BOOL open(const std::string& name, DWORD access, LPHANDLE result) {
  if (!result) return fail(ERROR_INVALID_PARAMETER);
  *result = nullptr;
  size_t comma = name.find(",Xcv");
  if (comma != name.npos) return openXcv(name, comma, access, result);
  auto printer = std::make_shared<OpenedPrinter>();
  // No name is the computer itself.
  if (!name.empty() && (printer->name = findPrinter(name).name).empty())
    return fail(ERROR_INVALID_PRINTER_NAME);
  *result = publish(std::move(printer));
  return *result != nullptr;
}

}  // namespace

BOOL WINAPI OpenPrinterA(LPSTR name, LPHANDLE printer, PRINTER_DEFAULTSA* defaults) {
  return open(name ? name : "", defaults ? defaults->DesiredAccess : 0, printer);
}

BOOL WINAPI OpenPrinterW(LPWSTR name, LPHANDLE printer, PRINTER_DEFAULTSW* defaults) {
  return open(name ? fromUtf16(name) : "", defaults ? defaults->DesiredAccess : 0, printer);
}

BOOL WINAPI ClosePrinter(HANDLE printer) {
  return find<OpenedPrinter>(printer) ? CloseHandle(printer) : FALSE;
}

BOOL WINAPI EnumPrintersA(DWORD flags, LPSTR, DWORD level, LPBYTE buffer, DWORD size, LPDWORD needed,
                          LPDWORD returned) {
  if (!needed || !returned) return fail(ERROR_INVALID_PARAMETER);
  *needed = *returned = 0;
  if (flags != PRINTER_ENUM_LOCAL) return fail(ERROR_INVALID_FLAGS);
  if (level != 2) return fail(ERROR_INVALID_LEVEL);
  Records<PRINTER_INFO_2A> records;
  for (auto& printer : allPrinters()) {
    records.add();
    records.text(&PRINTER_INFO_2A::pPrinterName, printer.name);
    records.text(&PRINTER_INFO_2A::pShareName, printer.share);
    records.text(&PRINTER_INFO_2A::pPortName, printer.port);
  }
  return records.deliver(buffer, size, needed, returned);
}
