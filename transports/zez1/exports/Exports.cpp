// VR__zez1, the transport for printers on the network that speak in numbered datagrams.

#include "framework/log/Logger.h"
#include "transports/common/TransportExports.h"
#include "transports/zez1/Zez1Main.h"
#include "transports/zez1/connections/Zez1ConnectionManager.h"
#include "transports/zez1/connections/Zez1VisitorManager.h"
#include "transports/zez1/search/Zez1Discoverer.h"

namespace kiv {
namespace {

int tell(const char* operation, int code = ERROR_SUCCESS) {
  return TraceScope(category::kZez1Transport, operation).result(code);
}

struct Plugin : Zez1Main {
  using Connections = Zez1ConnectionManager;
  using Visitors = Zez1VisitorManager;
  using Devices = Zez1Discoverer;

  static int install() { return tell("TransportInstall()"); }
  static int uninstall() { return tell("TransportUninstall()"); }
  static int getName(TextRequest request) { return tell("TransportGetName()", request.answer("ZEZ1")); }
  static int getInfo(TextRequest request) {
    return tell(
        "TransportGetInfo()",
        request.answer("<Transport>ZEZ1</Transport><TransportType>NETWORK_TRANSPORT</TransportType>"));
  }
};

}  // namespace
}  // namespace kiv

KIV_TRANSPORT_EXPORTS(kiv::Plugin)
