#include "framework/settings/Brand.h"

#include <algorithm>

#include "framework/base/Lowercase.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

const Brand* findBrand(const std::string& localId) {
  auto found = std::ranges::find_if(kBrands, [&](auto& brand) { return localId.starts_with(brand.code); });
  return found == std::end(kBrands) ? nullptr : found;
}

// Reads up to `size` bytes; then it says how many there are.
DWORD readRuntimeValue(HMODULE module, const char* localId, const char* name, void* buffer, DWORD& size) {
  std::string path;
  if (!getProductRootKey(module, path)) return ERROR_NOT_FOUND;
  path += std::string("Local\\") + localId + "\\Runtime";
  HKEY opened;
  LONG result = RegOpenKeyExA(HKEY_LOCAL_MACHINE, path.c_str(), 0, KEY_READ, &opened);
  if (result != ERROR_SUCCESS) return result;
  RegistryKey key(opened);
  return RegQueryValueExA(opened, name, nullptr, nullptr, static_cast<BYTE*>(buffer), &size);
}

}  // namespace

std::string getModulePath(HMODULE module) {
  char path[MAX_PATH + 1];
  return {path, GetModuleFileNameA(module, path, sizeof path)};
}

bool getLocalId(HMODULE module, std::string& id) {
  std::string path = getModulePath(module);
  if (path.empty()) return false;
  id = toLower(path.substr(path.rfind('\\') + 1, 4));
  return true;
}

bool getBrandRootKey(HMODULE module, std::string& path) {
  std::string id;
  const Brand* brand = getLocalId(module, id) ? findBrand(id) : nullptr;
  path = std::string("Software\\") + (brand ? brand->registryKey : "Quenlor Tools");
  return brand != nullptr;
}

bool getProductRootKey(HMODULE module, std::string& path) {
  std::string id;
  if (!getLocalId(module, id)) return false;
  getBrandRootKey(module, path);
  path += "\\Kiv\\";
  return true;
}

bool getLocalizedKeyPath(HMODULE module, int selector, std::string& path) {
  std::string id;
  if (!getLocalId(module, id) || !getProductRootKey(module, path)) return false;
  if (selector == kProductKey)
    path += "Local\\" + id + "\\";
  else if (selector == kSharedKey)
    path += "Shared\\";
  else
    path = "Software\\QuenlorTemp\\temp";
  return true;
}

bool isNonInkjetProduct(HMODULE module) {
  std::string id;
  return getLocalId(module, id) && std::ranges::any_of(kBrands, [&](auto& brand) {
           return brand.laserOrScanner && id.starts_with(brand.code);
         });
}

DWORD getLocalizedString(HMODULE module, const char* localId, const char* name, char* buffer, DWORD size) {
  if (!localId || !name || !buffer) return ERROR_INVALID_PARAMETER;
  DWORD length = size;
  DWORD result = readRuntimeValue(module, localId, name, buffer, length);
  if (result != ERROR_SUCCESS || std::find(buffer, buffer + length, '\0') != buffer + length) return result;
  if (length == size) return ERROR_MORE_DATA;
  buffer[length] = '\0';
  return ERROR_SUCCESS;
}

DWORD getLocalizedLong(HMODULE module, const char* localId, const char* name, DWORD* value) {
  if (!localId || !name || !value) return ERROR_INVALID_PARAMETER;
  *value = 0;
  DWORD size = sizeof *value;
  return readRuntimeValue(module, localId, name, value, size);
}

}  // namespace kiv
