#pragma once
#include <string>
#include <vector>

#include "framework/base/SingleInstance.h"
#include "protocols/properties/PersistenceStore.h"

namespace kiv {

/// The records of all devices that were ever found: a property text each, under the device's handle, in a
/// store for each kind. They are what a client opens, and keep what only this computer knows: a printer's
/// port name, and whether to wait for the true end of its jobs.
///
/// All operations answer 0 or a Win32 code: 1168 when there is no such record, or no handle in the text.
class DeviceRecords : public SingleInstance<DeviceRecords> {
public:
  // Add the handle object of a record to its registry, for the registry itself. 6 when no factory knows the
  // device.
  int loadPrinter(DWORD handle);
  int loadScanner(DWORD handle);
  int loadHid(DWORD handle);

  int persistPrinter(const std::string& properties) { return write(kPrinterStore, properties); }
  /// Keeps the stored port name, and the true end of job when it is switched on.
  int updatePrinter(const std::string& properties);
  int updateScanner(const std::string& properties) { return write(kScannerStore, properties); }
  int updateHid(const std::string& properties) { return write(kHidStore, properties); }

  int getPrinter(DWORD handle, std::string& text) { return store().getEntry(kPrinterStore, handle, text); }
  int getScanner(DWORD handle, std::string& text) { return store().getEntry(kScannerStore, handle, text); }
  int getHid(DWORD handle, std::string& text) { return store().getEntry(kHidStore, handle, text); }

  /// The first one on that port, in any case; 1796 when there is none.
  int findPrinterByPortname(const std::string& portname, std::string& text) {
    return store().findByPortname(kPrinterStore, portname, text);
  }
  int findScannerByPortname(const std::string& portname, std::string& text) {
    return store().findByPortname(kScannerStore, portname, text);
  }
  int findHidByPortname(const std::string& portname, std::string& text) {
    return store().findByPortname(kHidStore, portname, text);
  }

  int enumPrinters(std::vector<std::string>& texts) { return store().getEntries(kPrinterStore, texts); }
  int enumScanners(std::vector<std::string>& texts) { return store().getEntries(kScannerStore, texts); }
  int enumHids(std::vector<std::string>& texts) { return store().getEntries(kHidStore, texts); }

  int deletePrinter(DWORD handle) { return store().deleteEntry(kPrinterStore, handle); }
  int deleteScanner(DWORD handle) { return store().deleteEntry(kScannerStore, handle); }
  int deleteHid(DWORD handle) { return store().deleteEntry(kHidStore, handle); }

private:
  friend SingleInstance;

  static constexpr char kPrinterStore[] = "PrinterStore";
  static constexpr char kScannerStore[] = "ScannerStore";
  static constexpr char kHidStore[] = "HidStore";

  DeviceRecords() = default;

  static PersistenceStore& store() { return PersistenceStore::getInstance(); }
  int write(const std::string& storeName, const std::string& properties);
};

}  // namespace kiv
