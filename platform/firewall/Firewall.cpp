// The list of open ports lies in the registry, a value for each:
//
//   "135:TCP" = "135:TCP:*:Enabled:TCP Port 135"     number, protocol, who may come, whether it counts, name

#include "platform/firewall/Firewall.h"

#include <sstream>
#include <string>

#include "platform/com/Ref.h"
#include "platform/include/netfw.h"
#include "platform/registry/MachineKey.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr char kList[] =
    "SYSTEM\\CurrentControlSet\\Services\\SharedAccess\\Parameters\\FirewallPolicy\\StandardProfile\\"
    "GloballyOpenPorts\\List";

/// With one interface besides IUnknown.
template <class Interface>
class Component : public Counted<Interface> {
public:
  explicit Component(const IID& iid = IID_IUnknown) : iid_(iid) {}

  HRESULT QueryInterface(REFIID iid, void** object) override {
    if (!object) return E_POINTER;
    if (iid != IID_IUnknown && iid != iid_) return this->none(object);
    *object = this;
    this->AddRef();
    return S_OK;
  }

private:
  const IID iid_;
};

template <class Interface, class Object>
HRESULT give(Interface** result, Object* object) {
  if (!result) return object->Release(), E_POINTER;
  *result = object;
  return S_OK;
}

/// Reads and writes a property of a component.
template <class Value>
HRESULT get(const Value& value, Value* result) {
  if (!result) return E_POINTER;
  *result = value;
  return S_OK;
}

struct OpenPort : Component<INetFwOpenPort> {
  OpenPort() : Component(IID_INetFwOpenPort) {}

  std::u16string name;
  LONG port = 0;
  NET_FW_IP_PROTOCOL protocol = NET_FW_IP_PROTOCOL_TCP;
  VARIANT_BOOL enabled = VARIANT_TRUE;

  HRESULT get_Name(BSTR* result) override {
    return result ? (*result = SysAllocString(name.c_str())) ? S_OK : E_OUTOFMEMORY : E_POINTER;
  }
  HRESULT put_Name(BSTR value) override { return name.assign(value ? value : u""), S_OK; }
  HRESULT get_Protocol(NET_FW_IP_PROTOCOL* result) override { return get(protocol, result); }
  HRESULT put_Protocol(NET_FW_IP_PROTOCOL value) override {
    if (value != NET_FW_IP_PROTOCOL_TCP && value != NET_FW_IP_PROTOCOL_UDP) return E_INVALIDARG;
    return protocol = value, S_OK;
  }
  HRESULT get_Port(LONG* result) override { return get(port, result); }
  HRESULT put_Port(LONG value) override {
    if (value < 1 || value > 65535) return E_INVALIDARG;
    return port = value, S_OK;
  }
  HRESULT get_Enabled(VARIANT_BOOL* result) override { return get(enabled, result); }
  HRESULT put_Enabled(VARIANT_BOOL value) override {
    return enabled = value ? VARIANT_TRUE : VARIANT_FALSE, S_OK;
  }
};

std::string nameOf(LONG port, NET_FW_IP_PROTOCOL protocol) {
  return std::to_string(port) + (protocol == NET_FW_IP_PROTOCOL_UDP ? ":UDP" : ":TCP");
}

struct OpenPorts : Component<INetFwOpenPorts> {
  HRESULT Add(INetFwOpenPort* given) override {
    if (!given) return E_POINTER;
    OpenPort port;  // what any object of that interface says
    BSTR name = nullptr;
    for (HRESULT code : {given->get_Name(&name), given->get_Port(&port.port),
                         given->get_Protocol(&port.protocol), given->get_Enabled(&port.enabled)})
      if (FAILED(code)) return SysFreeString(name), code;
    port.put_Name(name);
    SysFreeString(name);
    if (port.port == 0 || port.name.empty()) return E_INVALIDARG;
    std::string key = nameOf(port.port, port.protocol);
    std::string value = key + (port.enabled ? ":*:Enabled:" : ":*:Disabled:") + fromUtf16(port.name);
    return HRESULT_FROM_WIN32(MachineKey::create(kList).set(key.c_str(), value).code());
  }

  HRESULT Item(LONG number, NET_FW_IP_PROTOCOL protocol, INetFwOpenPort** result) override {
    if (!result) return E_POINTER;
    *result = nullptr;
    std::istringstream entry(MachineKey(kList).text(nameOf(number, protocol).c_str()));
    std::string part, state, name;
    for (int before = 0; before < 3; ++before) std::getline(entry, part, ':');
    if (!std::getline(entry, state, ':')) return HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND);
    std::getline(entry, name);
    auto* port = new OpenPort;
    port->name = toUtf16(name);
    port->port = number;
    port->protocol = protocol;
    port->enabled = state == "Enabled" ? VARIANT_TRUE : VARIANT_FALSE;
    return give(result, port);
  }
};

struct Profile : Component<INetFwProfile> {
  HRESULT get_GloballyOpenPorts(INetFwOpenPorts** ports) override { return give(ports, new OpenPorts); }
};
struct Policy : Component<INetFwPolicy> {
  HRESULT get_CurrentProfile(INetFwProfile** profile) override { return give(profile, new Profile); }
};
struct Manager : Component<INetFwMgr> {
  Manager() : Component(IID_INetFwMgr) {}
  HRESULT get_LocalPolicy(INetFwPolicy** policy) override { return give(policy, new Policy); }
};

template <class Object>
struct Factory : Component<IClassFactory> {
  Factory() : Component(IID_IClassFactory) {}
  HRESULT CreateInstance(IUnknown* outer, REFIID iid, void** object) override {
    if (outer) return CLASS_E_NOAGGREGATION;
    auto* made = new Object;
    HRESULT code = made->QueryInterface(iid, object);
    made->Release();
    return code;
  }
  HRESULT LockServer(BOOL) override { return S_OK; }
};

template <class Object>
HRESULT findFactory(REFIID iid, void** object) {
  auto* factory = new Factory<Object>;
  HRESULT code = factory->QueryInterface(iid, object);
  factory->Release();
  return code;
}

}  // namespace

HRESULT findFirewallClass(REFCLSID clsid, REFIID iid, void** object) {
  if (clsid == CLSID_NetFwMgr) return findFactory<Manager>(iid, object);
  if (clsid == CLSID_NetFwOpenPort) return findFactory<OpenPort>(iid, object);
  return REGDB_E_CLASSNOTREG;
}

}  // namespace platform
