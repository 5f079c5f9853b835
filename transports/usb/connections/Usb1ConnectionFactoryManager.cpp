#include "transports/usb/connections/Usb1ConnectionFactoryManager.h"

#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"
#include "transports/usb/connections/Usb1DiscoveryVisitor.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {
namespace {

std::string makeKey(const std::string& connectionName, const std::string& family) {
  std::string name = connectionName;
  if (family == "BpdPrinter" && name == connection::kPrint) name = "npaWrapPrint";
  if (family == "BpdPrinter" && name == connection::kBidi) name = "npaBidi";
  for (auto [kind, word] : {std::pair("Printer", "printer"), {"Scanner", "scanner"}, {"Hid", "hid"}})
    if (family == std::string("Cpd") + kind || family == std::string("Bpd") + kind) return word + name;
  return name;
}

/// As a search has found it now. One that is not plugged in keeps its name and nothing that could be opened.
UsbDevice findDevice(const std::string& transportString) {
  const UsbDevice named(transportString);
  const UsbDevices::Device found = UsbDevices::getInstance().find(named.getHandle());
  if (found->getHandle() != 0) return *found;
  UsbDevice absent;
  absent.setHandle(named.getHandle());
  absent.setDevice(named.getDevice());
  absent.setVid(named.getVid());
  absent.setPid(named.getPid());
  absent.setSerialNumber(named.getSerialNumber());
  return absent;
}

}  // namespace

Connectable* Usb1ConnectionFactoryManager::doMake(Connectable* owner, const std::string& connectionName,
                                                  const std::string& transportString) {
  TraceScope trace(category::kUsb1Transport, "Usb1ConnectionFactoryManager::doMake: ");
  const UsbDevice device = findDevice(transportString);
  std::string key = makeKey(connectionName, device.getDevice());
  CriticalSectionLock lock(lock_);
  Usb1ConnectionFactory* factory = find(key);
  if (!factory) {
    trace.log([&] { return StringBuilder("name=") << key << " not found, rc=nullConnection."; });
    return &NullConnectable::getInstance();
  }
  const std::string properties = device.getProperties(), path = device.getDevicePath();
  if (!path.empty() && path != UsbDevice(transportString).getDevicePath()) {
    Usb1DiscoveryVisitor visitor(properties);
    visitor.setDevice(owner);
    owner->accept(visitor);
  }
  return factory->doMake(owner, key, properties);
}

Connectable* Usb1ConnectionFactoryManager::doForceMake(Connectable* owner, const std::string& connectionName,
                                                       const std::string& transportString) {
  TraceScope trace(category::kUsb1Transport, "Usb1ConnectionFactoryManager::doForceMake: ");
  std::string key = makeKey(connectionName, UsbDevice(transportString).getDevice());
  CriticalSectionLock lock(lock_);
  if (Usb1ConnectionFactory* factory = find(key)) return factory->doForceMake(owner, key, transportString);
  trace.log([&] { return StringBuilder("name=") << key << " not found, rc=nullConnection."; });
  return &NullConnectable::getInstance();
}

void Usb1ConnectionFactoryManager::doUnmake(Connectable* connection) {
  std::string name = connection->name();
  TraceScope trace(category::kUsb1Transport,
                   [&] { return StringBuilder("Usb1ConnectionFactoryManager::doUnmake: ") << name << "):"; });
  CriticalSectionLock lock(lock_);
  if (Usb1ConnectionFactory* factory = find(name))
    factory->doUnmake(connection);
  else
    trace.log("No factory found.");
}

void Usb1ConnectionFactoryManager::attach(Connectable& connection, Connectable& owner) {
  CriticalSectionLock lock(lock_);
  if (Usb1ConnectionFactory* factory = find(connection.name())) factory->attach(connection, owner);
}

void Usb1ConnectionFactoryManager::addFactory(Usb1ConnectionFactory& factory) {
  CriticalSectionLock lock(lock_);
  factories_.emplace(factory.getName(), &factory);
}

void Usb1ConnectionFactoryManager::removeFactory(Usb1ConnectionFactory& factory) {
  std::string key = factory.getName();
  CriticalSectionLock lock(lock_);
  if (find(key) == &factory)
    factories_.erase(key);
  else
    log(category::kUsb1Transport, kLogDetail, [&] {
      return StringBuilder("Usb1ConnectionFactoryManager::removeFactory(")
             << key << ") unable to find factory";
    });
}

Usb1ConnectionFactory* Usb1ConnectionFactoryManager::find(const std::string& key) {
  auto found = factories_.find(key);
  return found == factories_.end() ? nullptr : found->second;
}

}  // namespace kiv
