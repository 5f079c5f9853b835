// VR__vud3, the transport for devices on the network.

#include "framework/log/Logger.h"
#include "transports/common/TransportExports.h"
#include "transports/vud3/Vud3Main.h"
#include "transports/vud3/connections/Vud3ConnectionManager.h"
#include "transports/vud3/connections/Vud3VisitorManager.h"
#include "transports/vud3/search/Vud3Discoverer.h"

namespace kiv {
namespace {

struct Plugin : Vud3Main {
  using Connections = Vud3ConnectionManager;
  using Visitors = Vud3VisitorManager;
  using Devices = Vud3Discoverer;

  static int getName(TextRequest request) {
    TraceScope trace(category::kVud3Transport, "TransportGetName() ");
    return request.answer("VUD3");
  }
  static int getInfo(TextRequest request) {
    TraceScope trace(category::kVud3Transport, "TransportGetInfo() ");
    return trace.result(
        request.answer("<Transport>VUD3</Transport><TransportType>NETWORK_TRANSPORT</TransportType>"));
  }
};

}  // namespace
}  // namespace kiv

KIV_TRANSPORT_EXPORTS(kiv::Plugin)
