#include "framework/libraries/Firewall.h"

#include <memory>

#include "framework/base/OsVersion.h"
#include "framework/base/StringBuilder.h"
#include "framework/libraries/ComInitialize.h"
#include "framework/threads/Thread.h"

namespace kiv {
namespace {

/// Calls a method that answers an object; null when it fails.
template <class Object, class Owner, class... Values>
ComPointer<Object> get(Owner& owner, HRESULT (Owner::*method)(Values..., Object**),
                       std::type_identity_t<Values>... values) {
  Object* object = nullptr;
  return SUCCEEDED((owner.*method)(values..., &object)) ? ComPointer<Object>(object) : ComPointer<Object>();
}

template <class Object>
ComPointer<Object> create(REFCLSID clsid, REFIID iid) {
  void* object = nullptr;
  HRESULT result = CoCreateInstance(clsid, nullptr, CLSCTX_INPROC_SERVER, iid, &object);
  return SUCCEEDED(result) ? ComPointer<Object>(static_cast<Object*>(object)) : ComPointer<Object>();
}

using ComText = std::unique_ptr<WCHAR, void (*)(BSTR)>;

/// Null when there is no memory for it.
ComText makeText(const std::u16string& text) {
  return {SysAllocString(text.c_str()), SysFreeString};
}

ComText makeProgramPath(const std::u16string& path) {
  if (!path.empty()) return makeText(path);
  WCHAR own[1025];
  return makeText({own, GetModuleFileNameW(nullptr, own, 1024)});
}

ComPointer<INetFwProfile> getCurrentProfile() {
  auto manager = create<INetFwMgr>(CLSID_NetFwMgr, IID_INetFwMgr);
  if (!manager) return {};
  auto policy = get<INetFwPolicy>(*manager, &INetFwMgr::get_LocalPolicy);
  return policy ? get<INetFwProfile>(*policy, &INetFwPolicy::get_CurrentProfile)
                : ComPointer<INetFwProfile>();
}

}  // namespace

bool Firewall::isAvailable() {
  const OsVersion& version = OsVersion::getInstance();
  int first = version.getVersion() == 6 ? 2 : version.getVersion() == 7 ? 1 : 0;  // XP and Server 2003
  return version.isWinXPOrLater() && version.getServicePackMajor() >= first;
}

bool Firewall::isModificationAllowed() {
  return isAvailable() && runWithCurrentProfile([](INetFwProfile&) { return S_OK; }) == ERROR_SUCCESS;
}

int Firewall::runWithCurrentProfile(const std::function<HRESULT(INetFwProfile& profile)>& step) {
  if (!isAvailable()) return ERROR_NOT_SUPPORTED;
  int code = ERROR_INTERNAL_ERROR;
  Thread worker([&](ThreadRun&) -> DWORD {
    HRESULT entered = CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED | COINIT_DISABLE_OLE1DDE);
    if (auto profile = getCurrentProfile()) code = step(*profile) & 0xFFFF;
    if (SUCCEEDED(entered)) CoUninitialize();
    return 0;
  });
  worker.startAndWait();
  return code;
}

namespace {

/// XP before its second service pack has another firewall, of which this product opens nothing.
int codeForPorts(int code) {
  bool hasOlder = code == ERROR_NOT_SUPPORTED && OsVersion::getInstance().isWinXPOrLater();
  return hasOlder ? ERROR_INTERNAL_ERROR : code;
}

}  // namespace

int Firewall::openPort(const std::string& name, NET_FW_IP_PROTOCOL protocol, LONG number) {
  return codeForPorts(runWithCurrentProfile([&](INetFwProfile& profile) -> HRESULT {
    auto ports = get<INetFwOpenPorts>(profile, &INetFwProfile::get_GloballyOpenPorts);
    auto port = create<INetFwOpenPort>(CLSID_NetFwOpenPort, IID_INetFwOpenPort);
    if (!ports || !port) return E_FAIL;
    ComText text = makeText(toWideString(name));
    if (name.empty() || !text) return E_OUTOFMEMORY;
    for (HRESULT result : {port->put_Port(number), port->put_Protocol(protocol), port->put_Name(text.get()),
                           port->put_Enabled(VARIANT_TRUE)})
      if (FAILED(result)) return result;
    return ports->Add(port.get());
  }));
}

int Firewall::isPortOpen(NET_FW_IP_PROTOCOL protocol, LONG number, bool& isOpen) {
  isOpen = false;
  return codeForPorts(runWithCurrentProfile([&](INetFwProfile& profile) -> HRESULT {
    auto ports = get<INetFwOpenPorts>(profile, &INetFwProfile::get_GloballyOpenPorts);
    INetFwOpenPort* found = nullptr;
    HRESULT result = ports ? ports->Item(number, protocol, &found) : E_FAIL;
    if (FAILED(result)) return result;
    ComPointer<INetFwOpenPort> port(found);
    VARIANT_BOOL enabled = VARIANT_FALSE;
    result = port->get_Enabled(&enabled);
    isOpen = SUCCEEDED(result) && enabled != VARIANT_FALSE;
    return result;
  }));
}

int Firewall::authorizeApplication(const std::u16string& path, const std::u16string& name, bool enabled) {
  return runWithCurrentProfile([&](INetFwProfile& profile) -> HRESULT {
    auto applications =
        get<INetFwAuthorizedApplications>(profile, &INetFwProfile::get_AuthorizedApplications);
    auto application = create<INetFwAuthorizedApplication>(CLSID_NetFwAuthorizedApplication,
                                                           IID_INetFwAuthorizedApplication);
    if (!applications || !application) return E_FAIL;
    ComText file = makeProgramPath(path), title = makeText(name);
    if (!file || !title) return E_OUTOFMEMORY;
    for (HRESULT result :
         {application->put_ProcessImageFileName(file.get()), application->put_Name(title.get()),
          application->put_Enabled(enabled ? VARIANT_TRUE : VARIANT_FALSE)})
      if (FAILED(result)) return result;
    return applications->Add(application.get());
  });
}

int Firewall::getApplicationStatus(const std::u16string& path, bool& enabled, bool& present) {
  enabled = present = false;
  return runWithCurrentProfile([&](INetFwProfile& profile) -> HRESULT {
    auto applications =
        get<INetFwAuthorizedApplications>(profile, &INetFwProfile::get_AuthorizedApplications);
    ComText file = makeProgramPath(path);
    INetFwAuthorizedApplication* found = nullptr;
    if (!applications || !file || FAILED(applications->Item(file.get(), &found))) return S_OK;
    ComPointer<INetFwAuthorizedApplication> application(found);
    VARIANT_BOOL value = VARIANT_FALSE;
    present = SUCCEEDED(application->get_Enabled(&value));
    enabled = present && value != VARIANT_FALSE;
    return S_OK;
  });
}

}  // namespace kiv
