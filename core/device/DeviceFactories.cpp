#include "core/device/DeviceFactories.h"

#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {

void DeviceFactories::registerFactory(const std::string& device, DeviceFactory& factory) {
  CriticalSectionLock lock(lock_);
  factories_[device] = &factory;
}

std::unique_ptr<PrinterHandle> DeviceFactories::doMakePrinter(const std::string& text) {
  return find(text).doMakePrinter(text);
}

std::unique_ptr<ScannerHandle> DeviceFactories::doMakeScanner(const std::string& text) {
  return find(text).doMakeScanner(text);
}

std::unique_ptr<HidHandle> DeviceFactories::doMakeHid(const std::string& text) {
  return find(text).doMakeHid(text);
}

std::unique_ptr<Device> DeviceFactories::doMakeDevice(const std::string& text) {
  std::unique_ptr<Device> device = find(text).doMakeDevice(text);
  if (!device)
    log(category::kServer, kLogDetail,
        [&] { return StringBuilder("DeviceFactories unable to make device: ") << text; });
  return device;
}

DeviceFactory& DeviceFactories::find(const std::string& text) {
  std::string device;
  getStringProperty(text, property::kDevice, device);
  CriticalSectionLock lock(lock_);
  auto found = factories_.find(device);
  return found == factories_.end() ? none_ : *found->second;
}

}  // namespace kiv
