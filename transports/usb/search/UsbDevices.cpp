#include "transports/usb/search/UsbDevices.h"

#include "framework/log/Logger.h"
#include "transports/usb/search/Usb1DiscovererManager.h"

namespace kiv {
namespace {

template <LogText Text>
void logDetail(Text text) {
  log(category::kUsb1Transport, kLogDetail, text);
}

}  // namespace

UsbDevices::UsbDevices() {
  attachTo(Usb1DiscovererManager::getInstance());
}

void UsbDevices::update(const std::string& properties) {
  auto device = std::make_shared<const UsbDevice>(properties);
  logDetail(
      [&] { return StringBuilder("UsbDevices::doUpdate: adding handle=") << device->getHandle() << "."; });
  CriticalSectionLock hold(lock_);
  devices_.remove_if([&](const Device& known) { return known->getHandle() == device->getHandle(); });
  devices_.push_back(device);
  latest_[device->getHandle()] = {device, ++deliveries_};
}

void UsbDevices::emptyList() {
  logDetail("UsbDevices::emptyList: ");
  CriticalSectionLock hold(lock_);
  devices_.clear();
}

void UsbDevices::remove(DWORD handle) {
  CriticalSectionLock hold(lock_);
  devices_.remove_if([&](const Device& device) { return device->getHandle() == handle; });
}

UsbDevices::Device UsbDevices::find(DWORD handle) {
  CriticalSectionLock hold(lock_);
  for (const Device& device : devices_)
    if (device->getHandle() == handle) return device;
  return nullptr;
}

UsbDevices::Device UsbDevices::get(DWORD handle) {
  if (Device device = find(handle)) {
    logDetail("UsbDevices::get: rc=conn");
    return device;
  }
  unsigned before;
  {
    CriticalSectionLock hold(lock_);
    before = deliveries_;
  }
  emptyList();
  const int searched = Usb1DiscovererManager::getInstance().doDiscover("");
  Device device = find(handle);
  if (!device) {
    // Another search has emptied the list again, or just does.
    CriticalSectionLock hold(lock_);
    auto last = latest_.find(handle);
    if (last != latest_.end() && (searched == ERROR_BUSY || last->second.number > before))
      device = last->second.device;
  }
  logDetail(device ? "UsbDevices::get: discovery, rc=conn" : "UsbDevices::get: rc=nullDevice");
  return device ? device : std::make_shared<const UsbNullDevice>();
}

}  // namespace kiv
