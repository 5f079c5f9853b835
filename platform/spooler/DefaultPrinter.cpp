#include <algorithm>
#include <utility>

#include "platform/base/LastError.h"
#include "platform/include/winspool.h"
#include "platform/spooler/PrintKey.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

// Older programs read it there: "Office,winspool,USB001".
constexpr char kKey[] = "Software\\Microsoft\\Windows NT\\CurrentVersion\\Windows";
constexpr char kValue[] = "Device";

}  // namespace

BOOL WINAPI SetDefaultPrinterW(LPCWSTR name) {
  PrinterSettings printer;
  if (name && *name)
    printer = findPrinter(fromUtf16(name));
  else if (auto all = allPrinters(); !all.empty())
    printer = all.front();
  if (!printer) return fail(ERROR_INVALID_PRINTER_NAME);
  std::string device = printer.name + ",winspool," + printer.port;
  DWORD code = MachineKey::create(kKey, HKEY_CURRENT_USER).set(kValue, device).code();
  return code ? fail(code) : TRUE;
}

BOOL WINAPI GetDefaultPrinterW(LPWSTR printer, LPDWORD size) {
  if (!size) return fail(ERROR_INVALID_PARAMETER);
  std::string name = MachineKey(kKey, HKEY_CURRENT_USER).text(kValue);
  name.resize(std::min(name.find(','), name.size()));
  if (!findPrinter(name)) return fail(ERROR_FILE_NOT_FOUND);  // it may have gone since
  std::u16string wide = toUtf16(name);
  DWORD room = std::exchange(*size, static_cast<DWORD>(wide.size() + 1));
  if (!printer || room < *size) return fail(ERROR_INSUFFICIENT_BUFFER);
  printer[wide.copy(printer, wide.size())] = 0;
  return TRUE;
}
