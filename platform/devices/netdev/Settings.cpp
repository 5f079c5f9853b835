#include "platform/devices/netdev/Settings.h"

#include <cstdio>
#include <sstream>
#include <stdexcept>

#include "platform/computer/Bytes.h"
#include "platform/winsock/Network.h"

namespace platform {
namespace {

std::string label(const std::string& text) {
  return bigEndian(text.size(), 1) + text;
}

std::string quoted(const std::string& key, const std::string& value) {
  return label(key + " \"" + value + '"');
}

}  // namespace

NetworkSettings NetworkSettings::parse(const std::string& text) {
  NetworkSettings settings;
  std::istringstream words(text);
  std::string address, hardware, port, rest;
  std::getline(words, address, ',');
  std::getline(words, hardware, ',');
  std::getline(words, port, ',');
  std::getline(words, settings.product);
  auto number = addressIn(address);
  constexpr char kDigits[] = "0123456789ABCDEFabcdef";
  if (!number || hardware.size() != 12 || settings.product.size() != 8 || port.size() != 1 || port < "1" ||
      port > "4" || (hardware + settings.product).find_first_not_of(kDigits) != std::string::npos)
    throw std::invalid_argument("a device looks like 127.7.0.20,0200001A2B3C,1,12AB3456, not " + text);
  settings.address = *number;
  settings.usbPort = port[0] - '0';
  settings.hardware = fromPlainHex(hardware);
  return settings;
}

std::string NetworkSettings::wireHardware() const {
  std::string mirrored;
  for (char byte : hardware) {
    int other = 0;
    for (int bit = 0; bit < 8; ++bit) other |= (byte >> bit & 1) << (7 - bit);
    mirrored += static_cast<char>(other);
  }
  return mirrored;
}

bool isDiscoveryQuery(const std::string& datagram) {
  return fits("00*5 01 00*6 0C '_host-config' 04 '_udp' 05 'local' 00 00 21 00 01", datagram);
}

std::string discoveryAnswer(const NetworkSettings& settings) {
  std::string texts = quoted("IPADDRESS", textOfAddress(settings.address)) +
                      quoted("IPNETMASK", textOfAddress(settings.mask)) +
                      quoted("IPGATEWAY", textOfAddress(settings.gateway())) +
                      quoted("MACUAA", plainHex(settings.wireHardware())) +
                      quoted("PRINTERVIDPID " + std::to_string(settings.usbPort), settings.product);
  if (settings.isAutomatic) texts += quoted("IPADDRSOURCE", "1");
  return bytesOf("00 00 84 00 00 00 00 01 00*4 03 'prn' 0C '_host-config' 04 '_udp' 05 'local' 00") +
         bytesOf("00 10 00 01 00 00 00 78") + bigEndian(texts.size(), 2) + texts;
}

AddressRequest AddressRequest::parse(const std::string& datagram) {
  constexpr size_t kHead = 34;
  AddressRequest request;
  if (!fits("'HCP1' 00 01 ..*6 00*10 ..*4 00 01 00 00 ..*4 *", datagram)) {
    request.mistake = "it does not begin as it should";
    return request;
  }
  request.hardware = datagram.substr(6, 6);
  request.oldAddress = static_cast<uint32_t>(fromBigEndian(datagram.substr(22, 4)));
  std::string lines = datagram.substr(kHead);
  if (fromBigEndian(datagram.substr(30, 4)) != lines.size()) request.mistake = "its text has another length";
  if (lines == "IPDHCPENABLE 1\n") {
    request.isAutomatic = true;
    return request;
  }
  std::istringstream words(lines);
  std::string key, value, again;
  for (auto& [name, number] : {std::pair<std::string, uint32_t&>("IPADDRESS", request.address),
                               {"IPNETMASK", request.mask},
                               {"IPGATEWAY", request.gateway}}) {
    words >> key >> value;
    number = addressIn(value).value_or(0);
    again += name + ' ' + textOfAddress(number) + '\n';
  }
  if (again != lines) request.mistake = "its text is none that a device knows";
  return request;
}

std::string addressAnswer(const NetworkSettings& settings, size_t status) {
  return bytesOf("'HCP1' 00 02") + settings.wireHardware() + std::string(14, '\0') + bigEndian(status, 2);
}

}  // namespace platform
