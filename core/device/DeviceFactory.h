#pragma once
#include <memory>
#include <string>

#include "core/handles/HidHandle.h"
#include "core/handles/PrinterHandle.h"
#include "core/handles/ScannerHandle.h"

namespace kiv {

/// Makes the objects for a device from its property text. Null for what it does not make.
class DeviceFactory {
public:
  virtual ~DeviceFactory() = default;
  virtual std::unique_ptr<PrinterHandle> doMakePrinter(const std::string&) { return nullptr; }
  virtual std::unique_ptr<ScannerHandle> doMakeScanner(const std::string&) { return nullptr; }
  virtual std::unique_ptr<HidHandle> doMakeHid(const std::string&) { return nullptr; }
  /// A device that stands alone, to update its record.
  virtual std::unique_ptr<Device> doMakeDevice(const std::string&) { return nullptr; }
};

}  // namespace kiv
