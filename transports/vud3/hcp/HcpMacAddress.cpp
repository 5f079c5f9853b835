#include "transports/vud3/hcp/HcpMacAddress.h"

#include <algorithm>
#include <charconv>

namespace kiv {
namespace {

BYTE digitValue(char digit) {
  BYTE value = 0;
  std::from_chars(&digit, &digit + 1, value, 16);
  return value;
}

BYTE reverseBits(BYTE value) {
  BYTE reversed = 0;
  for (int bit = 0; bit < 8; ++bit)
    if (value & 1 << bit) reversed |= 0x80 >> bit;
  return reversed;
}

}  // namespace

Data hexToBytes(std::string_view text) {
  Data bytes((text.size() + 1) / 2, 0);
  for (size_t at = 0; at < text.size(); ++at)
    bytes.data()[at / 2] |= digitValue(text[at]) << (at % 2 ? 0 : 4);
  return bytes;
}

DWORD hexToNumber(std::string_view text) {
  DWORD number = 0;
  for (char digit : text) number = number << 4 | digitValue(digit);
  return number;
}

bool isHexText(std::string_view text, size_t digits) {
  return text.size() == digits && text.find_first_not_of("0123456789ABCDEFabcdef") == text.npos;
}

Data reverseMacBits(Data address) {
  std::transform(address.data(), address.data() + address.size(), address.data(), reverseBits);
  return address;
}

}  // namespace kiv
