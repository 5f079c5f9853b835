/*
 * Gives the fallbacks for a filter that overrides only some of the four calls: authorizing says
 * no, updating changes nothing, and each leaves a trace.
 */
#include "transports/usb/search/Usb1Authorization.h"

#include "framework/log/Logger.h"

namespace kiv {
namespace {

// Returns false so that a filter registered under the wrong name serves nothing instead of
// everything.
bool refuseAll(const char* operation) {
  TraceScope trace(category::kUsb1TransportDiscovery, operation);
  trace.log("Are you sure you should be calling this function?");
  trace.setResult("false");
  return false;
}

}  // namespace

bool Usb1Authorization::doAuthorize(const UsbEndpoint&) {
  return refuseAll("Usb1Authorization::doAuthorize(UsbEndpoint): ");
}

bool Usb1Authorization::doAuthorize(const UsbDevice&) {
  return refuseAll("Usb1Authorization::doAuthorize(UsbDevice): ");
}

// Filters that have no use for a scanner's text get here too, since the manager sends it to all of
// them.
void Usb1Authorization::doUpdate(const std::string& text) {
  TraceScope trace(category::kUsb1TransportDiscovery,
                   [&] { return StringBuilder("Usb1Authorization::doUpdate(") << text << ")"; });
}

void Usb1Authorization::doUpdate() {
  TraceScope trace(category::kUsb1TransportDiscovery, "Usb1Authorization::doUpdate(): ");
  trace.log("Are you sure you should be calling this function?");
}

}  // namespace kiv
