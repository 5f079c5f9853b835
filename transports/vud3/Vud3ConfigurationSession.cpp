#include "transports/vud3/Vud3ConfigurationSession.h"

#include "transports/vud3/Vud3Configurer.h"
#include "transports/vud3/Vud3ConnectionFactories.h"
#include "transports/vud3/Vud3VisitorManager.h"

namespace kiv {

int Vud3ConfigurationSession::setDeviceAddress(const std::string& properties) {
  return Vud3Configurer(Vud3ConnectionFactories::getInstance(), Vud3VisitorManager::getInstance())
      .setIpAddress(properties);
}

}  // namespace kiv
