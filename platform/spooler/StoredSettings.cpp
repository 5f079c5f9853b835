#include "platform/spooler/StoredSettings.h"

#include "platform/spooler/PrintKey.h"

namespace platform {
namespace {

constexpr char kOwnValue[] = "Default DevMode";
constexpr char kUsersKey[] = "Printers\\DevModePerUser";

std::string read(const MachineKey& key, const char* name) {
  std::string bytes = key.bytes(name, REG_BINARY);
  auto* settings = reinterpret_cast<const DEVMODEW*>(bytes.data());
  constexpr size_t kPublicPart = offsetof(DEVMODEW, dmFields);
  if (bytes.size() < kPublicPart || settings->dmSize < kPublicPart ||
      bytes.size() < size_t{settings->dmSize} + settings->dmDriverExtra)
    return {};
  return bytes;
}

DWORD write(MachineKey key, const char* name, const std::string& bytes) {
  if (!bytes.empty()) return key.set(name, REG_BINARY, bytes).code();
  DWORD code = key.remove(name).code();
  return code == ERROR_FILE_NOT_FOUND ? DWORD{ERROR_SUCCESS} : code;
}

}  // namespace

std::string bytesOf(const DEVMODEW& settings) {
  return {reinterpret_cast<const char*>(&settings), size_t{settings.dmSize} + settings.dmDriverExtra};
}

std::string printerSettings(const std::string& printer) {
  return read(MachineKey(printerPath(printer)), kOwnValue);
}
std::string userSettings(const std::string& printer) {
  return read(MachineKey(kUsersKey, HKEY_CURRENT_USER), printer.c_str());
}
DWORD setPrinterSettings(const std::string& printer, const std::string& settings) {
  return write(MachineKey::create(printerPath(printer)), kOwnValue, settings);
}
DWORD setUserSettings(const std::string& printer, const std::string& settings) {
  return write(MachineKey::create(kUsersKey, HKEY_CURRENT_USER), printer.c_str(), settings);
}

}  // namespace platform
