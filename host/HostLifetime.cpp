#include "host/HostLifetime.h"

#include "framework/libraries/ServerGuids.h"
#include "framework/log/BasicLogger.h"
#include "framework/settings/Localize.h"
#include "host/EventClients.h"
#include "host/KivSystem.h"

namespace kiv {

HostLifetime::HostLifetime() {
  Localize::createInstance(nullptr);
  BasicLogger::createInstance();
  ServerGuids::getInstance();
  KivSystem::getInstance();
  network_ = std::make_unique<BasicDll<>>("netapi32");
}

HostLifetime::~HostLifetime() {
  network_.reset();
  EventClients::close();
  KivSystem::destroyInstance();
  ServerGuids::destroyInstance();
  BasicLogger::destroyInstance();
  Localize::destroyInstance();
}

}  // namespace kiv
