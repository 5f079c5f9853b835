// The printer's own part in its installation, which the system calls at every step: it adds the printer's entries to
// the Start menu and takes them away again. Nothing that goes wrong here may keep a device from being installed or
// removed, so the answer is always 0, but for the request to be called again when the device is there.
//
//   device's INF file  [Version] NlsFile=C:\WINDOWS\inf\start.inf   -->  shortcut INF file, see ShortCuts.h

#include <setupapi.h>

#include <cstdlib>
#include <memory>
#include <new>
#include <optional>

#include "framework/base/Exception.h"
#include "setup/coinstaller/CInfIni.h"
#include "setup/coinstaller/Devices.h"
#include "setup/coinstaller/Paths.h"
#include "setup/coinstaller/ShortCuts.h"
#include "setup/coinstaller/Surroundings.h"
#include "setup/coinstaller/Trace.h"

namespace kiv {
namespace {

std::unique_ptr<const Surroundings> surroundings;

/// The first of the device's ids: all that a text can show of the list.
std::optional<std::string> getHardwareId(HDEVINFO set, PSP_DEVINFO_DATA device) {
  trace(kFlow, "Begin getHardwareId()");
  auto ids = getDeviceRegistryProperty(set, device, SPDRP_HARDWAREID);
  if (ids)
    trace(kFlow, "SetupDiGetDeviceRegistryProperty returns: %s", ids->c_str());
  else
    trace(kFailure, "SetupDiGetDeviceRegistryProperty faild to get HWDID");
  trace(kFlow, "End getHardwareId()");
  return ids ? std::optional<std::string>(ids->c_str()) : std::nullopt;
}

std::optional<std::string> readOriginalInf(HDEVINFO set, PSP_DEVINFO_DATA device) {
  SP_DRVINFO_DATA_A driver{};
  driver.cbSize = sizeof driver;
  if (!SetupDiGetSelectedDriverA(set, device, &driver)) {
    trace(kFailure, "Fail: SetupDiGetSelectedDriver");
    return std::nullopt;
  }
  // There is no room for the hardware ids, and no need of them.
  SP_DRVINFO_DETAIL_DATA_A detail{};
  detail.cbSize = sizeof detail;
  if (!SetupDiGetDriverInfoDetailA(set, device, &driver, &detail, sizeof detail, nullptr) &&
      GetLastError() != ERROR_INSUFFICIENT_BUFFER) {
    trace(kFailure, "Fail: SetupDiGetDriverInfoDetail");
    return std::nullopt;
  }
  return detail.InfFileName;
}

std::optional<std::string> getOriginalInf(HDEVINFO set, PSP_DEVINFO_DATA device) {
  trace(kFlow, "getOriginalInf(HDEVINFO hDeviceInfoSet=%u,PSP_DEVINFO_DATA pDeviceInfoData=%08X) - ENTRY",
        lowHalf(set), lowHalf(device));
  auto path = readOriginalInf(set, device);
  trace(kFlow, "getOriginalInf() return %s - EXIT", path ? path->c_str() : "(null)");
  return path;
}

std::optional<std::string> readShortCutFile(HDEVINFO set, PSP_DEVINFO_DATA device) {
  auto deviceInf = getOriginalInf(set, device);
  if (!deviceInf) {
    trace(kFailure, "getShortCutFile couldn't get original INF");
    return std::nullopt;
  }
  auto path = CInfIni(*deviceInf).getField("Version", "NlsFile", 1);
  if (!path) {
    trace(kFailure, "getShortCutFile couldn't get value from INF");
  } else if (!doesFileExist(*path)) {
    trace(kFailure, "getShortCutFile couldn't validate ShortCut INF");
    return std::nullopt;
  }
  return path;
}

std::optional<std::string> getShortCutFile(HDEVINFO set, PSP_DEVINFO_DATA device) {
  trace(kFlow, "Begin getShortCutFile()");
  auto path = readShortCutFile(set, device);
  trace(kFlow, "End getShortCutFile()");
  return path;
}

void afterInstallation(HDEVINFO set, PSP_DEVINFO_DATA device) {
  auto id = getHardwareId(set, device);
  if (!id) {
    trace(kFailure, "Error: couldn't obtain PnP ID");
    return;
  }
  if (!isConnected(false, *id)) {
    trace(kFlow, "Device %s in not connected", id->c_str());
    return;
  }
  auto path = getShortCutFile(set, device);
  if (!path) {
    trace(kFailure, "ShortCut Coinstaller unable to locate short cut file");
    return;
  }
  trace(kFlow, "getShortCutFile returns %s", path->c_str());
  if (addShortCuts(*path) != NO_ERROR) trace(kFailure, "addShortCuts fails");
}

DWORD serve(DI_FUNCTION function, HDEVINFO set, PSP_DEVINFO_DATA device,
            const COINSTALLER_CONTEXT_DATA* context) {
  switch (function) {
    case DIF_INSTALLDEVICE:
      if (!context || !context->PostProcessing) {
        trace(kFlow, "Post Processing is required");
        return ERROR_DI_POSTPROCESSING_REQUIRED;
      }
      afterInstallation(set, device);
      return NO_ERROR;
    case DIF_REMOVE:
      trace(kFlow, "DIF_REMOVE - uninstall short-cuts");
      if (auto path = getShortCutFile(set, device)) removeShortCuts(*path);
      return NO_ERROR;
    default:
      trace(kFlow, "In Default Case statment, no action on %i", static_cast<int>(function));
      return NO_ERROR;
  }
}

/// Half of an installation is worse than none: without memory the process ends.
template <class Work>
void withMemory(Work work) {
  try {
    work();
  } catch (const std::bad_alloc&) {
    OutputDebugStringA("Insufficient memory available.  Unrecoverable error.");
    ExitProcess(1);
  }
}

}  // namespace
}  // namespace kiv

using namespace kiv;

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_ATTACH) {
    DisableThreadLibraryCalls(module);
    withMemory([] {
      openTrace();
      surroundings = std::make_unique<const Surroundings>();
    });
  } else if (reason == DLL_PROCESS_DETACH) {
    surroundings.reset();
    closeTrace();
  }
  return TRUE;
}

extern "C" __declspec(dllexport) DWORD CALLBACK
    CoInstaller(DI_FUNCTION function, HDEVINFO set, PSP_DEVINFO_DATA device,
                PCOINSTALLER_CONTEXT_DATA context) {
  trace(kFlow,
        "CoInstaller(DI_FUNCTION iInstallFunction=%i,HDEVINFO hDeviceInfoSet=%u,"
        "PSP_DEVINFO_DATA pDeviceInfoData=%08X,PCOINSTALLER_CONTEXT_DATA Context=%08X - ENTRY",
        static_cast<int>(function), lowHalf(set), lowHalf(device), lowHalf(context));
  DWORD answer = NO_ERROR;
  guard([&] { withMemory([&] { answer = serve(function, set, device, context); }); });
  trace(kFlow, "CoInstaller() returning %i - EXIT", static_cast<int>(answer));
  return answer;
}
