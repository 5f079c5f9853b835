// VR__vire, the peer-to-peer loader server. Windows 9x starts no host for a client on another computer; this program
// runs there from the start of Windows on, and starts the system when it is asked to. It has no arguments, and always
// ends with 0.

#include "framework/base/Exception.h"
#include "framework/base/Handle.h"
#include "framework/log/BasicLogger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"
#include "tools/VR__vire/Dcom.h"
#include "tools/VR__vire/PplKivHolder.h"
#include "tools/VR__vire/RpcServer.h"

using namespace kiv;

namespace {

/// It is, until somebody says otherwise.
bool isPeerToPeerEnabled() {
  RegistryKey brand(Localize::getInstance().getBrandKey(), true);
  DWORD isEnabled = 1;
  if (!brand.getValue("Enable P2P", isEnabled)) brand.setValue("Enable P2P", isEnabled);
  return isEnabled;
}

/// When none is, this one is from now on. Asking and making are one step: with Windows, the entry "run" and the print
/// monitor's installation start two copies at the same moment.
bool isAnotherServerRunning() {
  static Handle marker;
  std::string name = Localize::getInstance().getLocalId() + "vireStarter";
  Handle event(CreateEventA(nullptr, FALSE, FALSE, name.c_str()));
  if (event && GetLastError() == ERROR_ALREADY_EXISTS) return true;
  marker = std::move(event);
  return false;
}

void run() {
  Localize::createInstance(nullptr);
  if (!isPeerToPeerEnabled()) return restoreDcom();
  enableDcom();
  if (isAnotherServerRunning()) return;

  BasicLogger::createInstance();
  PplKivHolder::getInstance();
  RpcServer::getInstance().start();
  RpcServer::destroyInstance();
  PplKivHolder::destroyInstance();
  BasicLogger::destroyInstance();
}

}  // namespace

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR, int) {
  guard(run);
  return 0;
}
