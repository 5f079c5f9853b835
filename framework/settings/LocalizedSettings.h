#pragma once
#include "framework/settings/RegistrySettings.h"

namespace kiv {

/// The settings of this module's product; where they are comes from Localize. Can be made before there is a
/// Localize, since other modules may ask for one's objects before they initialise it; then every read fails.
class LocalizedSettings : public RegistrySettings {
public:
  LocalizedSettings();

  std::string keyPath(int selector) const override;
  /// Keeps the devices that the system remembers when the setting "DeleteStoreOnUninstall" is 0.
  bool deleteProductKeys() override;

  /// Whether the product is installed.
  virtual bool isProductKeyPresent() const;
  /// Answers 0 or 1359.
  virtual int createProductKey();
  virtual bool isNonInkjetProduct() const;
  /// The network transport to use. Answers 0, or 1168 when none is installed.
  virtual int getNetworkTransport(std::string& name);
  /// Appends the names of the supported devices of a kind, without the prefix that says the kind. Answers 0,
  /// or 1168 when the product says nothing about it.
  virtual int getSupportedDevices(std::vector<std::string>& names, const std::string& prefix);
};

}  // namespace kiv
