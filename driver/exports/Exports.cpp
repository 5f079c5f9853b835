// The library that the system loads for every device context of such a printer.

#include <cstring>

#include "driver/device/EntryPoints.h"
#include "driver/render/DriverLog.h"
#include "driver/render/EngineLibrary.h"

using namespace kiv;

extern "C" {

__declspec(dllexport) BOOL WINAPI DllEntryPoint(HINSTANCE module, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_ATTACH) {
    DisableThreadLibraryCalls(module);
    driverLog(kLogDriverFlow, "ENABLE:DllEntryPoint--Logger Loaded: Driver handle ",
              reinterpret_cast<ULONG_PTR>(module));
  }
  return TRUE;
}

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID reserved) {
  return DllEntryPoint(module, reason, reserved);
}

__declspec(dllexport) BOOL WINAPI DrvEnableDriver(ULONG engineVersion, ULONG size, DRVENABLEDATA* driver) {
  if (engineVersion < DDI_DRIVER_VERSION_NT5 || size < sizeof *driver) {
    SetLastError(ERROR_BAD_DRIVER_LEVEL);
    return FALSE;
  }
  const std::span<DRVFN> functions = driverFunctions();
  *driver = {DDI_DRIVER_VERSION_NT5, static_cast<ULONG>(functions.size()), functions.data()};
  return TRUE;
}

__declspec(dllexport) BOOL WINAPI DrvQueryDriverInfo(DWORD query, PVOID buffer, DWORD size, PDWORD needed) {
  constexpr DWORD kRunsInPrograms = 1;
  if (!buffer || size < sizeof kRunsInPrograms) {
    if (needed) *needed = sizeof kRunsInPrograms;
    SetLastError(ERROR_INSUFFICIENT_BUFFER);
    return FALSE;
  }
  if (query != DRVQUERY_USERMODE) {
    SetLastError(ERROR_BAD_DRIVER_LEVEL);
    return FALSE;
  }
  std::memcpy(buffer, &kRunsInPrograms, sizeof kRunsInPrograms);
  return TRUE;
}

__declspec(dllexport) VOID WINAPI DrvDisableDriver() {
  EngineLibrary::release();
}

}  // extern "C"
