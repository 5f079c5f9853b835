#include "transports/usb/search/UsbCpdPrinter.h"

#include "protocols/bytes/ByteReader.h"

namespace kiv {
namespace {

using namespace std::string_view_literals;

constexpr std::string_view kRequest = "\xA5\x00\x07\x50\xE0\x81\x00\x02\x00\x16"sv;

// The answer: 0..3 head, 4..9 the command, 10 length of the text, 11.. the text. Printers fill its end with
// blanks or zeros.
bool readAnswer(const Data& reply, std::string& number) {
  const ByteReader bytes(reply);
  if (bytes.size() <= 10 || bytes.part(4, 6) != kRequest.substr(4)) return false;
  const size_t length = bytes.byte(10);
  if (bytes.size() < 11 + length) return true;
  std::string_view text = bytes.part(11, length);
  text = text.substr(0, text.find('\0'));
  while (text.size() > 1 && static_cast<BYTE>(text.back()) < '0') text.remove_suffix(1);
  number = text;
  return true;
}

}  // namespace

UsbCpdPrinter::UsbCpdPrinter(const std::string& properties)
    : UsbBidiPrinter(properties, "UsbCpdPrinter",
                     {"Usb1DevelopmentCpdSerialNumber", false, Data(std::string(kRequest)), readAnswer}) {}

}  // namespace kiv
