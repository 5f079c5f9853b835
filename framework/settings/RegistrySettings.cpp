#include "framework/settings/RegistrySettings.h"

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

// The edge of this class: answers what the work says, or false with the last error set.
template <class Work>
bool attempt(Work work) {
  bool answer = false;
  if (int code = guard([&] { answer = work(); })) SetLastError(code);
  return answer;
}

void take(Data& value, const Data& otherwise) {
  value.append(otherwise);
}
template <class Value>
void take(Value& value, const Value& otherwise) {
  value = otherwise;
}

template <class Value>
bool getDefault(const std::string& root, const std::string& path, const std::string& name, Value& value,
                const Value& otherwise) {
  if (!registryKeyExists(root, HKEY_LOCAL_MACHINE)) return false;
  try {
    RegistryKey key(path, true);
    if (key.getValue(name, value)) return true;
    key.setValue(name, otherwise);
  } catch (const Win32Exception& refusal) {  // a user who may only read: the default counts all the same
    if (refusal.getCode() != ERROR_ACCESS_DENIED) throw;
  }
  take(value, otherwise);
  return true;
}

}  // namespace

RegistrySettings::RegistrySettings(std::string root, const std::string& localId)
    : root_(std::move(root)), localId_(localId.empty() ? "" : localId + "\\") {}

std::string RegistrySettings::keyPath(int selector) const {
  if (localId_.empty()) return root_;
  return root_ + (selector == kProductKey ? "Local\\" + localId_ : "Shared\\");
}

bool RegistrySettings::getBinaryDefault(const std::string& subKey, const std::string& name, Data& value,
                                        const Data& otherwise, int selector) {
  return attempt([&] { return getDefault(root_, keyPath(selector) + subKey, name, value, otherwise); });
}

bool RegistrySettings::getLongDefault(const std::string& subKey, const std::string& name, DWORD& value,
                                      DWORD otherwise, int selector) {
  return attempt([&] { return getDefault(root_, keyPath(selector) + subKey, name, value, otherwise); });
}

bool RegistrySettings::getStringDefault(const std::string& subKey, const std::string& name,
                                        std::string& value, const std::string& otherwise, int selector) {
  return attempt([&] { return getDefault(root_, keyPath(selector) + subKey, name, value, otherwise); });
}

bool RegistrySettings::getBinary(const std::string& subKey, const std::string& name, Data& value,
                                 int selector) {
  return attempt([&] {
    RegistryKey key(keyPath(selector) + subKey);
    value.clear();
    return key.getValue(name, value);
  });
}

bool RegistrySettings::getLong(const std::string& subKey, const std::string& name, DWORD& value,
                               int selector) {
  return attempt([&] { return RegistryKey(keyPath(selector) + subKey).getValue(name, value); });
}

bool RegistrySettings::getString(const std::string& subKey, const std::string& name, std::string& value,
                                 int selector) {
  return attempt([&] { return RegistryKey(keyPath(selector) + subKey).getValue(name, value); });
}

bool RegistrySettings::setString(const std::string& subKey, const std::string& name, const std::string& value,
                                 int selector) {
  return attempt([&] {
    RegistryKey(keyPath(selector) + subKey, true).setValue(name, value);
    return true;
  });
}

bool RegistrySettings::setLong(const std::string& subKey, const std::string& name, DWORD value,
                               int selector) {
  return attempt([&] {
    RegistryKey(keyPath(selector) + subKey, true).setValue(name, value);
    return true;
  });
}

bool RegistrySettings::getValueNames(const std::string& subKey, std::vector<std::string>& names,
                                     int selector) {
  if (subKey.empty()) return false;
  return attempt([&] {
    RegistryKey(keyPath(selector) + subKey).getValueNames(names);
    return true;
  });
}

bool RegistrySettings::deleteKey(const std::string& subKey, int selector) {
  std::string path = keyPath(selector) + subKey;
  RegistryKey mustExist(path);
  RegistryKey::recurseDeleteKey(path);
  return true;
}

int RegistrySettings::deleteValue(const std::string& subKey, const std::string& name, int selector) {
  int code = guard([&] { RegistryKey(keyPath(selector) + subKey).deleteValue(name); });
  if (code != ERROR_SUCCESS) SetLastError(code);
  return code;
}

bool RegistrySettings::deleteProductKeys() {
  if (!localId_.empty()) {
    RegistryKey::recurseDeleteKey(keyPath(kProductKey));
    if (hasProducts()) return false;
  }
  RegistryKey::recurseDeleteKey(root_);
  return true;
}

bool RegistrySettings::hasProducts() const {
  std::vector<std::string> products;
  try {
    RegistryKey(root_ + "Local").getChildrenNames(products, 100);
  } catch (const Win32Exception& failure) {
    if (failure.getCode() != ERROR_FILE_NOT_FOUND) throw;
  }
  return !products.empty();
}

}  // namespace kiv
