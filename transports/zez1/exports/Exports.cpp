// VR__zez1, the transport for printers on the network that speak ZEZ1: the functions that the system library calls a plug-in by.
// Any thread may call them. The managers are made when they are first asked for, also before the start. They stay valid until
// the end.

#include "framework/Logger.h"
#include "transports/common/CopyText.h"
#include "transports/zez1/Zez1ConnectionManager.h"
#include "transports/zez1/Zez1Discoverer.h"
#include "transports/zez1/Zez1Main.h"
#include "transports/zez1/Zez1VisitorManager.h"

using namespace kiv;

namespace {

HINSTANCE self;

int tell(const char* operation, const char* text, char* buffer, DWORD size, DWORD* needed) {
  TraceScope trace(category::kZez1Transport, operation);
  return trace.result(copyText(text, buffer, size, needed));
}

int doNothing(const char* operation) {
  TraceScope trace(category::kZez1Transport, operation);
  return trace.result(ERROR_SUCCESS);
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  self = module;
  if (reason == DLL_PROCESS_ATTACH) DisableThreadLibraryCalls(module);
  return TRUE;
}

extern "C" {

__declspec(dllexport) int TransportInitialize() {
  return guard([] { return Zez1Main::start(self); });
}

__declspec(dllexport) int TransportUninitialize() {
  return guard(Zez1Main::end);
}

__declspec(dllexport) int TransportGetName(char* buffer, DWORD size, DWORD* needed) {
  return tell("TransportGetName()", "ZEZ1", buffer, size, needed);
}

/// A property text.
__declspec(dllexport) int TransportGetInfo(char* buffer, DWORD size, DWORD* needed) {
  return tell("TransportGetInfo()",
              "<Transport>ZEZ1</Transport><TransportType>NETWORK_TRANSPORT</TransportType>", buffer, size,
              needed);
}

__declspec(dllexport) int TransportInstall() {
  return doNothing("TransportInstall()");
}

__declspec(dllexport) int TransportUninstall() {
  return doNothing("TransportUninstall()");
}

__declspec(dllexport) ConnectionManager* TransportGetConnectionManager() {
  return &Zez1ConnectionManager::getInstance();
}

__declspec(dllexport) VisitorManager* TransportGetVisitorManager() {
  return &Zez1VisitorManager::getInstance();
}

__declspec(dllexport) Discoverer* TransportGetDiscoverer() {
  return &Zez1Discoverer::getInstance();
}

}  // extern "C"
