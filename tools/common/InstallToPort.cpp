#include "tools/common/InstallToPort.h"

#include "framework/Localize.h"
#include "framework/RegistryKey.h"

namespace kiv {

void recordInstallToPort(const std::string& portName) {
  const Localize& product = Localize::getInstance();
  RegistryKey(product.getBrandKey() + "\\CustomInstall\\" + product.getLocalId(), true)
      .setValue("InstallToPort", portName);
}

}  // namespace kiv
