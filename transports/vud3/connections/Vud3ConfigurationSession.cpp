#include "transports/vud3/connections/Vud3ConfigurationSession.h"

#include "transports/vud3/connections/Vud3ConnectionFactories.h"
#include "transports/vud3/connections/Vud3VisitorManager.h"
#include "transports/vud3/search/Vud3Configurer.h"

namespace kiv {

int Vud3ConfigurationSession::setDeviceAddress(const std::string& properties) {
  return Vud3Configurer(Vud3ConnectionFactories::getInstance(), Vud3VisitorManager::getInstance())
      .setIpAddress(properties);
}

}  // namespace kiv
