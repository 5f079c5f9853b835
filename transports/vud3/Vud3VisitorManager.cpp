#include "transports/vud3/Vud3VisitorManager.h"

#include "framework/Singleton.h"
#include "transports/vud3/Vud3Visitors.h"

namespace kiv {
namespace {

Singleton<Vud3VisitorManager> instance;

}  // namespace

template <class Own>
void Vud3VisitorManager::add() {
  visitors_.emplace(Own::kName, std::make_unique<Own>());
}

Vud3VisitorManager::Vud3VisitorManager() {
  add<Vud3CacheVisitor>();
  add<Vud3NpaDataVisitor>();
  add<Vud3EscCommandVisitor>();
  add<Vud3OpenHidVisitor>();
  add<Vud3SetIpAddressVisitor>();
}

Vud3VisitorManager& Vud3VisitorManager::getInstance() {
  return instance.get([] { return new Vud3VisitorManager; });
}

void Vud3VisitorManager::destroyInstance() {
  instance.destroy();
}

Visitor* Vud3VisitorManager::doGet(const std::string& name) {
  auto found = visitors_.find(name);
  return found == visitors_.end() ? new Vud3NullVisitor : found->second->clone().release();
}

}  // namespace kiv
