#include <algorithm>
#include <utility>

#include "platform/base/LastError.h"
#include "platform/include/winreg.h"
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
  HKEY key;
  LONG code = RegCreateKeyExA(HKEY_CURRENT_USER, kKey, 0, nullptr, REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS,
                              nullptr, &key, nullptr);
  if (code != ERROR_SUCCESS) return fail(static_cast<DWORD>(code));
  code = RegSetValueExA(key, kValue, 0, REG_SZ, reinterpret_cast<const BYTE*>(device.c_str()),
                        static_cast<DWORD>(device.size() + 1));
  RegCloseKey(key);
  return code ? fail(static_cast<DWORD>(code)) : TRUE;
}

BOOL WINAPI GetDefaultPrinterW(LPWSTR printer, LPDWORD size) {
  if (!size) return fail(ERROR_INVALID_PARAMETER);
  char device[1024] = "";
  DWORD type, length = sizeof device - 1;
  HKEY key;
  if (RegOpenKeyExA(HKEY_CURRENT_USER, kKey, 0, KEY_READ, &key) != ERROR_SUCCESS)
    return fail(ERROR_FILE_NOT_FOUND);
  RegQueryValueExA(key, kValue, nullptr, &type, reinterpret_cast<LPBYTE>(device), &length);
  RegCloseKey(key);
  std::string name(device);
  name.resize(std::min(name.find(','), name.size()));
  if (!findPrinter(name)) return fail(ERROR_FILE_NOT_FOUND);  // it may have gone since
  std::u16string wide = toUtf16(name);
  DWORD room = std::exchange(*size, static_cast<DWORD>(wide.size() + 1));
  if (!printer || room < *size) return fail(ERROR_INSUFFICIENT_BUFFER);
  printer[wide.copy(printer, wide.size())] = 0;
  return TRUE;
}
