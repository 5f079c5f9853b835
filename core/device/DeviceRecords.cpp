#include "core/device/DeviceRecords.h"

#include "core/device/DeviceFactories.h"
#include "core/handles/DeviceRegistry.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

std::string keepClientSettings(std::string properties, const std::string& stored) {
  std::string portname;
  if (getStringProperty(stored, property::kPortname, portname) == ERROR_SUCCESS && !portname.empty())
    setWriteableStringProperty(properties, property::kPortname, portname);
  DWORD trueEndOfJob;
  if (getLongProperty(stored, property::kTrueEndOfJob, trueEndOfJob) == ERROR_SUCCESS && trueEndOfJob > 0)
    setWriteableLongProperty(properties, property::kTrueEndOfJob, trueEndOfJob);
  return properties;
}

/// `make` is the operation of DeviceFactories for that kind.
template <class Handle, class Make>
int load(DWORD handle, int found, const std::string& text, Make make) {
  if (found != ERROR_SUCCESS) return found;
  std::unique_ptr<Handle> object = (DeviceFactories::getInstance().*make)(text);
  if (!object) return ERROR_INVALID_HANDLE;
  DeviceRegistry<Handle>::getInstance().add(handle, std::move(object));
  return ERROR_SUCCESS;
}

}  // namespace

int DeviceRecords::loadPrinter(DWORD handle) {
  std::string text;
  int found = getPrinter(handle, text);
  return load<PrinterHandle>(handle, found, text, &DeviceFactories::makePrinter);
}

int DeviceRecords::loadScanner(DWORD handle) {
  std::string text;
  int found = getScanner(handle, text);
  return load<ScannerHandle>(handle, found, text, &DeviceFactories::makeScanner);
}

int DeviceRecords::loadHid(DWORD handle) {
  std::string text;
  int found = getHid(handle, text);
  return load<HidHandle>(handle, found, text, &DeviceFactories::makeHid);
}

int DeviceRecords::updatePrinter(const std::string& properties) {
  DWORD handle;
  if (int code = getLongProperty(properties, property::kHandle, handle)) return code;
  return store().changeEntry(kPrinterStore, handle, [&](const std::string& stored) {
    return keepClientSettings(properties, stored);
  });
}

int DeviceRecords::write(const std::string& storeName, const std::string& properties) {
  DWORD handle;
  if (int code = getLongProperty(properties, property::kHandle, handle)) return code;
  return store().setEntry(storeName, handle, properties);
}

}  // namespace kiv
