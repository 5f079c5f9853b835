#pragma once
// What clients do with printers, scanners and button panels alike: openDevice<Printers>(7, 8193, {170}).

#include <algorithm>
#include <initializer_list>

#include "core/calls/ClientBuffer.h"
#include "core/device/DeviceRecords.h"
#include "core/device/DiscoveryManager.h"
#include "core/handles/DeviceRegistry.h"
#include "core/handles/HidHandle.h"
#include "core/handles/PrinterHandle.h"
#include "core/handles/ScannerHandle.h"
#include "protocols/properties/Properties.h"

namespace kiv {

/// The operations of DeviceRecords for one kind of devices.
struct RecordOperations {
  int (DeviceRecords::*get)(DWORD handle, std::string& text);
  int (DeviceRecords::*remove)(DWORD handle);
  int (DeviceRecords::*findByPortname)(const std::string& portname, std::string& text);
  int (DeviceRecords::*getAll)(std::vector<std::string>& texts);
};

template <class Registry>
inline constexpr RecordOperations kRecords{};
template <>
inline constexpr RecordOperations kRecords<Printers>{
    &DeviceRecords::getPrinter, &DeviceRecords::deletePrinter, &DeviceRecords::findPrinterByPortname,
    &DeviceRecords::enumPrinters};
template <>
inline constexpr RecordOperations kRecords<Scanners>{
    &DeviceRecords::getScanner, &DeviceRecords::deleteScanner, &DeviceRecords::findScannerByPortname,
    &DeviceRecords::enumScanners};
template <>
inline constexpr RecordOperations kRecords<Hids>{&DeviceRecords::getHid, &DeviceRecords::deleteHid,
                                                 &DeviceRecords::findHidByPortname, &DeviceRecords::enumHids};

/// A device that cannot be opened may have been plugged in elsewhere since it was found: then it is looked for
/// once, and opened again. Not after one of the `final` codes.
template <class Registry>
int openDevice(LONG clientId, DWORD handle, std::initializer_list<int> final) {
  std::string properties;  // empty as long as there is no device
  auto open = [&] {
    auto device = Registry::getInstance().acquire(handle);
    int code = guard([&] { return device->open(clientId); });
    if (code == ERROR_SUCCESS)
      device.keep();
    else if (device->getDevice())
      properties = device->getDevice()->getProperties();
    return code;
  };
  int code = open();
  if (properties.empty() || std::ranges::find(final, code) != final.end()) return code;
  guard([&] { DiscoveryManager::getInstance().discoverSpecific(properties); });
  return open();
}

template <class Registry>
int deleteDevice(DWORD handle) {
  if (Registry::getInstance().contains(handle)) return ERROR_BUSY;
  return (DeviceRecords::getInstance().*kRecords<Registry>.remove)(handle);
}

// The properties come from the device's record, whether or not anybody has it open.

/// `get` takes the property from the record's text.
template <class Registry, std::invocable<const std::string&> Get>
int getProperty(DWORD handle, Get get) {
  std::string record;
  int code = (DeviceRecords::getInstance().*kRecords<Registry>.get)(handle, record);
  return code == ERROR_SUCCESS ? get(record) : code;
}

template <class Registry>
int getString(DWORD handle, const char* key, char* buffer, LONG size, LONG& length) {
  length = 0;
  return getProperty<Registry>(handle, [&](const std::string& record) {
    std::string value;
    int code = getStringProperty(record, key, value);
    return code == ERROR_SUCCESS ? fillBuffer(buffer, size, length, value) : code;
  });
}

template <class Registry>
int getLong(DWORD handle, const char* key, LONG& value) {
  value = 0;
  return getProperty<Registry>(handle, [&](const std::string& record) {
    DWORD number = 0;
    int code = getLongProperty(record, key, number);
    value = static_cast<LONG>(number);
    return code;
  });
}

}  // namespace kiv
