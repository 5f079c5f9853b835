/*
 * Reads and writes named values in keys below a printer's own. The plain calls are the Ex calls
 * with the key "PrinterDriverData". Each Ex call makes a path with pathOf, then goes through read
 * and give, or through write. Texts lie in the registry in narrow form, and the W calls convert
 * them on the way. Errors are returned as codes.
 */
#include <cstring>

#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/PrintKey.h"
#include "platform/spooler/narrow.h"

using namespace platform;

namespace {

constexpr char kDriversData[] = "PrinterDriverData";

// Only values of these types are converted by the W calls; the bytes of others pass unchanged.
bool isText(DWORD type) {
  return type == REG_SZ || type == REG_MULTI_SZ;
}

/// Where the printer keeps that key; empty for a wrong handle.
std::string pathOf(HANDLE handle, const std::string& key) {
  auto printer = find<OpenedPrinter>(handle);
  // A handle that names no printer gives an empty path as well, which read and write answer with
  // ERROR_INVALID_HANDLE.
  return printer && !printer->name.empty() ? printerPath(printer->name + '\\' + key) : "";
}

DWORD read(const std::string& path, const std::string& name, DWORD& type, std::string& data) {
  if (path.empty()) return ERROR_INVALID_HANDLE;
  MachineKey key(path);
  // Reading does not create a missing key but tells its code; write creates it.
  return key.exists() ? key.read(name.c_str(), type, data) : key.code();
}

DWORD write(const std::string& path, const std::string& name, DWORD type, const std::string& data) {
  return path.empty() ? DWORD{ERROR_INVALID_HANDLE}
                      : MachineKey::create(path).set(name.c_str(), type, data).code();
}

DWORD give(const std::string& found, LPBYTE data, DWORD size, LPDWORD needed) {
  if (!needed) return ERROR_INVALID_PARAMETER;
  *needed = static_cast<DWORD>(found.size());
  // The size is told before this test, so a call without room learns it: for 12 bytes found, size
  // 0 gives ERROR_MORE_DATA and needed 12. An empty value succeeds even without a buffer.
  if (size < found.size() || (!data && !found.empty())) return ERROR_MORE_DATA;
  if (data) found.copy(reinterpret_cast<char*>(data), found.size());
  return ERROR_SUCCESS;
}

}  // namespace

DWORD WINAPI GetPrinterDataExA(HANDLE printer, LPCSTR key, LPCSTR name, LPDWORD type, LPBYTE data, DWORD size,
                               LPDWORD needed) {
  DWORD kind = 0;
  std::string found;
  if (!key || !name) return ERROR_INVALID_PARAMETER;
  if (DWORD code = read(pathOf(printer, key), name, kind, found)) return code;
  // Set before give can refuse, so that a first call without room learns the type along with the
  // size.
  if (type) *type = kind;
  return give(found, data, size, needed);
}

DWORD WINAPI GetPrinterDataExW(HANDLE printer, LPCWSTR key, LPCWSTR name, LPDWORD type, LPBYTE data,
                               DWORD size, LPDWORD needed) {
  DWORD kind = 0;
  std::string found;
  if (!key || !name) return ERROR_INVALID_PARAMETER;
  if (DWORD code = read(pathOf(printer, narrow(key)), narrow(name), kind, found)) return code;
  if (type) *type = kind;
  if (isText(kind)) {
    std::u16string wide = toUtf16(found);
    // The size counts bytes, not characters: "RAW" grows from 3 to 6. This must come before give,
    // which measures what it is handed.
    found.assign(reinterpret_cast<const char*>(wide.data()), wide.size() * sizeof(WCHAR));
  }
  return give(found, data, size, needed);
}

DWORD WINAPI SetPrinterDataExA(HANDLE printer, LPCSTR key, LPCSTR name, DWORD type, LPBYTE data, DWORD size) {
  if (!key || !name || (size && !data)) return ERROR_INVALID_PARAMETER;
  return write(pathOf(printer, key), name, type, std::string(data, data + size));
}

DWORD WINAPI SetPrinterDataExW(HANDLE printer, LPCWSTR key, LPCWSTR name, DWORD type, LPBYTE data,
                               DWORD size) {
  if (!key || !name || (size && !data)) return ERROR_INVALID_PARAMETER;
  std::string bytes(data, data + size);
  if (isText(type)) {
    // Only whole characters are taken: of 7 bytes the first 6 make 3, and the last is dropped.
    // They are copied because data need not be aligned for WCHAR.
    std::u16string wide(size / sizeof(WCHAR), u'\0');
    std::memcpy(wide.data(), data, wide.size() * sizeof(WCHAR));
    bytes = fromUtf16(wide);
  }
  return write(pathOf(printer, narrow(key)), narrow(name), type, bytes);
}

DWORD WINAPI GetPrinterDataA(HANDLE printer, LPSTR name, LPDWORD type, LPBYTE data, DWORD size,
                             LPDWORD needed) {
  return GetPrinterDataExA(printer, kDriversData, name, type, data, size, needed);
}
DWORD WINAPI GetPrinterDataW(HANDLE printer, LPWSTR name, LPDWORD type, LPBYTE data, DWORD size,
                             LPDWORD needed) {
  // The converted key is a temporary that lives until the call returns.
  return GetPrinterDataExW(printer, toUtf16(kDriversData).c_str(), name, type, data, size, needed);
}
DWORD WINAPI SetPrinterDataA(HANDLE printer, LPSTR name, DWORD type, LPBYTE data, DWORD size) {
  return SetPrinterDataExA(printer, kDriversData, name, type, data, size);
}
DWORD WINAPI SetPrinterDataW(HANDLE printer, LPWSTR name, DWORD type, LPBYTE data, DWORD size) {
  return SetPrinterDataExW(printer, toUtf16(kDriversData).c_str(), name, type, data, size);
}
