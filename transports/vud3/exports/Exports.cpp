// VR__vud3, the transport for devices on the network: the functions that the system library calls a plug-in by. Any thread may
// call them. The managers are made when they are first asked for, also before the start. They stay valid until the end.

#include "framework/Logger.h"
#include "transports/common/CopyText.h"
#include "transports/vud3/Vud3ConnectionManager.h"
#include "transports/vud3/Vud3Discoverer.h"
#include "transports/vud3/Vud3Main.h"
#include "transports/vud3/Vud3VisitorManager.h"

using namespace kiv;

namespace {

HINSTANCE self;

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  self = module;
  if (reason == DLL_PROCESS_ATTACH) DisableThreadLibraryCalls(module);
  return TRUE;
}

extern "C" {

__declspec(dllexport) int TransportInitialize() {
  return guard([] { return Vud3Main::start(self); });
}

__declspec(dllexport) int TransportUninitialize() {
  return guard(Vud3Main::end);
}

__declspec(dllexport) int TransportGetName(char* buffer, DWORD size, DWORD* needed) {
  TraceScope trace(category::kVud3Transport, "TransportGetName() ");
  return copyText("VUD3", buffer, size, needed);
}

/// A property text.
__declspec(dllexport) int TransportGetInfo(char* buffer, DWORD size, DWORD* needed) {
  TraceScope trace(category::kVud3Transport, "TransportGetInfo() ");
  return trace.result(copyText("<Transport>VUD3</Transport><TransportType>NETWORK_TRANSPORT</TransportType>",
                               buffer, size, needed));
}

__declspec(dllexport) int TransportInstall() {
  return guard(Vud3Main::install);
}

__declspec(dllexport) int TransportUninstall() {
  return guard(Vud3Main::uninstall);
}

__declspec(dllexport) ConnectionManager* TransportGetConnectionManager() {
  return &Vud3ConnectionManager::getInstance();
}

__declspec(dllexport) VisitorManager* TransportGetVisitorManager() {
  return &Vud3VisitorManager::getInstance();
}

/// Null when it cannot be had.
__declspec(dllexport) Discoverer* TransportGetDiscoverer() {
  Discoverer* discoverer = nullptr;
  guard([&] { discoverer = &Vud3Discoverer::getInstance(); });
  return discoverer;
}

}  // extern "C"
