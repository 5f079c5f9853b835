// VR__usb1, the transport for devices on USB.

#include "framework/log/Logger.h"
#include "transports/common/TransportExports.h"
#include "transports/usb/Usb1Main.h"
#include "transports/usb/connections/Usb1ConnectionManager.h"
#include "transports/usb/connections/Usb1VisitorManager.h"
#include "transports/usb/search/Usb1DiscovererManager.h"

namespace kiv {
namespace {

int tell(int code, const char* success, const char* failure = "") {
  log(category::kUsb1Transport, kLogDetail, code == ERROR_SUCCESS ? success : failure);
  return code;
}

struct Plugin : Usb1Main {
  using Connections = Usb1ConnectionManager;
  using Visitors = Usb1VisitorManager;
  using Devices = Usb1DiscovererManager;

  static int install() { return tell(ERROR_SUCCESS, "Usb1Main::TransportInstall: no op."); }
  static int uninstall() { return tell(ERROR_SUCCESS, "Usb1Main::TransportUninstall: no op."); }
  static int getName(TextRequest request) {
    return tell(request.answer("USB1"), "rc=QEN_ERROR_SUCCES", "rc=QEN_ERROR_INSUFFICIENT_BUFFER");
  }
  static int getInfo(TextRequest request) {
    return tell(request.answer("<Transport>USB1</Transport><TransportType>LOCAL_TRANSPORT</TransportType>"),
                "QEN_ERROR_SUCCESS", "QEN_ERROR_INSUFFICIENT_BUFFER");
  }
};

}  // namespace
}  // namespace kiv

KIV_TRANSPORT_EXPORTS(kiv::Plugin)
