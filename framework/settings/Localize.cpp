#include "framework/settings/Localize.h"

#include <algorithm>

#include "framework/base/Exception.h"
#include "framework/base/Singleton.h"

namespace kiv {
namespace {

Singleton<Localize> instance;

}  // namespace

void Localize::createInstance(HMODULE module) {
  instance.get([&] { return new Localize(module); });
}

Localize& Localize::getInstance() {
  if (Localize* object = instance.find()) return *object;
  throw "You must call Localize::createInstance() before calling getInstance()";
}

void Localize::destroyInstance() {
  instance.destroy();
}

Localize::Localize(HMODULE module) : module_(module), nonInkjet_(kiv::isNonInkjetProduct(module)) {
  if (!kiv::getLocalId(module, localId_))
    throw Win32Exception("Localize::Localize(): GetModuleFileName failed", 0, SourcePlace::here());
  std::string path = getModulePath(module);
  directory_ = path.substr(0, path.rfind('\\') + 1);
  getBrandRootKey(module, brandKey_);
  getProductRootKey(module, rootPath_);
  for (int selector = kProductKey; selector <= kScratchKey; ++selector)
    getLocalizedKeyPath(module, selector, keyPaths_[selector]);
}

std::string Localize::getKeyPath(int selector) const {
  return keyPaths_[selector == kProductKey || selector == kSharedKey ? selector : kScratchKey];
}

std::string Localize::getDefaultPrinterModelId() const {
  char name[256];
  DWORD result = getLocalizedString(module_, localId_.c_str(), "DefaultModelName", name, sizeof name);
  if (result != ERROR_SUCCESS)
    throw Win32Exception("Localize::getDefaultPrinterModelId(): GetLocalizedLong() failed", result,
                         SourcePlace::here());
  return name;
}

std::string Localize::getModelName() const {
  std::string name = getDefaultPrinterModelId();
  std::ranges::replace(name, '_', ' ');
  return name;
}

bool Localize::hasDefaultModelName() const {
  char name[256];
  return getLocalizedString(module_, localId_.c_str(), "DefaultModelName", name, sizeof name) ==
         ERROR_SUCCESS;
}

DWORD Localize::getDefaultModelId() {
  DWORD id = defaultModelId_;
  if (id == 0 && getLocalizedLong(module_, localId_.c_str(), "DefaultModelId", &id) == ERROR_SUCCESS)
    defaultModelId_ = id;
  return defaultModelId_;
}

bool Localize::supportsVendor(const std::string& deviceId) const {
  // A "tz" product serves whatever belongs to no brand.
  bool neutral = localId_.find("tz") != localId_.npos;
  const char* text = deviceId.c_str();
  for (const Brand& brand : kBrands) {
    bool named = brand.laserOrScanner == nonInkjet_ &&
                 std::string_view(text).find(brand.company) != std::string_view::npos;
    if (named && (neutral || localId_.find(brand.code) != localId_.npos)) return !neutral;
  }
  return neutral;
}

}  // namespace kiv
