#include "outside/ipv4/Ipv4Devices.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "framework/base/Lowercase.h"
#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/ip/IpAddress.h"
#include "transports/ip/Networks.h"

namespace kiv {
namespace {

std::string getText(const std::string& properties, const char* property) {
  std::string text;
  getStringProperty(properties, property, text);
  return text;
}

}  // namespace

Ipv4Devices& Ipv4Devices::getInstance() {
  static Ipv4Devices instance;
  return instance;
}

int Ipv4Devices::doDiscover(const std::string& parameters) {
  log(category::kIp1Transport, kLogDetail, [&] { return "discover " + parameters; });
  return guard([&] {
    askHosts(getText(parameters, property::kAddress));
    askSubnets(getText(parameters, property::kSubnets));
    if (std::string host = getText(parameters, property::kUnverifiedAddress); !host.empty())
      believe(host, parameters);
  });
}

int Ipv4Devices::doDiscoverSpecific(const std::string& properties) {
  return guard([&] { askHosts(getText(properties, property::kAddress)); });
}

void Ipv4Devices::askHosts(const std::string& hosts) {
  std::map<DWORD, std::string> asked;
  std::istringstream list(hosts);
  for (std::string host; std::getline(list, host, ';');)
    if (auto address = findAddress(host)) asked.emplace(*address, host);
  std::vector<DWORD> addresses;
  for (const auto& [address, host] : asked) addresses.push_back(address);
  for (const PrintServer& server : findPrintServers(addresses))
    if (auto host = asked.find(server.address); host != asked.end()) report(host->second, server, true);
}

void Ipv4Devices::askSubnets(const std::string& subnets) {
  constexpr DWORD kAtMost = 1022;
  for (const UdpEndpoint& subnet : getRemoteNetworks(subnets + ";", 0)) {
    std::vector<DWORD> addresses;
    const DWORD first = subnet.getSubnet() + 1, count = subnet.address - subnet.getSubnet();
    for (DWORD i = 0; i + 1 < count && i < kAtMost; ++i) addresses.push_back(first + i);
    for (const PrintServer& server : findPrintServers(addresses))
      report(formatIpAddress(server.address), server, true);
  }
}

void Ipv4Devices::believe(const std::string& device, const std::string& parameters) {
  const std::string host = device.substr(0, device.find(':'));
  BYTE hardwareAddress[6] = {};
  DWORD length;
  getByteArrayProperty(parameters, property::kMacAddress, hardwareAddress, sizeof hardwareAddress, length);
  report(host,
         {findAddress(host).value_or(kDhcpAddress),
          findPort(device.substr(std::min(host.size() + 1, device.size()))),
          Data(hardwareAddress, sizeof hardwareAddress)},
         false);
}

void Ipv4Devices::report(const std::string& host, const PrintServer& server, bool hasAnswered) {
  const std::string portType = getPortType(server.port);
  const DeviceHandles::Found handles = handles_.get({toLower(host) + "_" + portType});
  if (handles.empty()) return;
  std::string record;
  setStringProperty(record, property::kTransport, "IPv4");
  setStringProperty(record, property::kDevice, "CpdPrinter");
  setLongProperty(record, property::kChannelId, 1);
  setLongProperty(record, property::kHandle, handles.begin()->second);
  setStringProperty(record, property::kAddress, host);
  setStringProperty(record, property::kPortType, portType);
  setLongProperty(record, property::kIpAddress, server.address);
  setLongProperty(record, property::kIpPort, server.port);
  setByteArrayProperty(record, property::kMacAddress, server.hardwareAddress.data(),
                       static_cast<DWORD>(server.hardwareAddress.size()));
  if (hasAnswered)
    setStringProperty(record, property::kAdapterModelName, "Simulated print server");
  else
    setLongProperty(record, property::kUnverified, 1);
  notify(record);
}

}  // namespace kiv
