#include <cstring>

#include "platform/include/winspool.h"
#include "platform/spooler/OpenPrinter.h"
#include "platform/spooler/PrintKey.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

constexpr char kDriversData[] = "PrinterDriverData";

bool isText(DWORD type) {
  return type == REG_SZ || type == REG_MULTI_SZ;
}

std::string narrow(LPCWSTR text) {
  return text ? fromUtf16(text) : std::string();
}

/// A key of the printer's, which is made when it shall be written.
class DataKey {
public:
  DataKey(HANDLE handle, const std::string& name, bool isForWriting) {
    auto printer = find<OpenedPrinter>(handle);
    if (!printer || printer->name.empty()) {
      code_ = ERROR_INVALID_HANDLE;
      return;
    }
    std::string path = printPath("Printers\\" + printer->name + '\\' + name);
    code_ = isForWriting ? RegCreateKeyExA(HKEY_LOCAL_MACHINE, path.c_str(), 0, nullptr,
                                           REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS, nullptr, &key_, nullptr)
                         : RegOpenKeyExA(HKEY_LOCAL_MACHINE, path.c_str(), 0, KEY_READ, &key_);
  }
  ~DataKey() {
    if (key_) RegCloseKey(key_);
  }
  DataKey(const DataKey&) = delete;

  DWORD read(const std::string& name, DWORD& type, std::string& data) const {
    DWORD code = code_, size = 0;
    if (code) return code;
    do {
      data.resize(size);
      code =
          RegQueryValueExA(key_, name.c_str(), nullptr, &type, reinterpret_cast<BYTE*>(data.data()), &size);
    } while ((code == ERROR_SUCCESS || code == ERROR_MORE_DATA) && size > data.size());
    data.resize(code ? 0 : size);
    return code;
  }
  DWORD write(const std::string& name, DWORD type, const std::string& data) const {
    return code_ ? code_
                 : RegSetValueExA(key_, name.c_str(), 0, type, reinterpret_cast<const BYTE*>(data.data()),
                                  static_cast<DWORD>(data.size()));
  }

private:
  HKEY key_ = nullptr;
  DWORD code_;
};

DWORD give(const std::string& found, LPBYTE data, DWORD size, LPDWORD needed) {
  if (!needed) return ERROR_INVALID_PARAMETER;
  *needed = static_cast<DWORD>(found.size());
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
  if (DWORD code = DataKey(printer, key, false).read(name, kind, found)) return code;
  if (type) *type = kind;
  return give(found, data, size, needed);
}

DWORD WINAPI GetPrinterDataExW(HANDLE printer, LPCWSTR key, LPCWSTR name, LPDWORD type, LPBYTE data,
                               DWORD size, LPDWORD needed) {
  DWORD kind = 0;
  std::string found;
  if (!key || !name) return ERROR_INVALID_PARAMETER;
  if (DWORD code = DataKey(printer, narrow(key), false).read(narrow(name), kind, found)) return code;
  if (type) *type = kind;
  if (isText(kind)) {
    std::u16string wide = toUtf16(found);
    found.assign(reinterpret_cast<const char*>(wide.data()), wide.size() * sizeof(WCHAR));
  }
  return give(found, data, size, needed);
}

DWORD WINAPI SetPrinterDataExA(HANDLE printer, LPCSTR key, LPCSTR name, DWORD type, LPBYTE data, DWORD size) {
  if (!key || !name || (size && !data)) return ERROR_INVALID_PARAMETER;
  return DataKey(printer, key, true).write(name, type, std::string(data, data + size));
}

DWORD WINAPI SetPrinterDataExW(HANDLE printer, LPCWSTR key, LPCWSTR name, DWORD type, LPBYTE data,
                               DWORD size) {
  if (!key || !name || (size && !data)) return ERROR_INVALID_PARAMETER;
  std::string bytes(data, data + size);
  if (isText(type)) {
    std::u16string wide(size / sizeof(WCHAR), u'\0');
    std::memcpy(wide.data(), data, wide.size() * sizeof(WCHAR));
    bytes = fromUtf16(wide);
  }
  return DataKey(printer, narrow(key), true).write(narrow(name), type, bytes);
}

DWORD WINAPI GetPrinterDataA(HANDLE printer, LPSTR name, LPDWORD type, LPBYTE data, DWORD size,
                             LPDWORD needed) {
  return GetPrinterDataExA(printer, kDriversData, name, type, data, size, needed);
}
DWORD WINAPI GetPrinterDataW(HANDLE printer, LPWSTR name, LPDWORD type, LPBYTE data, DWORD size,
                             LPDWORD needed) {
  return GetPrinterDataExW(printer, toUtf16(kDriversData).c_str(), name, type, data, size, needed);
}
DWORD WINAPI SetPrinterDataA(HANDLE printer, LPSTR name, DWORD type, LPBYTE data, DWORD size) {
  return SetPrinterDataExA(printer, kDriversData, name, type, data, size);
}
DWORD WINAPI SetPrinterDataW(HANDLE printer, LPWSTR name, DWORD type, LPBYTE data, DWORD size) {
  return SetPrinterDataExW(printer, toUtf16(kDriversData).c_str(), name, type, data, size);
}
