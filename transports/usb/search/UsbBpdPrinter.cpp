#include "transports/usb/search/UsbBpdPrinter.h"

#include "protocols/npa/NpaCommands.h"

namespace kiv {
namespace {

bool readAnswer(const Data& reply, std::string& number) {
  const DcSummaryCommand summary;
  if (reply.size() <= NpaCommand::kMinimumSize || !summary.isResponse(reply)) return false;
  summary.getSerialNumber(reply, number);
  return true;
}

}  // namespace

UsbBpdPrinter::UsbBpdPrinter(const std::string& properties)
    : UsbBidiPrinter(properties, "UsbBpdPrinter",
                     {"Usb1DevelopmentBpdSerialNumber", true, DcSummaryCommand().data(), readAnswer}) {}

}  // namespace kiv
