// VR__dude, the system library: the functions through which everything else reaches a device.

#include "core/calls/System.h"
#include "core/calls/exports/ExportFrame.h"

// Windows calls this under its loader lock, so it only notes the module's handle. Thread notices
// are switched off because nothing here uses them.
BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_ATTACH) {
    DisableThreadLibraryCalls(module);
    kiv::System::setModule(module);
  }
  return TRUE;
}

namespace kiv {
namespace {

// Traced at both ends unless specialized below. A specialization has to stand before KIV_EXPORT
// first uses its call.
template <class Call>
struct Export : ExportFrame<Call> {};

/// These leave their own lines, or none.
template <class Call>
struct Untraced : ExportFrame<Call> {
  // Hides the run of ExportFrame and goes straight to call, so missing arguments are still refused
  // and exceptions still stay inside.
  template <class... Values>
  static LONG run(typename ExportFrame<Call>::Function* operation, Values... values) {
    return ExportFrame<Call>::call(operation, values...);
  }
};
template <>
struct Export<api::KivInitialize> : Untraced<api::KivInitialize> {};
template <>
struct Export<api::KivUninitialize> : Untraced<api::KivUninitialize> {};
template <>
struct Export<api::KivInstall> : Untraced<api::KivInstall> {};
template <>
struct Export<api::KivUninstall> : Untraced<api::KivUninstall> {};

template <>
struct Export<api::KivGetClientId> : ExportFrame<api::KivGetClientId> {
  static LONG run(Function* operation, LONG* clientId, const char* computer) {
    // Only logs; the refusal itself comes from call.
    if (!clientId) log(category::kServer, kLogDetail, "KivGetClientId() bad parameter");
    return call(operation, clientId, computer);
  }
};

template <>
struct Export<api::KivGetLongHid> : ExportFrame<api::KivGetLongHid> {
  static LONG run(Function* operation, LONG clientId, DWORD handle, const char* key, LONG* value) {
    LONG code = call(operation, clientId, handle, key, value);
    log(category::kServer, kLogDetail, [&] {
      StringBuilder text("KivGetLongHid(clientId=");
      text << clientId << ", handle=" << handle << ", key=" << key << ") rc=" << code << ", value=0x";
      // The value is read only after a success and through a pointer that is not null, since
      // otherwise nothing meaningful need be there.
      return value && code == ERROR_SUCCESS ? text << StringBuilder(*value, 16).str() : text;
    });
    return code;
  }
};

}  // namespace

// __VA_OPT__ adds the comma only for calls with parameters, so KivInitialize becomes
// run(System::KivInitialize). With extern "C" the exported names stay free of C++ mangling.
#define KIV_EXPORT(function, method, ...)                                                      \
  extern "C" __declspec(dllexport) LONG function(KIV_PARAMETERS(__VA_ARGS__)) {                \
    return Export<api::function>::run(System::function __VA_OPT__(, ) KIV_NAMES(__VA_ARGS__)); \
  }
KIV_ALL_CALLS(KIV_EXPORT)

}  // namespace kiv
