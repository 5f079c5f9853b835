#include "core/panels/Hid.h"

#include "framework/log/Logger.h"

namespace kiv {

Hid::~Hid() = default;

Connectable* Hid::doGetConnection(const std::string& name) {
  TraceScope trace(category::kServer, [&] { return StringBuilder("Hid::doGetConnection() ") << name; });
  return Device::doGetConnection(name);
}

}  // namespace kiv
