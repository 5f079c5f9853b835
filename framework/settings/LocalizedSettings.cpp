#include "framework/settings/LocalizedSettings.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

std::string rootPath() {
  std::string path;
  guard([&] { path = Localize::getInstance().getRootPath(); });
  return path;
}

}  // namespace

LocalizedSettings::LocalizedSettings() : RegistrySettings(rootPath(), "") {}

std::string LocalizedSettings::keyPath(int selector) const {
  return Localize::getInstance().getKeyPath(selector);
}

bool LocalizedSettings::isProductKeyPresent() const {
  bool answer = false;
  guard([&] { answer = registryKeyExists(keyPath(kProductKey), HKEY_LOCAL_MACHINE); });
  return answer;
}

int LocalizedSettings::createProductKey() {
  int code = guard([this] { RegistryKey(keyPath(kProductKey), true); });
  return code == ERROR_SUCCESS ? ERROR_SUCCESS : ERROR_INTERNAL_ERROR;
}

bool LocalizedSettings::isNonInkjetProduct() const {
  bool answer = false;
  guard([&] { answer = Localize::getInstance().isNonInkjetProduct(); });
  return answer;
}

int LocalizedSettings::getNetworkTransport(std::string& name) {
  name.clear();
  std::vector<std::string> installed;
  getValueNames("Transports\\Network", installed, kProductKey);
  for (const char* known : {"VUD3", "ZEZ1"}) {
    if (std::ranges::find(installed, known) == installed.end()) continue;
    name = known;
    return ERROR_SUCCESS;
  }
  return ERROR_NOT_FOUND;
}

int LocalizedSettings::getSupportedDevices(std::vector<std::string>& names, const std::string& prefix) {
  constexpr char kSubKey[] = "Runtime\\SupportedDevices\\";
  std::vector<std::string> kinds;
  if (!getValueNames(kSubKey, kinds, kProductKey)) return ERROR_NOT_FOUND;
  for (const std::string& kind : kinds) {
    DWORD supported = 0;
    if (getLong(kSubKey, kind, supported, kProductKey) && supported &&
        toLower(kind).starts_with(toLower(prefix)))
      names.push_back(kind.substr(prefix.size()));
  }
  return ERROR_SUCCESS;
}

bool LocalizedSettings::deleteProductKeys() {
  DWORD deleteStore = 1;
  getLong("Settings\\", "DeleteStoreOnUninstall", deleteStore, kProductKey);
  RegistryKey::recurseDeleteKey(keyPath(kProductKey));
  if (hasProducts()) return false;
  RegistryKey::recurseDeleteKey(keyPath(kSharedKey) + "Ip1\\Settings\\");
  if (deleteStore) RegistryKey::recurseDeleteKey(Localize::getInstance().getBrandKey());
  return true;
}

}  // namespace kiv
