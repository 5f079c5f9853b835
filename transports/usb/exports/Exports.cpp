// VR__usb1, the transport for devices on USB: the functions that the system library calls a plug-in by. Any
// thread may call them. The managers are made when they are first asked for, also before the start: then they
// know nothing. They stay valid until the end.

#include "framework/Logger.h"
#include "transports/common/CopyText.h"
#include "transports/usb/Usb1ConnectionManager.h"
#include "transports/usb/Usb1DiscovererManager.h"
#include "transports/usb/Usb1Main.h"
#include "transports/usb/Usb1VisitorManager.h"

using namespace kiv;

namespace {

HINSTANCE self;

int tell(std::string_view text, char* buffer, DWORD size, DWORD* needed, const char* copied,
         const char* tooSmall) {
  const int code = copyText(text, buffer, size, needed);
  log(category::kUsb1Transport, kLogDetail, code == ERROR_SUCCESS ? copied : tooSmall);
  return code;
}

int doNothing(const char* text) {
  log(category::kUsb1Transport, kLogDetail, text);
  return ERROR_SUCCESS;
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  self = module;
  if (reason == DLL_PROCESS_ATTACH) DisableThreadLibraryCalls(module);
  return TRUE;
}

extern "C" {

__declspec(dllexport) int TransportInitialize() {
  return guard([] { return Usb1Main::start(self); });
}

__declspec(dllexport) int TransportUninitialize() {
  return guard(Usb1Main::end);
}

__declspec(dllexport) int TransportGetName(char* buffer, DWORD size, DWORD* needed) {
  return tell("USB1", buffer, size, needed, "rc=QEN_ERROR_SUCCES", "rc=QEN_ERROR_INSUFFICIENT_BUFFER");
}

/// A property text.
__declspec(dllexport) int TransportGetInfo(char* buffer, DWORD size, DWORD* needed) {
  return tell("<Transport>USB1</Transport><TransportType>LOCAL_TRANSPORT</TransportType>", buffer, size,
              needed, "QEN_ERROR_SUCCESS", "QEN_ERROR_INSUFFICIENT_BUFFER");
}

__declspec(dllexport) int TransportInstall() {
  return doNothing("Usb1Main::TransportInstall: no op.");
}

__declspec(dllexport) int TransportUninstall() {
  return doNothing("Usb1Main::TransportUninstall: no op.");
}

__declspec(dllexport) ConnectionManager* TransportGetConnectionManager() {
  return &Usb1ConnectionManager::getInstance();
}

__declspec(dllexport) VisitorManager* TransportGetVisitorManager() {
  return &Usb1VisitorManager::getInstance();
}

__declspec(dllexport) Discoverer* TransportGetDiscoverer() {
  return &Usb1DiscovererManager::getInstance();
}

}  // extern "C"
