// What all libraries that carry interfaces have in common: their proxies and stubs around the tables of
// rpcproxy.h, and their registration.

#include <algorithm>
#include <atomic>
#include <string>

#include "platform/com/ClassNames.h"
#include "platform/com/Ref.h"
#include "platform/include/rpcproxy.h"
#include "platform/include/winbase.h"
#include "platform/include/winreg.h"

namespace platform {
namespace {

/// What keeps a library in use.
class User {
public:
  explicit User(CStdPSFactoryBuffer& library) : library(library) { ++library.users; }
  ~User() { --library.users; }
  // A copy would lower the count without having raised it, and the library could be unloaded while
  // still in use.
  User(const User&) = delete;

  CStdPSFactoryBuffer& library;
};

// One object with two faces: it is connected and disconnected through IRpcProxyBuffer, while
// callers use the RpcProxy part, whose method table comes from the interface. Its identity is that
// of outer, to which the three IUnknown functions below forward.
class Proxy final : public Counted<IRpcProxyBuffer>, public RpcProxy, User {
public:
  Proxy(IUnknown& outer, const ProxyInterface& interface, CStdPSFactoryBuffer& library)
      : RpcProxy{interface.methods, nullptr, interface.iid}, User(library), outer(outer) {}

  HRESULT QueryInterface(REFIID, void** object) override { return none(object); }
  HRESULT Connect(IRpcChannelBuffer* to) override {
    channel = to;
    return S_OK;
  }
  void Disconnect() override { channel = nullptr; }

  IUnknown& outer;
};

// Holds one reference to the server, from Connect's QueryInterface until Disconnect. The exchange
// leaves null behind, so the destructor's Disconnect after an explicit one releases nothing twice.
class Stub final : public Counted<IRpcStubBuffer>, User {
public:
  Stub(const ProxyInterface& interface, CStdPSFactoryBuffer& library)
      : User(library), interface_(interface) {}
  ~Stub() override { Disconnect(); }

  HRESULT QueryInterface(REFIID, void** object) override { return none(object); }
  HRESULT Connect(IUnknown* server) override {
    return server->QueryInterface(*interface_.iid, reinterpret_cast<void**>(&server_));
  }
  void Disconnect() override {
    if (auto* server = std::exchange(server_, nullptr)) server->Release();
  }

  HRESULT Invoke(RPCOLEMESSAGE* message, IRpcChannelBuffer* channel) override {
    constexpr ULONG kFirst = 3;
    // The number comes with the message, so it is checked before it picks a function. Methods 0 to
    // 2 belong to IUnknown and have no entry in serve: with a count of 5, method 3 takes serve[0],
    // 4 takes serve[1], and 5 is bad data.
    if (message->iMethod < kFirst || message->iMethod >= interface_.count) return ndr::kBadData;
    return interface_.serve[message->iMethod - kFirst](server_, message, channel);
  }

private:
  const ProxyInterface& interface_;
  IUnknown* server_ = nullptr;  // its pointer for the interface
};

class Factory final : public Counted<IPSFactoryBuffer>, User {
public:
  Factory(const ProxyFileInfo& file, CStdPSFactoryBuffer& library) : User(library), file_(file) {}

  HRESULT QueryInterface(REFIID iid, void** object) override {
    if (iid != IID_IUnknown && iid != IID_IPSFactoryBuffer) return none(object);
    *object = this;
    AddRef();
    return S_OK;
  }

  HRESULT CreateProxy(IUnknown* outer, REFIID iid, IRpcProxyBuffer** proxy, void** object) override {
    auto* found = find(iid);
    if (!found) return none(object);
    auto* made = new Proxy(*outer, *found, library);
    *proxy = made;
    *object = static_cast<RpcProxy*>(made);
    // This reference belongs to the interface pointer in object: its Release goes through
    // IUnknown_Release_Proxy to outer, not to the proxy's own count.
    outer->AddRef();
    return S_OK;
  }

  HRESULT CreateStub(REFIID iid, IUnknown* server, IRpcStubBuffer** stub) override {
    auto* found = find(iid);
    if (!found) return E_NOINTERFACE;
    Ref<Stub> made(new Stub(*found, library));
    if (HRESULT code = made->Connect(server); FAILED(code)) return code;
    // The Ref gives up its share on return, so the caller needs one of its own. When Connect
    // fails, the Ref alone holds the stub and destroys it.
    made->AddRef();
    *stub = made.get();
    return S_OK;
  }

private:
  const ProxyInterface* find(REFIID iid) const {
    auto* end = file_.interfaces + file_.count;
    auto* found = std::find_if(file_.interfaces, end, [&](auto& interface) { return *interface.iid == iid; });
    return found == end ? nullptr : found;
  }

  const ProxyFileInfo& file_;
};

LONG write(const std::string& path, const char* name, const std::string& text) {
  HKEY key;
  LONG code = RegCreateKeyExA(HKEY_CLASSES_ROOT, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE,
                              KEY_ALL_ACCESS, nullptr, &key, nullptr);
  if (code != ERROR_SUCCESS) return code;
  // An empty name sets the key's default value. The size includes the closing zero, as REG_SZ
  // wants: "Both" is written as 5 bytes.
  code = RegSetValueExA(key, name, 0, REG_SZ, reinterpret_cast<const BYTE*>(text.c_str()),
                        static_cast<DWORD>(text.size() + 1));
  RegCloseKey(key);
  return code;
}

// With the keys that registration has made below it.
LONG remove(const std::string& path, std::initializer_list<const char*> below) {
  // The keys below go first, since a key that still has others below it may not be deleted. Their
  // results are not looked at. If the key itself was not there, it counts as removed, so
  // unregistering twice succeeds.
  for (const char* key : below) RegDeleteKeyA(HKEY_CLASSES_ROOT, (path + "\\" + key).c_str());
  LONG code = RegDeleteKeyA(HKEY_CLASSES_ROOT, path.c_str());
  return code == ERROR_FILE_NOT_FOUND ? ERROR_SUCCESS : code;
}

std::string interfaceKey(const ProxyInterface& interface) {
  return "Interface\\" + textOf(*interface.iid);
}

/// The first failure of all steps; each is tried.
HRESULT firstFailure(std::initializer_list<LONG> codes) {
  // Codes 0, 5, 2 give HRESULT_FROM_WIN32(5), which is 0x80070005. The callers' steps in braces
  // run from left to right before this begins, so a failure does not stop the steps after it.
  auto* failure = std::ranges::find_if(codes, [](LONG code) { return code != ERROR_SUCCESS; });
  return failure == codes.end() ? S_OK : HRESULT_FROM_WIN32(static_cast<DWORD>(*failure));
}

}  // namespace
}  // namespace platform

using namespace platform;

HRESULT WINAPI IUnknown_QueryInterface_Proxy(RpcProxy* self, REFIID iid, void** object) {
  // The cast holds only for what Factory::CreateProxy has made.
  return static_cast<Proxy*>(self)->outer.QueryInterface(iid, object);
}
ULONG WINAPI IUnknown_AddRef_Proxy(RpcProxy* self) {
  return static_cast<Proxy*>(self)->outer.AddRef();
}
ULONG WINAPI IUnknown_Release_Proxy(RpcProxy* self) {
  return static_cast<Proxy*>(self)->outer.Release();
}

HRESULT WINAPI NdrDllGetClassObject(REFCLSID clsid, REFIID iid, void** object, const ProxyFileInfo* file,
                                    const CLSID* libraryClass, CStdPSFactoryBuffer* factory) {
  if (!object) return E_INVALIDARG;
  *object = nullptr;
  if (clsid != *libraryClass) return CLASS_E_CLASSNOTAVAILABLE;
  // The Ref lets go at the end of the statement: the factory lives on if QueryInterface added a
  // reference, and is gone if it refused the interface.
  return Ref<Factory>(new Factory(*file, *factory))->QueryInterface(iid, object);
}

HRESULT WINAPI NdrDllCanUnloadNow(CStdPSFactoryBuffer* factory) {
  return factory->users == 0 ? S_OK : S_FALSE;
}

HRESULT WINAPI NdrDllRegisterProxy(HMODULE library, const ProxyFileInfo* file, const CLSID* libraryClass) {
  char path[MAX_PATH];
  if (!GetModuleFileNameA(library, path, sizeof path)) return HRESULT_FROM_WIN32(GetLastError());
  std::string clsid = textOf(*libraryClass), key = "CLSID\\" + clsid;
  HRESULT result = firstFailure({write(key, "", "PSFactoryBuffer"), write(key + "\\InProcServer32", "", path),
                                 write(key + "\\InProcServer32", "ThreadingModel", "Both")});
  // Each interface points to the library's class by its ProxyStubClsid32. The first that fails
  // ends the loop, and the keys written before it stay.
  for (ULONG i = 0; i < file->count && SUCCEEDED(result); ++i) {
    const ProxyInterface& interface = file->interfaces[i];
    std::string name = interfaceKey(interface);
    result = firstFailure({write(name, "", interface.name), write(name + "\\ProxyStubClsid32", "", clsid),
                           write(name + "\\NumMethods", "", std::to_string(interface.count))});
  }
  return result;
}

HRESULT WINAPI NdrDllUnregisterProxy(HMODULE, const ProxyFileInfo* file, const CLSID* libraryClass) {
  HRESULT result = firstFailure({remove("CLSID\\" + textOf(*libraryClass), {"InProcServer32"})});
  for (ULONG i = 0; i < file->count && SUCCEEDED(result); ++i)
    result = firstFailure({remove(interfaceKey(file->interfaces[i]), {"ProxyStubClsid32", "NumMethods"})});
  return result;
}
