#include "transports/vud3/connections/Vud3HidReportListener.h"

#include <typeinfo>

#include "framework/base/Singleton.h"
#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/Reader.h"
#include "transports/vud3/connections/Vud3ConnectionManager.h"
#include "transports/vud3/connections/Vud3HostInfo.h"

namespace kiv {
namespace {

constexpr char kRegisteredHids[] = "Vud3\\RegisteredHids\\";

Singleton<std::shared_ptr<Vud3HidReportListener>> instance;

template <LogText Text>
void logDetail(Text text) {
  log(category::kVud3Transport, kLogDetail, std::move(text));
}

std::string makeKey(const SocketAddress& device) {
  return std::to_string(device.getAddress()) + "_" + std::to_string(device.getPort());
}

SocketAddress getTargetAddress(const std::string& transportString) {
  DWORD address = 0, port = 0;
  if (getLongProperty(transportString, property::kIpAddress, address) ||
      getLongProperty(transportString, property::kIpPort, port)) {
    logDetail("Vud3HidReportListener::getTargetAddress() bad transport string");
    return {0, 0};
  }
  return {address, static_cast<WORD>(port)};
}

/// Keeps a module mapped, named by any address in it.
class ModuleInUse {
public:
  explicit ModuleInUse(const void* address) {
    GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, static_cast<LPCSTR>(address), &module_);
  }
  ~ModuleInUse() {
    if (module_) FreeLibrary(module_);
  }
  ModuleInUse(const ModuleInUse&) = delete;

private:
  HMODULE module_ = nullptr;
};

}  // namespace

Vud3HidReportListener& Vud3HidReportListener::getInstance() {
  return *instance.get([] {
    auto listener = std::make_unique<std::shared_ptr<Vud3HidReportListener>>(new Vud3HidReportListener);
    (*listener)->initialize();
    return listener.release();
  });
}

Vud3HidReportListener* Vud3HidReportListener::find() {
  auto* listener = instance.find();
  return listener ? listener->get() : nullptr;
}

void Vud3HidReportListener::destroyInstance() {
  if (auto* listener = find()) listener->shutDown();
  instance.destroy();
}

void Vud3HidReportListener::initialize() {
  constexpr DWORD kDevicePort = 9100, kStartPause = 1000;
  const int code = guard([&] {
    host_.set(readHostInfo());
    const DWORD localPort = readSetting("HidUdpPort", 0, "Vud3\\Settings\\");
    if (localPort == 0) logDetail("No local UDP port for HidUdpPort");
    std::string transportString;
    setLongProperty(transportString, property::kIpPort, kDevicePort);
    setLongProperty(transportString, property::kLocalIpPort, localPort);
    connection_ = Vud3ConnectionManager::getInstance().doGet(this, transportString, "HidReportListener");
    Sleep(kStartPause);
    if (localPort == 0) return;
    watch_ = std::make_unique<Thread>([this](ThreadRun& run) {
      watch(run);
      return ERROR_SUCCESS;
    });
    watch_->start();
  });
  if (code)
    logDetail([=] { return StringBuilder("Vud3HidReportListener::initialize() exception=") << code; });
}

// The thread may be waiting for a device.
void Vud3HidReportListener::shutDown() {
  if (watch_) watch_->requestStop();
  if (connection_) {
    Vud3ConnectedVisitor end(*this, false);
    connection_->doAccept(end);
  }
  watch_.reset();
  if (connection_) Vud3ConnectionManager::getInstance().doRelease(std::exchange(connection_, nullptr));
}

template <class Request>
int Vud3HidReportListener::send(const std::string& transportString) {
  Vud3ListenerTargetVisitor target(*this, getTargetAddress(transportString));
  Request request(*this, host_.get());
  CriticalSectionLock lock(request_);
  if (!connection_) return ERROR_INVALID_HANDLE;
  connection_->doAccept(target);
  connection_->doAccept(request);
  return request.getResult();
}

int Vud3HidReportListener::registerHost(const std::string& transportString) {
  TraceScope trace(category::kVud3Transport, "Vud3HidReportListener::registerHost()");
  DWORD handle;
  if (getLongProperty(transportString, property::kHandle, handle)) {
    logDetail("Vud3HidReportListener::getHandle() bad transport string");
    return trace.result(ERROR_SUCCESS);
  }
  LocalizedSettings().setString(kRegisteredHids, std::to_string(handle), transportString, kProductKey);
  host_.set(readHostInfo());
  const int code = send<Vud3RegisterHostVisitor>(transportString);
  registered_.change([&](IdNameMap& devices) { devices.set(handle, transportString); });
  if (trace.isActive()) trace.setResult((StringBuilder() << code << " name=" << host_.get().pcName).str());
  return code;
}

int Vud3HidReportListener::unregisterAll() {
  LocalizedSettings settings;
  std::vector<std::string> handles;
  settings.getValueNames(kRegisteredHids, handles, kProductKey);
  for (const std::string& handle : handles) {
    std::string transportString;
    if (!settings.getString(kRegisteredHids, handle, transportString, kProductKey)) continue;
    send<Vud3UnregisterHostVisitor>(transportString);
    logDetail([&] {
      return StringBuilder("Vud3HidReportListener::unregisterAll() unregistered handle=") << handle;
    });
  }
  return ERROR_SUCCESS;
}

void Vud3HidReportListener::watch(ThreadRun& run) {
  constexpr DWORD kInterval = 5000;
  while (run.sleep(kInterval))
    if (isHostInfoChanged(host_.get())) guard([&] { onRegistrationInformationChange(run); });
}

void Vud3HidReportListener::onRegistrationInformationChange(ThreadRun& run) {
  host_.set(readHostInfo());
  logDetail([&] {
    return StringBuilder("Vud3HidReportListener::onRegistrationInformationChange() name=")
           << host_.get().pcName;
  });
  for (const auto& [handle, transportString] : registered_.get()) {
    if (run.isStopping()) return;
    send<Vud3RegisterHostVisitor>(transportString);
  }
}

void Vud3HidReportListener::addHidConnection(const std::string& transportString,
                                             Vud3HidConnection& connection) {
  const std::string key = makeKey(getTargetAddress(transportString));
  connections_.change([&](Connections& connections) { connections[key] = &connection; });
  logDetail([&] {
    DWORD handle = 0;
    getLongProperty(transportString, property::kHandle, handle);
    return StringBuilder("Vud3HidReportListener::addHidConnection() [") << key << "," << handle << "]";
  });
}

void Vud3HidReportListener::removeHidConnection(const std::string& transportString,
                                                Vud3HidConnection& connection) {
  const std::string key = makeKey(getTargetAddress(transportString));
  connections_.change([&](Connections& connections) {
    auto found = connections.find(key);
    if (found != connections.end() && found->second == &connection) connections.erase(found);
  });
  logDetail([&] { return StringBuilder("Vud3HidReportListener::removeHidConnection() key=") << key; });
}

// The connection is kept in the step that finds it, and then the module of the device on its top: the client may take
// its time.
void Vud3HidReportListener::doAccept(Data& report) {
  TraceScope trace(category::kVud3Transport, "Vud3HidReportListener::doAccept()");
  Vud3HidConnection* receiver = nullptr;
  std::shared_ptr<void> held;
  connections_.change([&](Connections& connections) {
    auto found = connections.find(makeKey(source_));
    if (found == connections.end()) return;
    receiver = found->second;
    held = receiver->hold();
  });
  if (!held) return;
  const Connectable& device = findDevice(*receiver);
  ModuleInUse module(&typeid(device));
  std::shared_ptr<void> heldInside = std::move(held);  // goes before the module
  logDetail([&] {
    return StringBuilder("Vud3HidReportListener::doAccept() source=")
           << source_.toString() << " report=" << report;
  });
  receiver->doAccept(report);
}

}  // namespace kiv
