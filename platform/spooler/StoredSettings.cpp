#include "platform/spooler/StoredSettings.h"

#include "platform/include/winreg.h"
#include "platform/spooler/PrintKey.h"

namespace platform {
namespace {

constexpr char kOwnValue[] = "Default DevMode";
constexpr char kUsersKey[] = "Printers\\DevModePerUser";

std::string read(HKEY root, const std::string& path, const char* name) {
  HKEY key;
  if (RegOpenKeyExA(root, path.c_str(), 0, KEY_READ, &key) != ERROR_SUCCESS) return {};
  std::string bytes;
  DWORD type, size = 0;
  LONG code;
  do {
    bytes.resize(size);
    code = RegQueryValueExA(key, name, nullptr, &type, reinterpret_cast<BYTE*>(bytes.data()), &size);
  } while ((code == ERROR_SUCCESS || code == ERROR_MORE_DATA) && size > bytes.size());
  RegCloseKey(key);
  bytes.resize(code == ERROR_SUCCESS && type == REG_BINARY ? size : 0);
  auto* settings = reinterpret_cast<const DEVMODEW*>(bytes.data());
  constexpr size_t kPublicPart = offsetof(DEVMODEW, dmFields);
  if (bytes.size() < kPublicPart || settings->dmSize < kPublicPart ||
      bytes.size() < size_t{settings->dmSize} + settings->dmDriverExtra)
    return {};
  return bytes;
}

DWORD write(HKEY root, const std::string& path, const char* name, const std::string& bytes) {
  HKEY key;
  LONG code = RegCreateKeyExA(root, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS,
                              nullptr, &key, nullptr);
  if (code != ERROR_SUCCESS) return code;
  if (!bytes.empty())
    code = RegSetValueExA(key, name, 0, REG_BINARY, reinterpret_cast<const BYTE*>(bytes.data()),
                          static_cast<DWORD>(bytes.size()));
  else if (code = RegDeleteValueA(key, name); code == ERROR_FILE_NOT_FOUND)
    code = ERROR_SUCCESS;
  RegCloseKey(key);
  return code;
}

}  // namespace

std::string bytesOf(const DEVMODEW& settings) {
  return {reinterpret_cast<const char*>(&settings), size_t{settings.dmSize} + settings.dmDriverExtra};
}

std::string printerSettings(const std::string& printer) {
  return read(HKEY_LOCAL_MACHINE, printPath("Printers\\" + printer), kOwnValue);
}
std::string userSettings(const std::string& printer) {
  return read(HKEY_CURRENT_USER, kUsersKey, printer.c_str());
}
DWORD setPrinterSettings(const std::string& printer, const std::string& settings) {
  return write(HKEY_LOCAL_MACHINE, printPath("Printers\\" + printer), kOwnValue, settings);
}
DWORD setUserSettings(const std::string& printer, const std::string& settings) {
  return write(HKEY_CURRENT_USER, kUsersKey, printer.c_str(), settings);
}

}  // namespace platform
