/*
 * Sets the properties on the visited device before asking it to update; the update's result goes
 * to the trace only, not to the visitor.
 */
#include "transports/usb/connections/Usb1DiscoveryVisitor.h"

#include "framework/devices/ConnectionOwner.h"
#include "framework/log/Logger.h"

namespace kiv {

void Usb1DiscoveryVisitor::doAtDevice(Connectable& device, Connectable*) {
  TraceScope trace(category::kUsb1Transport, "Usb1DiscoveryVisitor::doAtDevice: ");
  auto& owner = static_cast<ConnectionOwner&>(device);
  owner.doSetProperties(properties_);
  trace.setResult(owner.doUpdate());
}

}  // namespace kiv
