#include "transports/usb/search/Usb1ScanDiscoverer.h"

#include "framework/base/OsVersion.h"
#include "framework/log/Logger.h"
#include "transports/usb/search/Usb1AuthorizationManager.h"
#include "transports/usb/search/UsbDevices.h"
#include "transports/usb/search/UsbInterfaceFile.h"
#include "transports/usb/search/UsbInterfaceSet.h"
#include "transports/usb/search/UsbPrinter.h"
#include "transports/usb/search/UsbScanner.h"

namespace kiv {
namespace {

bool isAuthorized(const UsbScanner& scanner) {
  return Usb1AuthorizationManager::getInstance().doAuthorize(scanner);
}

void add(UsbScanner& scanner, const std::string& path, std::vector<UsbDevice>& scanners) {
  scanner.setDevicePath(path);
  scanner.setSerialNumber(UsbScanner::getSerialNumber(path));
  scanners.push_back(scanner);
}

std::vector<UsbDevice> enumerateByClass() {
  constexpr char kCaller[] = "Usb1ScanDiscoverer::enumerate: ";
  TraceScope trace(category::kUsb1TransportDiscovery, kCaller);
  std::vector<UsbDevice> scanners;
  forEachUsbDevice(GUID_DEVINTERFACE_IMAGE, kCaller,
                   [&](UsbInterfaceSet& found, const std::string& instanceId) {
                     UsbScanner scanner;
                     scanner.setVid(UsbPrinter::parseVid(instanceId));
                     scanner.setPid(UsbPrinter::parsePid(instanceId));
                     if (!isAuthorized(scanner)) return;
                     std::string path;
                     if (found.getPath(path) != 0) {
                       trace.log([] {
                         return StringBuilder("SetupDiGetInterfaceDeviceDetail rc=FALSE lastError=")
                                << GetLastError() << ".";
                       });
                       return;
                     }
                     trace.log([&] { return "SetupDiGetInterfaceDeviceDetail DevicePath=" + path + "."; });
                     add(scanner, path, scanners);
                   });
  return scanners;
}

// There the driver numbers its devices, and nobody lists them.
std::vector<UsbDevice> enumerate9x() {
  TraceScope trace(category::kUsb1TransportDiscovery, "Usb1ScanDiscoverer::enumerate9x: ");
  std::vector<UsbDevice> scanners;
  for (int number = 0; number < 128; ++number) {
    std::string path = "\\\\.\\Usbscan" + std::to_string(number);
    if (!UsbInterfaceFile(path)) continue;
    UsbScanner scanner;
    scanner.setVid(UsbScanner::readVendorId(path));
    scanner.setPid(UsbScanner::readProductId(path));
    if (scanner.getVid() != 0 && scanner.getPid() != 0 && isAuthorized(scanner)) add(scanner, path, scanners);
  }
  return scanners;
}

}  // namespace

Usb1ScanDiscoverer::Usb1ScanDiscoverer()
    : UsbDiscoverer("Usb1ScanDiscoverer", {"CpdScanner", "BpdScanner"}) {}

std::vector<UsbDevice> Usb1ScanDiscoverer::enumerate(const std::string&) {
  UsbDevices::getInstance().emptyList();
  return OsVersion::getInstance().isWin9x() ? enumerate9x() : enumerateByClass();
}

}  // namespace kiv
