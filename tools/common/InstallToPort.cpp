#include "tools/common/InstallToPort.h"

#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {

void recordInstallToPort(const std::string& portName) {
  const Localize& product = Localize::getInstance();
  RegistryKey(product.getBrandKey() + "\\CustomInstall\\" + product.getLocalId(), true)
      .setValue("InstallToPort", portName);
}

}  // namespace kiv
