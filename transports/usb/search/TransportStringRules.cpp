/*
 * Checks a device's property text before a connection is made from it. One validate() serves
 * printers and scanners; the two rule objects differ in the sizes they demand and in their log
 * wording. The checks run from transport to sizes to handle, and the first that fails ends the
 * call with its reason in the log.
 */
#include "transports/usb/search/TransportStringRules.h"

#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {

const TransportStringRules TransportStringRules::kPrinter{
    "Usb1PrinterConnectionFactory",
    {{property::kWritePacketSize, "TransportString, Error write byte size, size="},
     {property::kReadPacketSize, "TransportString, Error read byte size, size="}},
    ". TransportString=",
    "Unable to find device in Devices, ret=false."};

const TransportStringRules TransportStringRules::kScanner{
    "Usb1ScanConnectionFactory",
    {{property::kWritePacketSize, "Error WRITE_PACKET_SIZE size="},
     {property::kReadPacketSize, "Error READ_PACKET_SIZE size="},
     {property::kReadPacketSize2, "Error READ_PACKET_SIZE_2 size="}},
    " TransportString=",
    "Unable to find device in Devices,false"};

bool TransportStringRules::validate(const std::string& text, bool checkDevice) const {
  TraceScope trace(category::kUsb1Transport, [&] {
    return StringBuilder(factory) << "::validateTransportString(" << checkDevice << "): ";
  });
  // Set first, so that the early returns below are logged as false without saying so themselves.
  trace.setResult(boolToText(false));
  auto isMissing = [&](const char* key) {
    trace.log(
        [&] { return StringBuilder("TransportString, invalid key=") << key << " TransportString=" << text; });
    return false;
  };

  std::string transport;
  if (getStringProperty(text, property::kTransport, transport)) return isMissing(property::kTransport);
  if (transport != "USB1") return isMissing("USB1");
  // With kPrinter, a write size of 64 passes, then a read size of 0 logs "Error read byte size,
  // size=0" and ends the check.
  for (const Size& size : sizes) {
    DWORD value = 0;
    if (getLongProperty(text, size.descriptor, value)) return isMissing(size.descriptor);
    if (value == 0) {
      trace.log([&] { return StringBuilder(size.failure) << value << textFollows << text; });
      return false;
    }
  }
  DWORD handle = 0;
  if (checkDevice && getLongProperty(text, property::kHandle, handle)) return isMissing(property::kHandle);
  // A port number of 0 is the mark of a handle that no present device has.
  if (checkDevice && UsbDevices::getInstance().find(handle)->getPortNumber() == 0) {
    trace.setResult(noDevice);
    return false;
  }
  trace.setResult(boolToText(true));
  return true;
}

}  // namespace kiv
