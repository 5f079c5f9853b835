#pragma once
// The nine functions that the system library calls a plug-in by, and the module's entry point. A transport says
// in one class what is its own:
//
//   struct Plugin {
//     static int start(HMODULE module);     // these answer 0 or a Win32 code, and may raise
//     static int end();
//     static int install();
//     static int uninstall();
//     static int getName(TextRequest request);
//     static int getInfo(TextRequest request);   // a property text
//     using Connections = ...;              // singletons: its ConnectionManager,
//     using Visitors = ...;                 // its VisitorManager
//     using Devices = ...;                  // and its Discoverer
//   };
//   KIV_TRANSPORT_EXPORTS(Plugin)
//
// The small one to copy is outside/transport/FiledTransport.cpp. A new transport is entered in the .loc files of
// setup, and four tables know its name: core/calls/SystemEnumeration.cpp, framework/settings/LocalizedSettings.cpp
// (if it is for the network), bce/Ports.cpp and outside/rlqx/PrinterWatch.cpp.
//
// Any thread may call the functions. The singletons are made when they are first asked for, also before the
// start, and stay valid until the end; one that cannot be made is null.

#include <windows.h>

#include "framework/base/Exception.h"
#include "framework/devices/ConnectionManager.h"
#include "framework/devices/Discoverer.h"
#include "framework/devices/VisitorManager.h"
#include "transports/common/CopyText.h"

namespace kiv {

/// Where a plug-in is to write what it tells about itself.
struct TextRequest {
  char* buffer;
  DWORD size;
  DWORD* needed;

  int answer(std::string_view text) const { return copyText(text, buffer, size, needed); }
};

template <class Single>
Single* findOrMake() {
  Single* single = nullptr;
  guard([&] { single = &Single::getInstance(); });
  return single;
}

}  // namespace kiv

#define KIV_TRANSPORT_EXPORTS(Plugin)                                                              \
  static HINSTANCE transportModule;                                                                \
  BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {                                  \
    transportModule = module;                                                                      \
    if (reason == DLL_PROCESS_ATTACH) DisableThreadLibraryCalls(module);                           \
    return TRUE;                                                                                   \
  }                                                                                                \
  extern "C" __declspec(dllexport) int TransportInitialize() {                                     \
    return kiv::guard([] { return Plugin::start(transportModule); });                              \
  }                                                                                                \
  extern "C" __declspec(dllexport) int TransportUninitialize() {                                   \
    return kiv::guard(Plugin::end);                                                                \
  }                                                                                                \
  extern "C" __declspec(dllexport) int TransportInstall() {                                        \
    return kiv::guard(Plugin::install);                                                            \
  }                                                                                                \
  extern "C" __declspec(dllexport) int TransportUninstall() {                                      \
    return kiv::guard(Plugin::uninstall);                                                          \
  }                                                                                                \
  extern "C" __declspec(dllexport) int TransportGetName(char* buffer, DWORD size, DWORD* needed) { \
    return kiv::guard([=] { return Plugin::getName({buffer, size, needed}); });                    \
  }                                                                                                \
  extern "C" __declspec(dllexport) int TransportGetInfo(char* buffer, DWORD size, DWORD* needed) { \
    return kiv::guard([=] { return Plugin::getInfo({buffer, size, needed}); });                    \
  }                                                                                                \
  extern "C" __declspec(dllexport) kiv::ConnectionManager* TransportGetConnectionManager() {       \
    return kiv::findOrMake<Plugin::Connections>();                                                 \
  }                                                                                                \
  extern "C" __declspec(dllexport) kiv::VisitorManager* TransportGetVisitorManager() {             \
    return kiv::findOrMake<Plugin::Visitors>();                                                    \
  }                                                                                                \
  extern "C" __declspec(dllexport) kiv::Discoverer* TransportGetDiscoverer() {                     \
    return kiv::findOrMake<Plugin::Devices>();                                                     \
  }
