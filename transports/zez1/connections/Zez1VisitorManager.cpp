#include "transports/zez1/connections/Zez1VisitorManager.h"

#include "framework/log/Logger.h"
#include "transports/zez1/connections/Zez1Visitors.h"

namespace kiv {

Visitor* Zez1VisitorManager::doGet(const std::string& name) {
  TraceScope trace(category::kZez1Transport,
                   [&] { return StringBuilder("Zez1VisitorManager::doGet() name=") << name; });
  return copyVisitor<Zez1NullVisitor, Zez1CacheVisitor, Zez1NpaVisitor, Zez1SetIpAddressVisitor>(name);
}

void Zez1VisitorManager::doRelease(Visitor* visitor) {
  const std::string name = visitor ? visitor->getName() : "";
  TraceScope trace(category::kZez1Transport,
                   [&] { return StringBuilder("Zez1VisitorManager::doRelease() name=") << name; });
  VisitorManager::doRelease(visitor);
}

}  // namespace kiv
