/*
 * Defines the kinds of USB connection by their names and the function that builds their stack.
 * Printer stacks share the four lower components, and the wrapped ones put one more on top; the
 * HID stack is a single adapter.
 */
#include "transports/usb/Usb1ConnectionKinds.h"

#include "transports/common/DataTraceProtocol.h"
#include "transports/usb/Usb1HidAdapter.h"
#include "transports/usb/Usb1NpaPrintProtocol.h"
#include "transports/usb/Usb1NpaWrapPrintProtocol.h"
#include "transports/usb/Usb1PrintAdapter.h"
#include "transports/usb/Usb1PrintProtocol.h"

namespace kiv {
namespace {

using Stack = std::shared_ptr<ConnectionStack>;

// Components are listed from the top down, so the trace sees what passes between the print
// protocol and the adapter.
template <class... OnTop>
Stack makePrinter(const std::string& text, const UsbDevice& device, std::unique_ptr<OnTop>... onTop) {
  return ConnectionStack::make(std::move(onTop)..., std::make_unique<Usb1NpaPrintProtocol>(),
                               std::make_unique<Usb1PrintProtocol>(device.getWritePacketSize()),
                               std::make_unique<DataTraceProtocol>(text),
                               std::make_unique<Usb1PrintAdapter>(device));
}

// The only overload that fits MakeStack, so the bare name `makePrinter` in the table below means
// this one.
Stack makePrinter(const std::string& text) {
  return makePrinter(text, UsbDevice(text));
}

Stack makeWrappedPrinter(const std::string& text) {
  // Parsed once, because the wrapping and the print protocol must both get this device's packet
  // size.
  const UsbDevice device(text);
  return makePrinter(text, device,
                     std::make_unique<Usb1NpaWrapPrintProtocol>(device.getWritePacketSize(), true));
}

Stack makeHid(const std::string& text) {
  return ConnectionStack::make(std::make_unique<Usb1HidAdapter>(UsbDevice(text)));
}

using MakeStack = Stack (*)(const std::string& transportString);

Usb1ConnectionKind printer(const char* name, const char* factory, MakeStack makeStack) {
  return {name, factory, makeStack, &TransportStringRules::kPrinter, true};
}

}  // namespace

// The first three kinds build equal stacks and differ only in their names, as do the two wrapped
// ones.
const Usb1ConnectionKind  //
    kPrinterPrint = printer("printerprint", "Usb1PrintConnectionFactory", makePrinter),
    kPrinterBidi = printer("printerbidi", "Usb1BidiPrintConnectionFactory", makePrinter),
    kPrinterAlert = printer("printeralert", "Usb1AlertPrintConnectionFactory", makePrinter),
    kPrinterNpaWrapPrint =
        printer("printernpaWrapPrint", "Usb1NpaPrintConnectionFactory", makeWrappedPrinter),
    kPrinterNpaBidi = printer("printernpaBidi", "Usb1NpaBidiPrintConnectionFactory", makeWrappedPrinter),
    kHidAlert = {"hidalert", "Usb1AlertHidConnectionFactory", makeHid};

}  // namespace kiv
