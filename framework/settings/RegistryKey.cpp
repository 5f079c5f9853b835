#include "framework/settings/RegistryKey.h"

#include <utility>

#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "framework/base/OsVersion.h"
#include "framework/settings/SecurityEveryone.h"

namespace kiv {
namespace {

// The texts of failures name the value; they are put together only when one happens.
void check(LONG result, const char* failure, const std::string& name = "",
           std::source_location at = std::source_location::current()) {
  if (result != ERROR_SUCCESS) throw Win32Exception(failure + name, result, SourcePlace::here(at));
}

void checkValue(LONG result, DWORD type, DWORD expected, const char* failure, const std::string& name,
                std::source_location at = std::source_location::current()) {
  if ((result == ERROR_SUCCESS || result == ERROR_MORE_DATA) && type != expected)
    throw Win32Exception(failure + name + " : incorrect value type", result, SourcePlace::here(at));
  check(result, failure, name, at);
}

// `data` has the size that the registry told; another process may have lengthened the value since.
LONG readData(HKEY key, const std::string& name, std::string& data) {
  LONG result;
  DWORD size = static_cast<DWORD>(data.size());
  do {
    data.resize(size);
    result =
        RegQueryValueExA(key, name.c_str(), nullptr, nullptr, reinterpret_cast<BYTE*>(data.data()), &size);
  } while (result == ERROR_MORE_DATA);
  if (result == ERROR_SUCCESS) data.resize(size);
  return result;
}

// Appends what `enumerate` (index, buffer, size) names, to the end or to so many.
template <class Enumerate>
void appendNames(std::vector<std::string>& names, size_t atMost, Enumerate enumerate, const char* failure) {
  for (DWORD index = 0; index < atMost; ++index) {
    char name[MAX_PATH + 1];
    DWORD size = sizeof name;
    LONG result = enumerate(index, name, &size);
    if (result == ERROR_NO_MORE_ITEMS) return;
    check(result, failure);
    names.emplace_back(name, size);
  }
}

// Programs without rights still read what only administrators may change.
LONG openKey(const std::string& path, HKEY root, HKEY& key) {
  LONG result = RegOpenKeyExA(root, path.c_str(), 0, KEY_ALL_ACCESS, &key);
  return result == ERROR_ACCESS_DENIED ? RegOpenKeyExA(root, path.c_str(), 0, KEY_READ, &key) : result;
}

bool isSoftwareKey(std::string path) {
  while (path.ends_with('\\')) path.pop_back();
  return toLower(path) == "software";
}

// With `spared` the key itself stays. Others may delete the same keys meanwhile.
LONG deleteTree(const std::string& path, HKEY root, bool spared = false) {
  HKEY opened;
  LONG result = RegOpenKeyExA(root, path.c_str(), 0, KEY_ALL_ACCESS, &opened);
  if (result == ERROR_FILE_NOT_FOUND) return result;
  check(result, "RegistryKey::recurseDeleteKey() RegOpenKey()");
  {
    RegistryKey key(opened);
    char child[256];
    while (RegEnumKeyA(opened, 0, child, sizeof child) == ERROR_SUCCESS) deleteTree(child, opened);
  }
  if (spared) return ERROR_SUCCESS;
  result = RegDeleteKeyA(root, path.c_str());
  if (result != ERROR_FILE_NOT_FOUND) check(result, "RegistryKey::recurseDeleteKey() RegDeleteKey()");
  return ERROR_SUCCESS;
}

}  // namespace

RegistryKey::RegistryKey(const std::string& path, bool create, HKEY root) {
  LONG result = openKey(path, root, key_);
  if (result == ERROR_SUCCESS) return;
  if (!create) check(result, "RegistryKey::openKey()");
  createKey(path, root, true);
}

RegistryKey RegistryKey::secured(const std::string& path, HKEY root) {
  RegistryKey key(nullptr);
  key.createKey(path, root, false);
  return RegistryKey(std::exchange(key.key_, nullptr));
}

RegistryKey::~RegistryKey() {
  setHandle(nullptr);
}

void RegistryKey::setHandle(HKEY key) {
  if (key_) RegCloseKey(key_);
  key_ = key;
}

void RegistryKey::createKey(const std::string& path, HKEY root, bool everyone) {
  constexpr char kFailure[] = "RegistryKey::createKey()";
  if (OsVersion::getInstance().isWin9x()) {
    // This family makes one component at a time, and has no access lists.
    for (size_t end = 0; end != path.npos;) {
      end = path.find('\\', end + 1);
      RegistryKey component(nullptr);
      check(RegCreateKeyA(root, path.substr(0, end).c_str(), &component.key_), kFailure);
    }
    check(RegOpenKeyExA(root, path.c_str(), 0, KEY_ALL_ACCESS, &key_), "RegistryKey::openKey()");
    return;
  }
  SecurityEveryone security(true);
  HKEY created;
  check(RegCreateKeyExA(root, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS,
                        everyone ? security.getSecurityAttributes() : nullptr, &created, nullptr),
        kFailure);
  RegistryKey owner(created);
  if (everyone)
    security.applyIfEnabled(created);  // somebody else may have made it in the meantime, without it
  std::swap(key_, owner.key_);
}

bool RegistryKey::getValue(const std::string& name, DWORD& value) {
  DWORD type = 0, read = 0, size = sizeof read;
  LONG result = RegQueryValueExA(key_, name.c_str(), nullptr, &type, reinterpret_cast<BYTE*>(&read), &size);
  if (result == ERROR_FILE_NOT_FOUND) return false;
  checkValue(result, type, REG_DWORD, "RegistryKey::getValue(ulong)", name);
  value = read;
  return true;
}

bool RegistryKey::getValue(const std::string& name, std::string& value) {
  DWORD type = 0, size = 0;
  LONG result = RegQueryValueExA(key_, name.c_str(), nullptr, &type, nullptr, &size);
  if (result == ERROR_FILE_NOT_FOUND) return false;
  checkValue(result, type, REG_SZ, "RegistryKey::getValue(string) ", name);
  std::string data(size, '\0');
  result = readData(key_, name, data);
  if (result == ERROR_FILE_NOT_FOUND) return false;
  check(result, "RegistryKey::getValue() ", name);
  value = data.c_str();  // up to the first NUL
  return true;
}

bool RegistryKey::getValue(const std::string& name, Data& value) {
  DWORD type = 0, size = 0;
  if (RegQueryValueExA(key_, name.c_str(), nullptr, &type, nullptr, &size) != ERROR_SUCCESS) return false;
  std::string data(size, '\0');
  LONG result = readData(key_, name, data);
  if (result == ERROR_FILE_NOT_FOUND) return false;
  checkValue(result, type, REG_BINARY, "RegistryKey::getValue(binary)", name);
  value.append(Data(data));
  return true;
}

DWORD RegistryKey::getValueType(const std::string& name) {
  DWORD type = 0;
  LONG result = RegQueryValueExA(key_, name.c_str(), nullptr, &type, nullptr, nullptr);
  return result == ERROR_SUCCESS ? type : 0;
}

void RegistryKey::setValue(const std::string& name, DWORD value) {
  check(RegSetValueExA(key_, name.c_str(), 0, REG_DWORD, reinterpret_cast<BYTE*>(&value), sizeof value),
        "RegistryKey::setValue(ulong): Unable to set ", name);
}

void RegistryKey::setValue(const std::string& name, const std::string& value) {
  check(RegSetValueExA(key_, name.c_str(), 0, REG_SZ, reinterpret_cast<const BYTE*>(value.c_str()),
                       static_cast<DWORD>(value.size() + 1)),
        "RegistryKey::setValue(string): Unable to set ", name);
}

void RegistryKey::setValue(const std::string& name, const Data& value) {
  check(RegSetValueExA(key_, name.c_str(), 0, REG_BINARY, value.data(), static_cast<DWORD>(value.size())),
        "RegistryKey::setValue(binary): Unable to set ", name);
}

void RegistryKey::deleteValue(const std::string& name) {
  LONG result = RegDeleteValueA(key_, name.c_str());
  if (result != ERROR_FILE_NOT_FOUND) check(result, "RegistryKey::deleteValue()");
}

void RegistryKey::getChildrenNames(std::vector<std::string>& names, size_t atMost) {
  appendNames(
      names, atMost,
      [this](DWORD index, char* name, DWORD* size) {
        return RegEnumKeyExA(key_, index, name, size, nullptr, nullptr, nullptr, nullptr);
      },
      "RegistryKey::getChildrenNames()");
}

void RegistryKey::getValueNames(std::vector<std::string>& names) {
  appendNames(
      names, names.max_size(),
      [this](DWORD index, char* name, DWORD* size) {
        return RegEnumValueA(key_, index, name, size, nullptr, nullptr, nullptr, nullptr);
      },
      "RegistryKey:getValueNames()");
}

LONG RegistryKey::recurseDeleteKey(const std::string& path, HKEY root) {
  return deleteTree(path, root, isSoftwareKey(path));
}

void RegistryKey::flush() {
  RegFlushKey(key_);
}

bool registryKeyExists(const std::string& path, HKEY root) {
  HKEY key;
  if (openKey(path, root, key) != ERROR_SUCCESS) return false;
  RegCloseKey(key);
  return true;
}

}  // namespace kiv
