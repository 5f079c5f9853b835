#include "transports/usb/search/Correlation.h"

#include <functional>

#include "framework/base/Lowercase.h"
#include "framework/log/Logger.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/PersistenceStore.h"
#include "transports/usb/search/Usb1AuthorizationManager.h"
#include "transports/usb/search/UsbHid.h"
#include "transports/usb/search/UsbPrinter.h"
#include "transports/usb/search/UsbScanner.h"

namespace kiv {
namespace {

using Texts = std::vector<std::string>;
using Devices = std::vector<UsbDevice>;

constexpr const LogCategory& kCategory = category::kUsb1TransportDiscovery;

bool isCpdPrinter(const UsbDevice& device) {
  return device.getDevice() == "CpdPrinter";
}
bool isBpdPrinter(const UsbDevice& device) {
  return device.getDevice() == "BpdPrinter";
}
bool isPrinter(const UsbDevice& device) {
  return isCpdPrinter(device) || isBpdPrinter(device);
}
bool isScanner(const UsbDevice& device) {
  return device.getDevice() == "CpdScanner" || device.getDevice() == "BpdScanner";
}
bool isHid(const UsbDevice& device) {
  return device.getDevice() == "CpdHid" || device.getDevice() == "BpdHid";
}

bool areOfOneDevice(const UsbDevice& one, const UsbDevice& other) {
  return one.getVid() == other.getVid() && one.getPid() == other.getPid() &&
         one.getSerialNumber() == other.getSerialNumber();
}

std::string identityOf(const UsbDevice& device) {
  return (StringBuilder("vid=") << device.getVid() << " pid=" << device.getPid()
                                << " serial #=" << device.getSerialNumber())
      .str();
}

void takeOverPort(UsbDevice& device, const UsbDevice& printer, DWORD makeHandle(DWORD port)) {
  device.setPortname(printer.getPortname());
  device.setPortNumber(printer.getPortNumber());
  device.setHandle(makeHandle(printer.getPortNumber()));
}

Devices collect(const Texts& texts, bool isWanted(const UsbDevice&)) {
  Devices devices;
  for (const std::string& text : texts)
    if (UsbDevice device(text); device.getVid() != 0 && device.getPid() != 0 && isWanted(device))
      devices.push_back(device);
  return devices;
}

// A printer that was found before may be plugged in elsewhere by now.
Devices collectPrinters(const Texts& found) {
  Devices printers = collect(found, isPrinter);
  Texts stored;
  PersistenceStore::getInstance().getEntries("PrinterStore", stored);
  const std::vector<UsbPrinter> plugged = UsbPrinter::listPlugged();
  for (const std::string& text : stored) {
    UsbDevice& printer = printers.emplace_back(text);
    for (const UsbPrinter& present : plugged)
      if (areOfOneDevice(printer, present)) takeOverPort(printer, present, UsbPrinter::makeHandle);
  }
  return printers;
}

// A Cpd scanner has more pipes than images need: its own text or a setting tells which they are.
void filterScannerEndpoints(UsbDevice& scanner) {
  Usb1AuthorizationManager& filters = Usb1AuthorizationManager::getInstance();
  filters.update(UsbScanner::getConfigurationText(scanner.getDevicePath()));
  const std::vector<UsbEndpoint> all = scanner.endpoints();
  scanner.clearEndpoints();
  for (UsbEndpoint endpoint : all) {
    if (!filters.doAuthorize(endpoint)) continue;
    if (endpoint.type == UsbEndpoint::kBulkIn) endpoint.maxPacketSize = 4096;
    scanner.addEndpoint(endpoint);
  }
}

/// What a scanner becomes beside a printer of its family, with what its pipes tell.
UsbDevice makeCpdScanner(const UsbDevice& found, const UsbDevice& printer) {
  TraceScope trace(kCategory, "Usb1DiscovererManager::makeCpdScanner: ");
  UsbCpdScanner pipes;
  pipes.setDevicePath(found.getDevicePath());
  pipes.assignEndpoints(found.getDevicePath());
  filterScannerEndpoints(pipes);

  UsbDevice scanner = found;
  scanner.clearEndpoints();
  for (const UsbEndpoint& endpoint : pipes.endpoints()) scanner.addEndpoint(endpoint);
  scanner.setWritePacketSize(pipes.getWritePacketSize());
  scanner.setReadPacketSize(4096);
  scanner.setReadPacketSize2(0);
  scanner.setDevice("CpdScanner");
  takeOverPort(scanner, printer, UsbScanner::makeHandle);
  return scanner;
}

UsbDevice makeBpdScanner(const UsbDevice& found, const UsbDevice& printer) {
  TraceScope trace(kCategory, "Usb1DiscovererManager::makeBpdScanner: ");
  UsbBpdScanner pipes;
  pipes.assignEndpoints(found.getDevicePath());

  UsbDevice scanner = found;
  for (const UsbEndpoint& endpoint : pipes.endpoints()) scanner.addEndpoint(endpoint);
  scanner.setWritePacketSize(pipes.getWritePacketSize());
  scanner.setReadPacketSize(pipes.getReadPacketSize());
  scanner.setReadPacketSize2(pipes.getReadPacketSize2());
  scanner.setDevice("BpdScanner");
  takeOverPort(scanner, printer, UsbScanner::makeHandle);
  return scanner;
}

void correlateHidDeviceAttributes(const Texts& found, Texts& made) {
  TraceScope trace(kCategory, "Usb1DiscovererManager::correlateHidDeviceAttributes: ");
  const Devices printers = collectPrinters(found);
  for (UsbDevice hid : collect(found, isHid)) {
    for (const UsbDevice& printer : printers) {
      if (!areOfOneDevice(hid, printer)) continue;
      takeOverPort(hid, printer, UsbHid::makeHandle);
      trace.log([&] { return "correlated (hid, printer), " + identityOf(hid); });
      break;
    }
    if (hid.getHandle() != 0) made.push_back(hid.getProperties());
  }
}

void correlateScannerDeviceAttributes(const Texts& found, Texts& made) {
  TraceScope trace(kCategory, "Usb1DiscovererManager::correlateScannerDeviceAttributes: ");
  const Devices printers = collectPrinters(found);
  for (const UsbDevice& scanner : collect(found, isScanner)) {
    for (const UsbDevice& printer : printers) {
      if (!areOfOneDevice(scanner, printer)) continue;
      if (!isPrinter(printer)) break;
      const size_t needed = isCpdPrinter(printer) ? 2 : 3;
      UsbDevice complete =
          isCpdPrinter(printer) ? makeCpdScanner(scanner, printer) : makeBpdScanner(scanner, printer);
      if (isCpdPrinter(printer)) complete.setWritePacketSize(scanner.getWritePacketSize());
      if (complete.endpoints().size() == needed) {
        trace.log([&] { return "correlated (scanner, printer), " + identityOf(complete); });
        made.push_back(complete.getProperties());
        break;
      }
      trace.log([&] {
        return StringBuilder("discarding scanner as it does not have ") << needed << " endpoints.";
      });
    }
  }
}

std::string identityWithCommas(const UsbDevice& device) {
  return (StringBuilder("vid=") << device.getVid() << ", pid=" << device.getPid()
                                << ", serial#=" << device.getSerialNumber() << ".")
      .str();
}

/// All that is no printer of the family.
void addOthers(const Devices& devices, bool isOfFamily(const UsbDevice&), Texts& made) {
  for (const UsbDevice& device : devices)
    if (!isOfFamily(device)) made.push_back(device.getProperties());
}

void correlateCpdDeviceAttributes(const Texts& found, Texts& made) {
  TraceScope trace(kCategory, "Usb1DiscovererManager::correlateCpdDeviceAttributes: ");
  Devices devices(found.begin(), found.end());
  bool correlated = false;
  for (const UsbDevice& printer : devices) {
    if (!isCpdPrinter(printer)) continue;
    UsbDevice *scanner = nullptr, *hid = nullptr;
    for (UsbDevice& other : devices) {
      if (isCpdPrinter(other) || !areOfOneDevice(printer, other)) continue;
      if (isScanner(other)) scanner = &other;
      if (isHid(other)) hid = &other;
      if (scanner && hid) break;
    }
    if (!scanner || !hid) continue;
    trace.log([&] { return "correlated (hid, scanner, prt): " + identityWithCommas(*scanner); });
    const UsbDevice complete = makeCpdScanner(*scanner, printer);
    if (complete.endpoints().size() != 2) {
      trace.log("discarding scanner & hid as scanner does not have 2 endpoints.");
      continue;
    }
    *scanner = complete;
    takeOverPort(*hid, printer, UsbHid::makeHandle);
    correlated = true;
  }
  if (correlated) addOthers(devices, isCpdPrinter, made);
}

void correlateBpdDeviceAttributes(const Texts& found, Texts& made) {
  TraceScope trace(kCategory, "Usb1DiscovererManager::correlateBpdDeviceAttributes: ");
  Devices devices(found.begin(), found.end());
  bool correlated = false;
  for (const UsbDevice& printer : devices) {
    if (!isBpdPrinter(printer)) continue;
    for (UsbDevice& other : devices) {
      if (!isScanner(other) || !areOfOneDevice(printer, other)) continue;
      trace.log([&] { return "correlated (scanner, prt): " + identityWithCommas(other); });
      other = makeBpdScanner(other, printer);
      correlated = true;
      break;
    }
  }
  if (correlated) addOthers(devices, isBpdPrinter, made);
}

using Correlate = void (*)(const Texts& found, Texts& made);

/// By the families that the product supports on USB; null when it needs none.
Correlate chooseCorrelation(const std::function<void(const char*)>& logFlag) {
  Texts supported;
  if (LocalizedSettings().getSupportedDevices(supported, "USB1") != ERROR_SUCCESS) return nullptr;
  // A name that is only the beginning of a family's stands for that, too.
  auto isSupported = [&](const std::string& family, const char* text) {
    for (const std::string& name : supported)
      if (toLower(family).starts_with(toLower(name))) {
        logFlag(text);
        return true;
      }
    return false;
  };
  const bool cpdScanner = isSupported("CpdScanner", "cpdScanner=true.");
  const bool bpdScanner = isSupported("BpdScanner", "bpdScanner=true.");
  const bool cpdHid = isSupported("CpdHid", "cpdHid=true.");
  if (cpdHid) return cpdScanner ? correlateCpdDeviceAttributes : correlateHidDeviceAttributes;
  if (cpdScanner) return correlateScannerDeviceAttributes;
  return bpdScanner ? correlateBpdDeviceAttributes : nullptr;
}

}  // namespace

Texts correlateDeviceAttributes(const Texts& found, const std::string& family) {
  TraceScope trace(kCategory, "Usb1DiscovererManager::correlateDeviceAttributes: ");
  Texts made;
  if (found.empty()) {
    trace.setResult("list is empty.");
    return made;
  }
  UsbDevice wanted;
  wanted.setDevice(family);
  Correlate correlate = isHid(wanted)       ? correlateHidDeviceAttributes
                        : isScanner(wanted) ? correlateScannerDeviceAttributes
                                            : chooseCorrelation([&](const char* flag) { trace.log(flag); });
  if (correlate) correlate(found, made);
  return made;
}

}  // namespace kiv
