#include "transports/vud3/Vud3Main.h"

#include "framework/libraries/Firewall.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/Setting.h"
#include "protocols/properties/PersistenceStore.h"
#include "transports/common/TransportLifetime.h"
#include "transports/ip/IpLibrary.h"
#include "transports/vud3/connections/Vud3ConnectionFactories.h"
#include "transports/vud3/connections/Vud3ConnectionManager.h"
#include "transports/vud3/connections/Vud3HidReportListener.h"
#include "transports/vud3/connections/Vud3VisitorManager.h"
#include "transports/vud3/hcp/HcpDiscoverer.h"
#include "transports/vud3/search/Vud3Discoverer.h"

namespace kiv {
namespace {

void build() {
  Vud3Discoverer::getInstance();
  Vud3ConnectionManager::getInstance();
  Vud3ConnectionFactories::getInstance();
  Vud3VisitorManager::getInstance();
}

// The connections go first: their threads use everything else. The listener has one, too.
TransportLifetime lifetime(build,
                           {Vud3HidReportListener::destroyInstance, Vud3ConnectionManager::destroyInstance,
                            Vud3ConnectionFactories::destroyInstance, Vud3VisitorManager::destroyInstance,
                            Vud3Discoverer::destroyInstance, HcpDiscoverer::destroyInstance,
                            PersistenceStore::destroyInstance, IpLibrary::destroyInstance});

/// Empty when it is not this product's: then its name has another beginning.
std::string getOwnProgram() {
  const std::string path = getModulePath(nullptr);
  return path.find(Localize::getInstance().getLocalId()) == path.npos ? "" : path;
}

std::string getProgramToAuthorize() {
  TraceScope trace(category::kVud3Transport, "IsFirewallModificationAllowed()");
  const std::string program = Firewall::isModificationAllowed() ? getOwnProgram() : "";
  trace.setResult(boolToText(!program.empty()));
  return program;
}

}  // namespace

int Vud3Main::start(HMODULE module) {
  if (int code = lifetime.start(module)) return code;
  log(category::kVud3Transport, kLogDetail, "TransportInitialize() called");
  return ERROR_SUCCESS;
}

int Vud3Main::end() {
  log(category::kVud3Transport, kLogDetail, "TransportUninitialize() called");
  lifetime.end();
  return ERROR_SUCCESS;
}

int Vud3Main::install() {
  TraceScope trace(category::kVud3Transport, "TransportInstall()");
  const std::string program = getProgramToAuthorize();
  if (program.empty() || !readSetting("ProgramFirewallExceptionsEnabled", 0)) return ERROR_SUCCESS;
  const std::string name = Localize::getInstance().getDefaultPrinterModelId() + " Server";
  bool isEnabled = false, isPresent = false;
  const std::u16string path = toWideString(program);
  Firewall::getApplicationStatus(path, isEnabled, isPresent);
  if (!isEnabled) Firewall::authorizeApplication(path, toWideString(name), true);
  return ERROR_SUCCESS;
}

int Vud3Main::uninstall() {
  TraceScope trace(category::kVud3Transport, "TransportUninstall() ");
  return trace.result(Vud3HidReportListener::getInstance().unregisterAll());
}

}  // namespace kiv
