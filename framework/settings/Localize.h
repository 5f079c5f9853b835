#pragma once
#include <atomic>

#include "framework/settings/Brand.h"

namespace kiv {

/// What this module's own name decides: its brand, its product and where they keep their settings. Every
/// module makes its own when it starts, before the logger, and destroys it last.
class Localize {
public:
  /// Null is the program's module. Only the first call counts, until destroyInstance().
  static void createInstance(HMODULE module);
  /// Raises a plain text, no Exception, when there is none.
  static Localize& getInstance();
  static void destroyInstance();

  std::string getLocalId() const { return localId_; }
  HMODULE getModule() const { return module_; }
  /// Where the module's file lies among its siblings; ends in "\".
  std::string getDirectory() const { return directory_; }
  std::string getKeyPath(int selector) const;
  std::string getRootPath() const { return rootPath_; }
  std::string getBrandKey() const { return brandKey_; }
  bool isNonInkjetProduct() const { return nonInkjet_; }

  /// The name of the model that the product was installed for; raises when the registry does not have it.
  std::string getDefaultPrinterModelId() const;
  /// The same as people read it: "Vorn 100" for "Vorn_100".
  std::string getModelName() const;
  /// How the spooler knows the product's print monitor: "Vorn 100 Port".
  std::string getPrintMonitorName() const { return getModelName() + " Port"; }
  /// Whether there is one: then the product is installed.
  bool hasDefaultModelName() const;
  /// Its vendor and product id; 0 when the registry does not have it.
  DWORD getDefaultModelId();

  /// Whether a device that says this about itself is of the product's brand.
  bool supportsVendor(const std::string& deviceId) const;

private:
  explicit Localize(HMODULE module);

  HMODULE module_;
  std::string directory_;
  std::string localId_;
  std::string brandKey_;
  std::string rootPath_;
  std::string keyPaths_[kScratchKey + 1];
  bool nonInkjet_;
  std::atomic<DWORD> defaultModelId_ = 0;
};

}  // namespace kiv
