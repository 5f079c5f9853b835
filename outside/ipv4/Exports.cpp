#include "outside/ipv4/Ipv4Devices.h"
#include "protocols/properties/Properties.h"
#include "transports/common/TransportExports.h"
#include "transports/vud3/Vud3Main.h"
#include "transports/vud3/connections/Vud3ConnectionManager.h"
#include "transports/vud3/connections/Vud3Visitor.h"
#include "transports/vud3/connections/Vud3VisitorManager.h"

namespace kiv {
namespace {

/// A print server takes whatever is written into its record.
class Ipv4Visitors : public Vud3VisitorManager {
public:
  static Ipv4Visitors& getInstance() {
    static Ipv4Visitors instance;
    return instance;
  }
  Visitor* doGet(const std::string& name) override {
    if (isWriteableProperty(name)) return std::make_unique<Vud3Visitor>().release();
    return Vud3VisitorManager::doGet(name);
  }
};

struct Plugin {
  using Connections = Vud3ConnectionManager;
  using Visitors = Ipv4Visitors;
  using Devices = Ipv4Devices;

  static int start(HMODULE module) { return Vud3Main::start(module); }
  static int end() { return Vud3Main::end(); }
  static void install() {}
  static void uninstall() {}
  static int getName(TextRequest request) { return request.answer("IPv4"); }
  static int getInfo(TextRequest request) {
    return request.answer("<Transport>IPv4</Transport><TransportType>NETWORK_TRANSPORT</TransportType>");
  }
};

}  // namespace
}  // namespace kiv

KIV_TRANSPORT_EXPORTS(kiv::Plugin)
