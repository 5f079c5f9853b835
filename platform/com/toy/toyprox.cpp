// Carries the calls of Toy.h between processes.

#include <rpcproxy.h>
#include <windows.h>

#include "platform/com/toy/Toy.h"

namespace {

using namespace ndr;

using Toy = Interface<Method<&IToy::add, Number, Number, Result>,                        //
                      Method<&IToy::copy, Text, OptionalBytes, Number, Buffer, Number>,  //
                      Method<&IToy::tell, Object, Number, Result>,                       //
                      Method<&IToy::keep, Object>,                                       //
                      Method<&IToy::tellKept, Number, Result>,                           //
                      Method<&IToy::fail, Number, InOut>,                                //
                      Method<&IToy::serverId, Result>,                                   //
                      Method<&IToy::caller, Buffer, Number>>;
using Listener = Interface<Method<&IToyListener::hear, Number, Result>>;

const ProxyInterface kInterfaces[] = {Toy::describe("IToy", kToy),
                                      Listener::describe("IToyListener", kToyListener)};
// The 2 is the length of `kInterfaces` and must change with it.
const ProxyFileInfo kFile = {kInterfaces, 2};

// One factory for the whole library: NdrDllGetClassObject gets it with each request, so it has to
// outlive them all.
CStdPSFactoryBuffer factory;
// Set when the library is loaded, before either registration function can run; they need it to
// tell which library to register.
HINSTANCE self;

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD, LPVOID) {
  self = module;
  return TRUE;
}

extern "C" __declspec(dllexport) HRESULT DllGetClassObject(REFCLSID clsid, REFIID iid, void** object) {
  // `kToy` does double duty: it is an interface's id and also the class id of this proxy factory.
  // The three exports must pass the same one, or the class that is registered is not the one
  // answered for here.
  return NdrDllGetClassObject(clsid, iid, object, &kFile, &kToy, &factory);
}
extern "C" __declspec(dllexport) HRESULT DllRegisterServer() {
  return NdrDllRegisterProxy(self, &kFile, &kToy);
}
extern "C" __declspec(dllexport) HRESULT DllUnregisterServer() {
  // Takes the same table as the registration, so that the same interfaces are removed.
  return NdrDllUnregisterProxy(self, &kFile, &kToy);
}
