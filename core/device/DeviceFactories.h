#pragma once
#include <map>

#include "core/device/DeviceFactory.h"
#include "framework/base/CriticalSection.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// Finds the factory for a device by the property "Device" of its text.
class DeviceFactories : public DeviceFactory, public SingleInstance<DeviceFactories> {
public:
  /// The factory stays the caller's and takes the place of an earlier one of that name.
  void registerFactory(const std::string& device, DeviceFactory& factory);

  std::unique_ptr<PrinterHandle> makePrinter(const std::string& text) { return doMakePrinter(text); }
  std::unique_ptr<ScannerHandle> makeScanner(const std::string& text) { return doMakeScanner(text); }
  std::unique_ptr<HidHandle> makeHid(const std::string& text) { return doMakeHid(text); }
  std::unique_ptr<Device> makeDevice(const std::string& text) { return doMakeDevice(text); }

  std::unique_ptr<PrinterHandle> doMakePrinter(const std::string& text) override;
  std::unique_ptr<ScannerHandle> doMakeScanner(const std::string& text) override;
  std::unique_ptr<HidHandle> doMakeHid(const std::string& text) override;
  std::unique_ptr<Device> doMakeDevice(const std::string& text) override;

private:
  /// One that makes nothing, when there is none for the text.
  DeviceFactory& find(const std::string& text);

  CriticalSection lock_;
  std::map<std::string, DeviceFactory*> factories_ GUARDED_BY(lock_);
  DeviceFactory none_;
};

}  // namespace kiv
