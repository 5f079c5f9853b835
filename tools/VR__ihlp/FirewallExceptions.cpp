/*
 * Opens the Windows firewall for the installed programs, or for COM calls from other computers.
 * Both entry points first ask whether the firewall may be changed and otherwise leave at once.
 * Steps that merely help, such as the launch permissions and the status program, have their
 * failures logged but not answered.
 */
#include "tools/VR__ihlp/FirewallExceptions.h"

#include "framework/libraries/Firewall.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "sharing/Permissions.h"
#include "sharing/RpcPorts.h"
#include "tools/VR__ihlp/InstalledPath.h"

namespace kiv {
namespace {

int authorize(const std::string& path, const std::string& name) {
  int code = Firewall::authorizeApplication(toWideString(path), toWideString(name), true);
  if (code != ERROR_SUCCESS)
    log(category::kInstallHelper, kLogDetail, [&] {
      return StringBuilder("AllowProgramThruFirewall() ")
             << " name=" << path << " error=" << StringBuilder(code, 16).str();
    });
  return code;
}

void SetLaunchAndActivationPermissionsCom() {
  if (int code = changeMachineLaunchRestriction("Everyone", true, true, kAllComRights))
    log(category::kInstallHelper, kLogDetail, [&] {
      return StringBuilder("SetLaunchAndActivationPermissionsCom()")
             << " ChangeMachineLaunchAndActivateACL() error=" << StringBuilder(code, 16).str();
    });
}

}  // namespace

int AllowProgramThruFirewall() {
  TraceScope trace(category::kInstallHelper, "AllowProgramThruFirewall()");
  if (!Firewall::isModificationAllowed()) return trace.result(ERROR_NOT_SUPPORTED);
  std::string model = Localize::getInstance().getDefaultPrinterModelId();
  // The code of the host is kept, as the next call's result must not replace it.
  int code = authorize(getInstalledPath("duze.exe"), model + " Server");
  authorize(getInstalledPath("rlqx.exe", "spool\\drivers\\w32x86\\3\\"), model + " Printer Status");
  return trace.result(code);
}

int AllowComThruFirewall() {
  TraceScope trace(category::kInstallHelper, "AllowComThruFirewall()");
  return trace.result(guard([&]() -> int {
    if (!Firewall::isModificationAllowed()) return ERROR_NOT_SUPPORTED;
    SetLaunchAndActivationPermissionsCom();
    openTcpPort(kEndpointMapperPort);
    // The endpoint mapper's port is open by now, as clients need it whichever range is in use.
    // Only the ports of the range are left to whoever set it.
    if (hasRpcPortRange()) {
      trace.log(" RPC key exists");
      return ERROR_SUCCESS;
    }
    int code = ERROR_SUCCESS;
    for (LONG port = kFirstRpcPort; port <= kLastRpcPort; ++port) code = openTcpPort(port);
    // Comes after the check above, which would otherwise find this range and leave its ports
    // unopened.
    setRpcPortRange();
    return code;
  }));
}

}  // namespace kiv
