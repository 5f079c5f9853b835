#pragma once
#include <optional>
#include <string>

#include "framework/settings/RegistryKey.h"

namespace kiv {

/// Numbers and texts below HKEY_LOCAL_MACHINE that the driver only reads. What is missing, the key itself too, is as good
/// as not set.
class PrinterKey {
public:
  explicit PrinterKey(const std::string& path);

  explicit operator bool() const { return key_.has_value(); }
  DWORD getNumber(const char* name, DWORD otherwise = 0);
  std::string getText(const char* name);

private:
  std::optional<RegistryKey> key_;
};

/// Where a printer keeps what is learned about it, below the product's own key. Its name stays when a person renames the
/// printer.
std::string findSettingsKey(const std::string& registryBase, HANDLE printer);

}  // namespace kiv
