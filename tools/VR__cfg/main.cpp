#include "framework/base/Handle.h"
#include "framework/base/SharedAccess.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "tools/VR__cfg/ConfigUtility.h"

using namespace kiv;

namespace {

int run() {
  Localize::createInstance(nullptr);
  BasicLogger::createInstance();

  // One for all brands and users. Asking and making are one step, or two copies could both find nothing.
  SharedAccess everyone("ConfigUtility", SourcePlace::here());
  const Handle marker(
      CreateEventA(everyone.get(), TRUE, TRUE, "nubo_configuration_utility_process_duplicate"));
  if (!marker) throwLastError("Event::createEvent() failed");
  if (GetLastError() == ERROR_ALREADY_EXISTS) {
    log(category::kCfgUtil, kLogError, "ConfigUtility already running.  Exiting");
    return ERROR_BUSY;
  }
  return ConfigUtility(CommandLine(GetCommandLineA())).run();
}

}  // namespace

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR, int) {
  const int code = guard(run);
  BasicLogger::destroyInstance();
  return code;
}
