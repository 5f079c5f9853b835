/*
 * Passes a scanner's properties to the shared device records on an update, and traces connection
 * lookups before Device answers them.
 */
#include "core/scanning/Scanner.h"

#include "core/device/DeviceRecords.h"
#include "framework/log/Logger.h"

namespace kiv {

// A pure virtual destructor still needs a body, which derived destructors call.
Scanner::~Scanner() = default;

int Scanner::doUpdate() {
  return DeviceRecords::getInstance().updateScanner(getProperties());
}

Connectable* Scanner::doGetConnection(const std::string& name) {
  TraceScope trace(category::kServer, [&] { return StringBuilder("Scanner::doGetConnection() ") << name; });
  return Device::doGetConnection(name);
}

}  // namespace kiv
