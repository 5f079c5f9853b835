#include "core/device/Visit.h"

#include "core/device/Transports.h"

namespace kiv {

int visit(Device& device, Connectable& connection, const std::string& visitorName, Data* data) {
  VisitorManager& manager = Transports::getInstance().getVisitorManager(device.getProperties());
  auto giveBack = [&](Visitor* visitor) { manager.doRelease(visitor); };
  std::unique_ptr<Visitor, decltype(giveBack)> visitor(manager.doGet(visitorName), giveBack);
  if (data) visitor->setData(data);  // some bring their own
  visitor->setDevice(&device);
  connection.accept(*visitor);
  return visitor->getResult();
}

int exchange(Device& device, Connectable& connection, const std::string& visitorName, Data& request) {
  request.setStatus(ERROR_SUCCESS);
  int result = visit(device, connection, visitorName, &request);
  return result ? result : request.getStatus();
}

}  // namespace kiv
