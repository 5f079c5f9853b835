// Both lists lie in the registry, a value for each entry:
//
//   "135:TCP" = "135:TCP:*:Enabled:TCP Port 135"     the value's name, who may come, whether it counts, name
//   "C:\WINDOWS\system32\scan.exe" = "C:\WINDOWS\system32\scan.exe:*:Enabled:Scanner"

#include "platform/firewall/Firewall.h"

#include <sstream>
#include <string>

#include "platform/com/Component.h"
#include "platform/include/netfw.h"
#include "platform/registry/MachineKey.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

constexpr char kLists[] =
    "SYSTEM\\CurrentControlSet\\Services\\SharedAccess\\Parameters\\FirewallPolicy\\StandardProfile\\";
constexpr char kPorts[] = "GloballyOpenPorts\\List";
constexpr char kApplications[] = "AuthorizedApplications\\List";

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

HRESULT give(const std::u16string& text, BSTR* result) {
  return result ? (*result = SysAllocString(text.c_str())) ? S_OK : E_OUTOFMEMORY : E_POINTER;
}

/// What the entries of both lists have.
template <class Interface>
struct Entry : Component<Interface> {
  using Component<Interface>::Component;

  std::u16string name;
  VARIANT_BOOL enabled = VARIANT_TRUE;

  HRESULT get_Name(BSTR* result) override { return give(name, result); }
  HRESULT put_Name(BSTR value) override { return name.assign(value ? value : u""), S_OK; }
  HRESULT get_Enabled(VARIANT_BOOL* result) override { return get(enabled, result); }
  HRESULT put_Enabled(VARIANT_BOOL value) override {
    return enabled = value ? VARIANT_TRUE : VARIANT_FALSE, S_OK;
  }

  /// Takes what any object of that interface says.
  HRESULT copy(Interface& given) {
    BSTR text = nullptr;
    HRESULT code = given.get_Name(&text);
    if (SUCCEEDED(code)) code = given.get_Enabled(&enabled);
    put_Name(text);
    SysFreeString(text);
    return code;
  }
  HRESULT save(const std::string& list, const std::string& key) {
    if (name.empty()) return E_INVALIDARG;
    std::string value = key + (enabled ? ":*:Enabled:" : ":*:Disabled:") + fromUtf16(name);
    return HRESULT_FROM_WIN32(MachineKey::create(kLists + list).set(key.c_str(), value).code());
  }
  bool load(const std::string& list, const std::string& key) {
    std::string value = MachineKey(kLists + list).text(key.c_str());
    if (value.size() <= key.size()) return false;
    std::istringstream rest(value.substr(key.size() + 1));
    std::string who, state, text;
    std::getline(rest, who, ':');
    if (!std::getline(rest, state, ':')) return false;
    std::getline(rest, text);
    name = toUtf16(text);
    enabled = state == "Enabled" ? VARIANT_TRUE : VARIANT_FALSE;
    return true;
  }
};

/// Gives the entry, when the list has it.
template <class Interface, class Object>
HRESULT findEntry(Interface** result, Ref<Object>& entry, const std::string& list, const std::string& key) {
  if (!result) return E_POINTER;
  *result = nullptr;
  if (!entry->load(list, key)) return HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND);
  *result = entry.release();
  return S_OK;
}

struct OpenPort : Entry<INetFwOpenPort> {
  OpenPort() : Entry(IID_INetFwOpenPort) {}

  LONG port = 0;
  NET_FW_IP_PROTOCOL protocol = NET_FW_IP_PROTOCOL_TCP;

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

  std::string key() const {
    return std::to_string(port) + (protocol == NET_FW_IP_PROTOCOL_UDP ? ":UDP" : ":TCP");
  }
};

struct OpenPorts : Component<INetFwOpenPorts> {
  HRESULT Add(INetFwOpenPort* given) override {
    if (!given) return E_POINTER;
    OpenPort port;
    for (HRESULT code : {port.copy(*given), given->get_Port(&port.port), given->get_Protocol(&port.protocol)})
      if (FAILED(code)) return code;
    return port.port ? port.save(kPorts, port.key()) : E_INVALIDARG;
  }
  HRESULT Item(LONG number, NET_FW_IP_PROTOCOL protocol, INetFwOpenPort** result) override {
    Ref<OpenPort> port(new OpenPort);
    port->port = number;
    port->protocol = protocol;
    return findEntry(result, port, kPorts, port->key());
  }
};

struct Application : Entry<INetFwAuthorizedApplication> {
  Application() : Entry(IID_INetFwAuthorizedApplication) {}

  std::u16string path;

  HRESULT get_ProcessImageFileName(BSTR* result) override { return give(path, result); }
  HRESULT put_ProcessImageFileName(BSTR value) override {
    if (!value || !*value) return E_INVALIDARG;
    return path = value, S_OK;
  }
};

struct Applications : Component<INetFwAuthorizedApplications> {
  HRESULT Add(INetFwAuthorizedApplication* given) override {
    if (!given) return E_POINTER;
    Application application;
    BSTR path = nullptr;
    for (HRESULT code : {application.copy(*given), given->get_ProcessImageFileName(&path)})
      if (FAILED(code)) return SysFreeString(path), code;
    HRESULT code = application.put_ProcessImageFileName(path);
    SysFreeString(path);
    return FAILED(code) ? code : application.save(kApplications, fromUtf16(application.path));
  }
  HRESULT Item(BSTR path, INetFwAuthorizedApplication** result) override {
    Ref<Application> application(new Application);
    if (FAILED(application->put_ProcessImageFileName(path))) return E_INVALIDARG;
    return findEntry(result, application, kApplications, fromUtf16(application->path));
  }
};

struct Profile : Component<INetFwProfile> {
  HRESULT get_GloballyOpenPorts(INetFwOpenPorts** ports) override { return give(ports, new OpenPorts); }
  HRESULT get_AuthorizedApplications(INetFwAuthorizedApplications** applications) override {
    return give(applications, new Applications);
  }
};
struct Policy : Component<INetFwPolicy> {
  HRESULT get_CurrentProfile(INetFwProfile** profile) override { return give(profile, new Profile); }
};
struct Manager : Component<INetFwMgr> {
  Manager() : Component(IID_INetFwMgr) {}
  HRESULT get_LocalPolicy(INetFwPolicy** policy) override { return give(policy, new Policy); }
};

}  // namespace

HRESULT findFirewallClass(REFCLSID clsid, REFIID iid, void** object) {
  if (clsid == CLSID_NetFwMgr) return findFactory<Manager>(iid, object);
  if (clsid == CLSID_NetFwOpenPort) return findFactory<OpenPort>(iid, object);
  if (clsid == CLSID_NetFwAuthorizedApplication) return findFactory<Application>(iid, object);
  return REGDB_E_CLASSNOTREG;
}

}  // namespace platform
