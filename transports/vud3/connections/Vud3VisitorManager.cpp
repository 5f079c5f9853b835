#include "transports/vud3/connections/Vud3VisitorManager.h"

#include "transports/vud3/connections/Vud3Visitors.h"

namespace kiv {

Visitor* Vud3VisitorManager::doGet(const std::string& name) {
  return copyVisitor<Vud3NullVisitor, Vud3CacheVisitor, Vud3NpaDataVisitor, Vud3EscCommandVisitor,
                     Vud3OpenHidVisitor, Vud3SetIpAddressVisitor>(name);
}

}  // namespace kiv
