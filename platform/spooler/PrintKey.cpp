#include "platform/spooler/PrintKey.h"

namespace platform {

std::string printPath(const std::string& name) {
  return "SYSTEM\\CurrentControlSet\\Control\\Print\\" + name;
}

PrintKey::PrintKey(const std::string& name) {
  RegOpenKeyExA(HKEY_LOCAL_MACHINE, printPath(name).c_str(), 0, KEY_READ, &key_);
}
PrintKey::~PrintKey() {
  if (key_) RegCloseKey(key_);
}

std::vector<std::string> PrintKey::keys() const {
  std::vector<std::string> found;
  char name[256];
  while (RegEnumKeyA(key_, static_cast<DWORD>(found.size()), name, sizeof(name)) == ERROR_SUCCESS)
    found.emplace_back(name);
  return found;
}

std::string PrintKey::text(const char* value) const {
  char text[1024] = "";
  DWORD type = REG_SZ, size = sizeof(text) - 1;
  LONG code = RegQueryValueExA(key_, value, nullptr, &type, reinterpret_cast<BYTE*>(text), &size);
  return code == ERROR_SUCCESS && type == REG_SZ ? std::string(text) : std::string();
}

}  // namespace platform
