#include "transports/vud3/hcp/HcpDeviceRecord.h"

#include <charconv>

#include "framework/base/StringBuilder.h"
#include "transports/ip/IpAddress.h"
#include "transports/vud3/hcp/HcpMacAddress.h"

namespace kiv {
namespace {

std::string_view from(std::string_view text, char first) {
  size_t at = text.find(first);
  return at == text.npos ? std::string_view() : text.substr(at);
}

/// What lies between the first and the last quote, or behind the only one. A text without quotes stays as it
/// is.
std::string_view stripQuotes(std::string_view text) {
  std::string_view quoted = from(text, '"');
  if (quoted.empty()) return text;
  quoted.remove_prefix(1);
  return quoted.substr(0, quoted.rfind('"'));
}

int numberIn(std::string_view text) {
  int number = 0;
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

template <DWORD HcpDeviceRecord::*field>
void readAddress(HcpDeviceRecord& record, std::string_view value) {
  record.*field = parseIpAddress(std::string(stripQuotes(value)));
}

template <std::string HcpDeviceRecord::*field>
void readString(HcpDeviceRecord& record, std::string_view value) {
  record.*field = stripQuotes(value);
}

void readMac(HcpDeviceRecord& record, std::string_view value) {
  std::string_view digits = stripQuotes(value);
  if (!isHexText(digits, 12)) return;
  Data address = reverseMacBits(hexToBytes(digits));
  record.macText = toHexString(address.data(), static_cast<int>(address.size()));
  for (char& digit : record.macText)
    if (digit >= 'a') digit += 'A' - 'a';
}

void readAddressSource(HcpDeviceRecord& record, std::string_view value) {
  record.addressSource = numberIn(stripQuotes(value));
}

void readPasswordSet(HcpDeviceRecord& record, std::string_view value) {
  record.passwordSet = stripQuotes(value) == "TRUE";
}

// The texts of attached devices begin with the number of their port.

void readDeviceId(HcpDeviceRecord& record, std::string_view value) {
  std::string_view id = from(value, '"');
  if (!id.empty()) record.ieee1284Ids.emplace_back(stripQuotes(id));
}

void readAttached(HcpDeviceRecord& record, std::string_view value) {
  std::string_view flag = from(stripQuotes(value), ' ');
  if (!flag.empty()) record.attached.push_back(numberIn(flag) == 1);
}

void readModel(HcpDeviceRecord& record, std::string_view value) {
  record.usbPort = numberIn(value.substr(0, 1));
  DWORD model = hexToNumber(stripQuotes(value));
  record.vendorId = static_cast<WORD>(model >> 16);
  record.productId = static_cast<WORD>(model);
}

constexpr struct {
  std::string_view key;
  void (*read)(HcpDeviceRecord& record, std::string_view value);
} kKeys[] = {
    {"IPADDRESS", readAddress<&HcpDeviceRecord::ipAddress>},
    {"IPNETMASK", readAddress<&HcpDeviceRecord::ipMask>},
    {"IPGATEWAY", readAddress<&HcpDeviceRecord::ipGateway>},
    {"IPNAME", readString<&HcpDeviceRecord::ipName>},
    {"MACLAA", readString<&HcpDeviceRecord::localMacText>},
    {"MACUAA", readMac},
    {"IPADDRSOURCE", readAddressSource},
    {"1284STRID", readDeviceId},
    {"PASSWORDSET", readPasswordSet},
    {"ADAPTERNAME", readString<&HcpDeviceRecord::adapterName>},
    {"CPDATTACHED", readAttached},
    {"PRINTERVIDPID", readModel},
};

}  // namespace

bool HcpDeviceRecord::hasAddress() const {
  return ipAddress != 0 && ipAddress != 0xFFFFFFFF && ipAddress != kDhcpAddress;
}

void HcpDeviceRecord::readText(std::string_view text) {
  size_t blank = text.find(' ');
  if (blank == text.npos) return;
  for (const auto& known : kKeys)
    if (known.key == text.substr(0, blank)) known.read(*this, text.substr(blank + 1));
}

}  // namespace kiv
