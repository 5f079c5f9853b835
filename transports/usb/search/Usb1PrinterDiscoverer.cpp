/*
 * Finds printers whose port, path, device ID and serial number are all known. enumerate() goes
 * through two interface classes into one list; getDevInfo() makes a printer from each instance ID,
 * and examine() fills in the rest or turns it down. The filters are asked before the port, path
 * and device ID are read.
 */
#include "transports/usb/search/Usb1PrinterDiscoverer.h"

#include <algorithm>

#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/usb/search/Usb1AuthorizationManager.h"
#include "transports/usb/search/UsbBpdPrinter.h"
#include "transports/usb/search/UsbCpdPrinter.h"

namespace kiv {
namespace {

constexpr char kCaller[] = "Usb1PrinterDiscoverer::getDevInfo(): ";

template <LogText Text>
void logDetail(Text text) {
  log(category::kUsb1TransportDiscovery, kLogDetail, [&] { return kCaller + buildText(text); });
}

// Returns false, as skipWithError() does, so that examine() can log and refuse in one statement.
bool skip(const char* reason, const UsbDevice& printer) {
  logDetail([&] { return StringBuilder(reason) << ", handle=" << printer.getHandle() << "."; });
  return false;
}

bool skipWithError(const char* call) {
  logDetail([&] { return StringBuilder(call) << ", lastError=" << GetLastError() << "."; });
  return false;
}

}  // namespace

Usb1PrinterDiscoverer::Usb1PrinterDiscoverer(const std::string& family)
    : UsbDiscoverer("Usb1PrinterDiscoverer", {"CpdPrinter", "BpdPrinter"}), family_(family) {}

std::vector<UsbDevice> Usb1PrinterDiscoverer::enumerate(const std::string& parameters) {
  TraceScope trace(category::kUsb1TransportDiscovery, "Usb1PrinterDiscoverer::enumerate(): ");
  std::vector<UsbDevice> printers;
  getDevInfo(GUID_DEVINTERFACE_USBPRINT, parameters, printers);
  getDevInfo(GUID_DEVINTERFACE_USB_DEVICE, parameters, printers);
  return printers;
}

void Usb1PrinterDiscoverer::getDevInfo(const GUID& interfaceClass, const std::string& parameters,
                                       std::vector<UsbDevice>& printers) {
  TraceScope trace(category::kUsb1TransportDiscovery, kCaller);
  std::string portname;
  getStringProperty(parameters, property::kPortname, portname);
  forEachUsbDevice(interfaceClass, kCaller, [&](UsbInterfaceSet& found, const std::string& instanceId) {
    UsbPrinter printer;
    printer.setVid(UsbPrinter::parseVid(instanceId));
    printer.setPid(UsbPrinter::parsePid(instanceId));
    printer.setSerialNumber(UsbPrinter::parseSerialNumber(instanceId));
    // The manager picks the filter by this family, so the one given to the constructor stands in
    // until the device ID tells the printer's own.
    printer.setDevice(family_);
    if (!examine(found, portname, printer)) return;
    // The two classes have the same printers.
    if (std::any_of(printers.begin(), printers.end(),
                    [&](const UsbDevice& known) { return known.isSameDevice(printer); }))
      return;
    // Only a printer not yet in the list gets here, so one seen in both classes keeps what the
    // USBPRINT pass found.
    printers.push_back(printer);
    logDetail([&] { return StringBuilder("Found handle=") << printer.getHandle() << "."; });
  });
}

// Later steps need what earlier ones have set: the filter needs the family, the device ID needs
// the path, and the serial number needs the family and a packet size.
bool Usb1PrinterDiscoverer::examine(UsbInterfaceSet& found, const std::string& portname,
                                    UsbPrinter& printer) {
  Usb1AuthorizationManager& filters = Usb1AuthorizationManager::getInstance();
  if (!filters.doAuthorize(printer)) return false;

  HKEY key = found.openKey();
  if (key == INVALID_HANDLE_VALUE) return skipWithError("SetupDiOpenDeviceInterfaceRegKey rc=invalidHandle");
  printer.readPort(key);
  // A printer without a port number is passed over even if the search names no port.
  if (printer.getPortNumber() == 0) {
    logDetail("Port=0, continuing.");
    return false;
  }
  if (!portname.empty() && portname != printer.getPortname()) return false;
  logDetail([&] { return "port number=" + printer.getPortname(); });

  std::string path;
  if (found.getPath(path) != 0) return skipWithError("SetupDiGetInterfaceDeviceDetail rc=FALSE");
  logDetail([&] { return "SetupDiGetInterfaceDeviceDetail DevicePath=" + path + "."; });
  printer.setDevicePath(path);
  printer.setDeviceId(UsbPrinter::readDeviceId(path));
  if (printer.getDeviceId().empty()) return skip("1284 DeviceId empty", printer);
  printer.setDevice(UsbPrinter::getFamily(printer.getDeviceId()));

  // Without a size, no connection could be made to ask for the serial number.
  if (printer.getReadPacketSize() == 0) printer.setReadPacketSize(4096);
  if (printer.getDevice() == "CpdPrinter") {
    // The helper is built from the property text, so what it needs must be set in `printer`
    // before, and its result has to be copied back.
    printer.setSerialNumber(UsbCpdPrinter(printer.getProperties()).findSerialNumber());
  } else {
    // Asked again because the family may now differ from family_, and because the device ID, which
    // the Bpd filter's brand check needs, is there only now.
    if (!filters.doAuthorize(printer)) return false;
    printer.setSerialNumber(UsbBpdPrinter(printer.getProperties()).findSerialNumber());
  }
  // skip() runs only for an empty serial number and makes the result false.
  return !printer.getSerialNumber().empty() || skip("Serial# empty", printer);
}

}  // namespace kiv
