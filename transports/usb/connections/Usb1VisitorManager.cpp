#include "transports/usb/connections/Usb1VisitorManager.h"

#include "framework/base/Singleton.h"
#include "framework/log/Logger.h"
#include "transports/usb/connections/Usb1NullVisitor.h"

namespace kiv {
namespace {

Singleton<Usb1VisitorManager> instance;

}  // namespace

Usb1VisitorManager::Usb1VisitorManager() {
  log(category::kUsb1Transport, kLogDetail, "Usb1VisitorManager::Usb1VisitorManager: ");
}

Usb1VisitorManager& Usb1VisitorManager::getInstance() {
  return instance.get([] { return new Usb1VisitorManager; });
}

void Usb1VisitorManager::destroyInstance() {
  instance.destroy();
}

void Usb1VisitorManager::addVisitor(const Usb1Visitor& visitor) {
  CriticalSectionLock lock(lock_);
  visitors_.emplace(visitor.getRegistrationName(), &visitor);
}

Visitor* Usb1VisitorManager::doGet(const std::string& name) {
  CriticalSectionLock lock(lock_);
  auto found = visitors_.find(name);
  std::unique_ptr<Usb1Visitor> visitor =
      found == visitors_.end() ? std::make_unique<Usb1NullVisitor>() : found->second->clone();
  log(category::kUsb1Transport, kLogDetail, [&] {
    return StringBuilder("Usb1VisitorManager::doGet(")
           << name << "): " << (found == visitors_.end() ? "not found, rc=" : "found, rc=")
           << visitor->getRegistrationName();
  });
  return visitor.release();
}

}  // namespace kiv
