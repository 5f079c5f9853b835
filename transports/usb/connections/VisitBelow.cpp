#include "transports/usb/connections/VisitBelow.h"

#include "framework/log/Logger.h"
#include "transports/usb/connections/Usb1NullVisitor.h"
#include "transports/usb/connections/Usb1VisitorManager.h"

namespace kiv {

void visitBelow(Connectable& component, const char* visitorName, Data& data) {
  Usb1VisitorManager& manager = Usb1VisitorManager::getInstance();
  auto release = [&](Visitor* used) { manager.doRelease(used); };
  const std::unique_ptr<Visitor, decltype(release)> visitor(manager.doGet(visitorName), release);
  if (dynamic_cast<Usb1NullVisitor*>(visitor.get())) {
    log(category::kUsb1Transport, kLogError,
        [&] { return StringBuilder("Usb1VisitorManager returned Usb1NullVisitor for ") << visitorName; });
    data.setStatus(ERROR_INTERNAL_ERROR);
    return;
  }
  visitor->setData(&data);
  visitor->setDevice(&component);
  component.acceptForSideB(*visitor);
  if (visitor->getResult() != ERROR_SUCCESS) data.setStatus(visitor->getResult());
}

}  // namespace kiv
