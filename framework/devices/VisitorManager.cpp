#include "framework/devices/VisitorManager.h"

#include <memory>

namespace kiv {

Visitor* VisitorManager::doGet(const std::string&) {
  return std::make_unique<NullVisitor>().release();
}

void VisitorManager::doRelease(Visitor* visitor) {
  std::unique_ptr<Visitor> released(visitor);
}

}  // namespace kiv
