#include "transports/usb/connections/Usb1ConnectionKinds.h"

#include "transports/common/protocols/DataTraceProtocol.h"
#include "transports/usb/connections/Usb1BpdScanAdapter.h"
#include "transports/usb/connections/Usb1CpdScanAdapter.h"
#include "transports/usb/connections/Usb1EscDataProtocol.h"
#include "transports/usb/connections/Usb1EscProtocol.h"
#include "transports/usb/connections/Usb1HidAdapter.h"
#include "transports/usb/connections/Usb1LocalScanProtocol.h"
#include "transports/usb/connections/Usb1NpaPrintProtocol.h"
#include "transports/usb/connections/Usb1NpaWrapPrintProtocol.h"
#include "transports/usb/connections/Usb1ObjectStoreProtocol.h"
#include "transports/usb/connections/Usb1PrintAdapter.h"
#include "transports/usb/connections/Usb1PrintProtocol.h"
#include "transports/usb/connections/Usb1Session.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {
namespace {

using Stack = std::shared_ptr<ConnectionStack>;

template <class... OnTop>
Stack makePrinter(const std::string& text, const UsbDevice& device, std::unique_ptr<OnTop>... onTop) {
  return ConnectionStack::make(std::move(onTop)..., std::make_unique<Usb1NpaPrintProtocol>(),
                               std::make_unique<Usb1PrintProtocol>(device.getWritePacketSize()),
                               std::make_unique<DataTraceProtocol>(text),
                               std::make_unique<Usb1PrintAdapter>(device));
}

Stack makePrinter(const std::string& text) {
  return makePrinter(text, UsbDevice(text));
}

Stack makeWrappedPrinter(const std::string& text) {
  const UsbDevice device(text);
  return makePrinter(text, device,
                     std::make_unique<Usb1NpaWrapPrintProtocol>(device.getWritePacketSize(), true));
}

Stack makeBpdScanner(const std::string& text) {
  UsbDevices::Device device = UsbDevices::getInstance().find(UsbDevice(text).getHandle());
  return ConnectionStack::make(std::make_unique<Usb1ObjectStoreProtocol>(),
                               std::make_unique<Usb1LocalScanProtocol>(),
                               std::make_unique<Usb1BpdScanAdapter>(*device));
}

Stack makeCpdScanner(const std::string& text) {
  return ConnectionStack::make(std::make_unique<Usb1Session>(text), std::make_unique<Usb1EscProtocol>(),
                               std::make_unique<DataTraceProtocol>(text),
                               std::make_unique<Usb1EscDataProtocol>(text),
                               std::make_unique<Usb1CpdScanAdapter>(text));
}

Stack makeHid(const std::string& text) {
  return ConnectionStack::make(std::make_unique<Usb1HidAdapter>(UsbDevice(text)));
}

using MakeStack = Stack (*)(const std::string& transportString);

Usb1ConnectionKind printer(const char* name, const char* factory, MakeStack makeStack) {
  return {name, factory, makeStack, &TransportStringRules::kPrinter, true};
}

}  // namespace

const Usb1ConnectionKind  //
    kPrinterPrint = printer("printerprint", "Usb1PrintConnectionFactory", makePrinter),
    kPrinterBidi = printer("printerbidi", "Usb1BidiPrintConnectionFactory", makePrinter),
    kPrinterAlert = printer("printeralert", "Usb1AlertPrintConnectionFactory", makePrinter),
    kPrinterNpaWrapPrint =
        printer("printernpaWrapPrint", "Usb1NpaPrintConnectionFactory", makeWrappedPrinter),
    kPrinterNpaBidi = printer("printernpaBidi", "Usb1NpaBidiPrintConnectionFactory", makeWrappedPrinter),
    kBpdScannerBidi = {"scannerbidi", "Usb1BpdScanBidiConnectionFactory", makeBpdScanner,
                       &TransportStringRules::kScanner},
    kCpdScannerBidi = {"scannerbidi", "Usb1CpdScanConnectionFactory", makeCpdScanner, nullptr, false, true},
    kHidAlert = {"hidalert", "Usb1AlertHidConnectionFactory", makeHid};

}  // namespace kiv
