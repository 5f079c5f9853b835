#include "tools/common/InstallToPort.h"

#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {

static constexpr char kInstallToPort[] = "InstallToPort";

static std::string choiceKey() {
  const Localize& product = Localize::getInstance();
  return product.getBrandKey() + "\\CustomInstall\\" + product.getLocalId();
}

void recordInstallToPort(const std::string& portName) {
  RegistryKey(choiceKey(), true).setValue(kInstallToPort, portName);
}

void forgetInstallToPort() {
  const std::string key = choiceKey();
  if (registryKeyExists(key, HKEY_LOCAL_MACHINE)) RegistryKey(key).deleteValue(kInstallToPort);
}

}  // namespace kiv
