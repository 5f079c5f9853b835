/*
 * Traces the name of the requested connection and leaves the lookup itself to Device.
 */
#include "core/Hid.h"

#include "framework/Logger.h"

namespace kiv {

Hid::~Hid() = default;

Connectable* Hid::doGetConnection(const std::string& name) {
  TraceScope trace(category::kServer, [&] { return StringBuilder("Hid::doGetConnection() ") << name; });
  return Device::doGetConnection(name);
}

}  // namespace kiv
