#include "transports/vud3/Vud3VisitorManager.h"

#include "framework/base/Singleton.h"
#include "transports/vud3/Vud3Visitors.h"

namespace kiv {
namespace {

Singleton<Vud3VisitorManager> instance;

}  // namespace

Vud3VisitorManager& Vud3VisitorManager::getInstance() {
  return instance.get([] { return new Vud3VisitorManager; });
}

void Vud3VisitorManager::destroyInstance() {
  instance.destroy();
}

Visitor* Vud3VisitorManager::doGet(const std::string& name) {
  return copyVisitor<Vud3NullVisitor, Vud3CacheVisitor, Vud3NpaDataVisitor, Vud3EscCommandVisitor,
                     Vud3OpenHidVisitor, Vud3SetIpAddressVisitor>(name);
}

}  // namespace kiv
