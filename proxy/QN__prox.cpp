// The calls of IKiv and IEvents on their way between processes, derived from the list of all calls: for each
// argument it says how it travels.
//
// Each product has ids of its own for these interfaces, and its own copy of this library, whose name says which
// product that is.

#include <rpcproxy.h>

#include "api/IKiv.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/settings/Brand.h"

namespace kiv {
namespace {

/// In the order of api::Travel.
using Carriers = std::tuple<ndr::Number, ndr::Text, ndr::Bytes, ndr::Buffer, ndr::Result, ndr::InOut,
                            ndr::Record, ndr::Record, ndr::Object, ndr::Nothing>;

template <class Argument>
struct Carrier : std::tuple_element_t<static_cast<size_t>(Argument::kTravel), Carriers> {};
template <class Argument>
requires(Argument::kTravel == api::Travel::kBytes &&
         Argument::kRefuser == api::kNobody) struct Carrier<Argument> : ndr::OptionalBytes {
};

#define KIV_CARRIER(argument) Carrier<api::argument>

/// Lists are written with a comma before each item.
template <class, class... Methods>
using Interface = ndr::Interface<Methods...>;

#define KIV_CALL(function, method, ...) \
  , ndr::Method<&IKiv::method, ndr::Result, KIV_LIST(KIV_CARRIER, __VA_ARGS__)>
using Server = Interface<void KIV_CALLS(KIV_CALL)>;
#undef KIV_CALL

#define KIV_EVENT(method, ...) , ndr::Method<&IEvents::method, KIV_LIST(KIV_CARRIER, __VA_ARGS__)>
using Events = Interface<void KIV_EVENTS(KIV_EVENT)>;
#undef KIV_EVENT

HINSTANCE self;
ServerGuids ids;
CStdPSFactoryBuffer factory;

const ProxyInterface kInterfaces[] = {Server::describe("IKiv", ids.serverInterface),
                                      Events::describe("IEvents", ids.eventSink)};
const ProxyFileInfo kFile = {kInterfaces, std::size(kInterfaces)};

/// A missing setting leaves its id as it is; false for one that is no id.
bool read(const std::string& localId, const char* name, GUID& id) {
  char text[39];
  return getLocalizedString(self, localId.c_str(), name, text, sizeof text) != ERROR_SUCCESS ||
         stringToGUID(text, id) == ERROR_SUCCESS;
}

bool readIds() {
  std::string localId;
  return getLocalId(self, localId) && read(localId, "ServerIID", ids.serverInterface) &&
         read(localId, "ServerCLSID", ids.serverClass) && read(localId, "EventSinkIID", ids.eventSink);
}

}  // namespace
}  // namespace kiv

using namespace kiv;

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  self = module;
  if (reason != DLL_PROCESS_ATTACH) return TRUE;
  DisableThreadLibraryCalls(module);
  return readIds();
}

// The library's class has the id of the first interface.

extern "C" __declspec(dllexport) HRESULT DllGetClassObject(REFCLSID clsid, REFIID iid, void** object) {
  return NdrDllGetClassObject(clsid, iid, object, &kFile, &ids.serverInterface, &factory);
}
extern "C" __declspec(dllexport) HRESULT DllCanUnloadNow() {
  return NdrDllCanUnloadNow(&factory);
}
extern "C" __declspec(dllexport) HRESULT DllRegisterServer() {
  readIds();
  return NdrDllRegisterProxy(self, &kFile, &ids.serverInterface);
}
extern "C" __declspec(dllexport) HRESULT DllUnregisterServer() {
  readIds();
  return NdrDllUnregisterProxy(self, &kFile, &ids.serverInterface);
}
