#include "host/Registration.h"

#include "framework/libraries/BasicDll.h"
#include "framework/libraries/ComInitialize.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/settings/Localize.h"
#include "framework/settings/RegistryKey.h"
#include "host/SetupLog.h"
#include "sharing/Permissions.h"

namespace kiv {
namespace {

/// The names under which the host is registered. Its class and its application have the same id.
struct Names {
  const std::string progId = "kiv." + Localize::getInstance().getLocalId();
  const std::string service = Localize::getInstance().getLocalId() + "_device";
  const std::string id = getServerCLSID();

  std::string classKey() const { return "CLSID\\" + id; }
  std::string applicationKey() const { return "AppId\\" + id; }
};

struct Entry {
  std::string key, name, value;
};

/// The keys of the classes are everybody's to read and the administrator's to write: COM starts the program that
/// stands there.
void write(const std::vector<Entry>& entries) {
  for (const auto& [key, name, value] : entries)
    RegistryKey::secured(key, HKEY_CLASSES_ROOT).setValue(name, value);
}

/// One that somebody else has registered under the same id bears another name. A registration that was cut short may
/// have left a key without any.
bool isOurs(const std::string& key, const Names& names) {
  if (!registryKeyExists(key, HKEY_CLASSES_ROOT)) return true;
  RegistryKey found(key, false, HKEY_CLASSES_ROOT);
  std::string name;
  std::vector<std::string> children;
  found.getChildrenNames(children, 1);
  return found.getValue("", name) ? name == names.progId : children.empty();
}

/// Removes our own keys only: what is no id could name a whole branch, and an id another product's class.
void remove(const Names& names) {
  GUID id;
  if (names.id.size() != 38 || stringToGUID(names.id, id) != ERROR_SUCCESS || names.progId.size() != 8)
    throw Win32Exception("the host's names", ERROR_INVALID_PARAMETER, SourcePlace::here());
  RegistryKey::recurseDeleteKey(names.progId, HKEY_CLASSES_ROOT);
  for (const std::string& key : {names.classKey(), names.applicationKey()})
    if (isOurs(key, names)) RegistryKey::recurseDeleteKey(key, HKEY_CLASSES_ROOT);
}

/// Before a registration. Somebody else's is not written over.
void makeRoom(const Names& names) {
  remove(names);
  for (const std::string& key : {names.classKey(), names.applicationKey()})
    if (registryKeyExists(key, HKEY_CLASSES_ROOT))
      throw Win32Exception(key + " belongs to somebody else", ERROR_ALREADY_EXISTS, SourcePlace::here());
}

void addProgram(const Names& names) {
  makeRoom(names);
  std::string host = "\"" + getModulePath(nullptr) + "\"";
  write({{names.classKey(), "", names.progId},
         {names.classKey(), "AppId", names.id},
         {names.classKey() + "\\LocalServer32", "", host},
         {names.classKey() + "\\ProgID", "", names.progId},
         {names.progId, "", names.progId},
         {names.progId + "\\CLSID", "", names.id},
         {names.applicationKey(), "", names.progId}});
}

void addService(const Names& names) {
  makeRoom(names);
  write({{names.progId, "", names.progId},
         {names.progId + "\\CLSID", "", names.id},
         {names.applicationKey(), "", names.progId},
         {names.applicationKey(), "LocalService", names.service},
         {names.applicationKey(), "ServiceParameters", ""},
         {names.classKey(), "", names.progId},
         {names.classKey(), "AppId", names.id},
         {names.classKey() + "\\LocalService", "", names.service},
         {names.classKey() + "\\ProgId", "", names.progId}});
  // Clients on other computers come in as somebody whom this one does not know.
  changeMachineLaunchRestriction("Everyone", true, true, kAllComRights);
  for (const char* principal : {"Everyone", "Guest"}) {
    changeAppIdLaunchPermission(names.id, principal, true, true, kAllComRights);
    changeAppIdAccessPermission(names.id, principal, true, true, kAllComRights);
  }
}

/// Lets the proxy library register or unregister itself, and answers what it says.
HRESULT callProxy(const char* function) {
  BasicDll<> proxy(Localize::getInstance().getLocalId() + "prox.dll");
  return proxy.getFunction<HRESULT()>(function)();
}

template <class Add>
int registerProxy(const std::string& action, const std::string& step, Add add) {
  guardStep((action + "() exception error=").c_str(), [&] {
    Localize::createInstance(nullptr);
    ComInitialize apartment;
    // Without the proxy no call would arrive: then better no class.
    if (callProxy("DllRegisterServer") != S_OK) return;
    Names names;
    guardStep((step + "() exception error=").c_str(), [&] { add(names); });
  });
  return ERROR_SUCCESS;
}

int unregisterProxy(const std::string& action, const std::string& step) {
  guardStep((action + "() exception error=").c_str(), [&] {
    Localize::createInstance(nullptr);
    ComInitialize apartment;
    callProxy("DllUnregisterServer");
    Names names;
    guardStep((step + "() exception error=").c_str(), [&] { remove(names); });
  });
  return ERROR_SUCCESS;
}

}  // namespace

int registerProxyCom() {
  return registerProxy("RegisterProxyCom", "AddRegistryEntriesCom", addProgram);
}

int unregisterProxyCom() {
  return unregisterProxy("UnregisterProxyCom", "RemoveRegistryEntriesCom");
}

int registerProxyComService() {
  return registerProxy("RegisterProxyComService", "AddRegistryEntriesComService", addService);
}

int unregisterProxyComService() {
  return unregisterProxy("UnregisterProxyComService", "RemoveRegistryEntriesComService");
}

}  // namespace kiv
