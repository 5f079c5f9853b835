#include "core/device/Transports.h"

#include <algorithm>

#include "core/device/DiscoveryManager.h"
#include "framework/base/OsVersion.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

constexpr char kLocal[] = "Transports\\Local";
constexpr char kNetwork[] = "Transports\\Network";

bool isPlainName(const std::string& fileName) {
  return !fileName.empty() && fileName.find_first_of("\\/:") == fileName.npos;
}

/// The file registered for a transport under one of the keys; empty when there is none.
std::string registeredFile(const std::string& key, const std::string& transport) {
  std::string fileName;
  LocalizedSettings().getString(key, transport, fileName, kProductKey);
  return fileName;
}

std::string registeredFile(const std::string& transport) {
  std::string fileName = registeredFile(kLocal, transport);
  return fileName.empty() ? registeredFile(kNetwork, transport) : fileName;
}

std::shared_ptr<Transports::Library> bindPlugIn(const std::string& fileName) {
  return std::make_shared<Transports::Library>(Localize::getInstance().getDirectory() + fileName);
}

std::string transportOf(const std::string& properties) {
  std::string transport;
  getStringProperty(properties, property::kTransport, transport);
  return transport;
}

void logFailure(const char* operation, int code) {
  log(category::kServer, kLogError,
      [&] { return StringBuilder("Transports::") << operation << "() exception=" << code; });
}

void searchAtStart(const std::string& transport) {
  if (int code = DiscoveryManager::getInstance().discover(transport, ""))
    log(category::kServer, kLogDetail, [&] {
      return StringBuilder("Transports::loadTransportDll()") << "DiscoveryManager.discover error=" << code;
    });
}

std::string keyForType(const std::string& type) {
  return type == "LOCAL_TRANSPORT" ? kLocal : type == "NETWORK_TRANSPORT" ? kNetwork : "";
}

/// Whether it existed.
bool unregister(const std::string& key, const std::string& transport) {
  return !registeredFile(key, transport).empty() &&
         LocalizedSettings().deleteValue(key, transport, kProductKey) == ERROR_SUCCESS;
}

}  // namespace

Transports::~Transports() {
  while (!slots_.empty()) slots_.erase(slots_.begin());
}

ConnectionManager& Transports::getConnectionManager(const std::string& properties) {
  return getManager<ConnectionManager>("getConnectionManager", "TransportGetConnectionManager",
                                       transportOf(properties), nullConnections_);
}

VisitorManager& Transports::getVisitorManager(const std::string& properties) {
  return getManager<VisitorManager>("getVisitorManager", "TransportGetVisitorManager",
                                    transportOf(properties), nullVisitors_);
}

Discoverer& Transports::getDiscoverer(const std::string& transport) {
  return getManager<Discoverer>("getDiscoverer", "TransportGetDiscoverer", transport, nullDiscoverer_);
}

template <class Manager>
Manager& Transports::getManager(const char* operation, const char* exportName, const std::string& transport,
                                Manager& inert) {
  Manager* manager = nullptr;
  int code = guard([&] {
    if (auto library = loadTransportDll(transport, true))
      manager = library->getFunction<Manager*()>(exportName)();
  });
  if (code != ERROR_SUCCESS) logFailure(operation, code);
  return manager ? *manager : inert;
}

std::shared_ptr<Transports::Library> Transports::loadTransportDll(const std::string& transport,
                                                                  bool discover) {
  std::shared_ptr<Library> result;
  int code = guard([&] {
    std::shared_ptr<Slot> slot = findSlot(transport);
    if (!slot) return;
    CriticalSectionLock starting(slot->starting);
    if (!slot->library) {
      slot->library = bindPlugIn(registeredFile(transport));
      if (discover && !registeredFile(kLocal, transport).empty()) searchAtStart(transport);
    }
    result = slot->library;
  });
  if (code != ERROR_SUCCESS) logFailure("loadTransportDll", code);
  return result;
}

std::shared_ptr<Transports::Slot> Transports::findSlot(const std::string& transport) {
  {
    CriticalSectionLock lock(lock_);
    auto found = slots_.find(transport);
    if (found != slots_.end()) return found->second;
  }
  const OsVersion& os = OsVersion::getInstance();
  bool isServed = transport != "USB1" || os.getMajorVersion() != 4 || os.getMinorVersion() != 0;
  if (!isServed || !isPlainName(registeredFile(transport))) return nullptr;
  CriticalSectionLock lock(lock_);
  auto& slot = slots_[transport];
  if (!slot) slot = std::make_shared<Slot>();
  return slot;
}

void Transports::listTransports(const std::string& filter, std::vector<std::string>& names) {
  bool all = filter == "ALL_TRANSPORT";
  if (all || filter == "LOCAL_TRANSPORT") LocalizedSettings().getValueNames(kLocal, names, kProductKey);
  if (all || filter == "NETWORK_TRANSPORT") LocalizedSettings().getValueNames(kNetwork, names, kProductKey);
  if (!all && keyForType(filter).empty()) names.push_back(filter);
}

int Transports::getTransportInfo(const std::string& fileName, std::string& transport, std::string& type) {
  if (!isPlainName(fileName)) return ERROR_INVALID_PARAMETER;
  return guard([&]() -> int {
    auto library = bindPlugIn(fileName);
    char info[256] = {};
    DWORD needed = 0;
    auto getInfo = library->getFunction<int(char*, DWORD, DWORD*)>("TransportGetInfo");
    if (int code = getInfo(info, sizeof info, &needed)) return code;
    if (int code = getStringProperty(info, property::kTransportType, type)) return code;
    return getStringProperty(info, property::kTransport, transport);
  });
}

int Transports::addTransport(const std::string& fileName) {
  TraceScope trace(category::kServer,
                   [&] { return StringBuilder("Transports::addTransport() module name=") << fileName; });
  std::string transport, type;
  if (int code = getTransportInfo(fileName, transport, type)) return trace.result(code);
  std::string key = keyForType(type);
  bool written = key.empty() || LocalizedSettings().setString(key, transport, fileName, kProductKey);
  return trace.result(written ? ERROR_SUCCESS : ERROR_INVALID_PARAMETER);
}

int Transports::installTransport(const std::string& fileName) {
  std::string transport, type;
  if (int code = getTransportInfo(fileName, transport, type)) return code;
  auto library = loadTransportDll(transport, false);
  if (!library) return ERROR_SUCCESS;
  return guard([&] {
    int code = library->getFunction<int()>("TransportInstall")();
    return code ? code : DiscoveryManager::getInstance().discover(transport, "");
  });
}

int Transports::removeTransport(const std::string& name) {
  std::string transport = name, type;
  if (!unregister(kLocal, name) && !unregister(kNetwork, name)) {
    if (int code = getTransportInfo(name, transport, type)) return code;
    unregister(keyForType(type), transport);
  }
  unload(transport);
  return ERROR_SUCCESS;
}

void Transports::unload(const std::string& transport) {
  std::shared_ptr<Slot> slot;  // goes after the lock: the plug-in's end waits for threads that may ask here
  CriticalSectionLock lock(lock_);
  auto found = slots_.find(transport);
  if (found == slots_.end()) return;
  slot = std::move(found->second);
  slots_.erase(found);
}

void Transports::installRegisteredTransports() {
  forEachRegistered("installRegisteredTransports", "TransportInstall", true);
}

void Transports::uninstallRegisteredTransports() {
  forEachRegistered("uninstallRegisteredTransports", "TransportUninstall", false);
}

void Transports::forEachRegistered(const char* operation, const char* exportName, bool isLogged) {
  auto note = [&](const char* what, auto value) {
    if (isLogged)
      log(category::kServer, kLogDetail,
          [&] { return StringBuilder("Transports::") << operation << "() " << what << value; });
  };
  for (const char* key : {kLocal, kNetwork}) {
    std::vector<std::string> transports;
    LocalizedSettings().getValueNames(key, transports, kProductKey);
    for (const std::string& transport : transports) {
      std::string fileName = registeredFile(key, transport);
      if (!isPlainName(fileName)) continue;
      note("transport=", fileName);
      int failure = guard([&] {
        int code = bindPlugIn(fileName)->getFunction<int()>(exportName)();
        if (code != ERROR_SUCCESS) note("TransportInstall() error=", code);
      });
      if (failure != ERROR_SUCCESS) logFailure(operation, failure);
    }
  }
}

}  // namespace kiv
