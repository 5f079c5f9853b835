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

UsbDevices::Device UsbDevices::findListed(DWORD handle) {
  for (const Device& device : devices_)
    if (device->getHandle() == handle) return device;
  return nullptr;
}

UsbDevices::Device UsbDevices::find(DWORD handle) {
  CriticalSectionLock hold(lock_);
  if (Device device = findListed(handle)) return device;
  auto last = latest_.find(handle);
  return last != latest_.end() ? last->second.device : std::make_shared<const UsbNullDevice>();
}

UsbDevices::Device UsbDevices::get(DWORD handle) {
  unsigned before = 0;
  auto look = [&] {
    CriticalSectionLock hold(lock_);
    before = deliveries_;
    return findListed(handle);
  };
  if (Device device = look()) {
    logDetail("UsbDevices::get: rc=conn");
    return device;
  }
  emptyList();
  const int searched = Usb1DiscovererManager::getInstance().doDiscover("");
  const Device device = takeFound(handle, searched == ERROR_BUSY ? 0 : before);
  logDetail(device ? "UsbDevices::get: discovery, rc=conn" : "UsbDevices::get: rc=nullDevice");
  return device ? device : std::make_shared<const UsbNullDevice>();
}

UsbDevices::Device UsbDevices::takeFound(DWORD handle, unsigned before) {
  CriticalSectionLock hold(lock_);
  if (Device device = findListed(handle)) return device;
  // Another search has emptied the list again, or just does.
  auto last = latest_.find(handle);
  if (last == latest_.end()) return nullptr;
  if (last->second.number > before) return last->second.device;
  latest_.erase(last);
  return nullptr;
}

}  // namespace kiv
