#include "transports/usb/connections/Usb1VisitorManager.h"

#include "framework/log/Logger.h"
#include "transports/usb/connections/Usb1NullVisitor.h"

namespace kiv {

Usb1VisitorManager::Usb1VisitorManager() {
  log(category::kUsb1Transport, kLogDetail, "Usb1VisitorManager::Usb1VisitorManager: ");
}

void Usb1VisitorManager::addVisitor(const Usb1Visitor& visitor) {
  CriticalSectionLock lock(lock_);
  visitors_.emplace(visitor.getRegistrationName(), &visitor);
}

Visitor* Usb1VisitorManager::doGet(const std::string& name) {
  CriticalSectionLock lock(lock_);
  auto found = visitors_.find(name);
  const bool isFound = found != visitors_.end();
  std::unique_ptr<Usb1Visitor> visitor =
      isFound ? found->second->clone() : std::make_unique<Usb1NullVisitor>();
  log(category::kUsb1Transport, kLogDetail, [&] {
    return StringBuilder("Usb1VisitorManager::doGet(")
           << name << "): " << (isFound ? "found, rc=" : "not found, rc=") << visitor->getRegistrationName();
  });
  return visitor.release();
}

}  // namespace kiv
