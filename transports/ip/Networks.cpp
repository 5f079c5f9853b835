#include "transports/ip/Networks.h"

#include "transports/ip/IpAddress.h"
#include "transports/ip/LocalHost.h"

namespace kiv {
namespace {

struct Subnet {
  std::string address;
  DWORD mask;
};

std::vector<Subnet> parse(const std::string& subnets) {
  std::vector<Subnet> entries;
  for (size_t start = 0, end; (end = subnets.find(';', start)) != subnets.npos; start = end + 1) {
    std::string entry = subnets.substr(start, end - start);
    size_t colon = entry.find(':');
    bool isWhole = colon != entry.npos;
    entries.push_back(
        {isWhole ? entry.substr(0, colon) : "", parseIpAddress(isWhole ? entry.substr(colon + 1) : "")});
  }
  return entries;
}

}  // namespace

std::vector<UdpEndpoint> getLocalNetworks(WORD port) {
  std::vector<UdpEndpoint> networks;
  LocalHost host;
  const WORD count = host.getAddressCount();
  for (WORD index = 0; index < count; ++index) {
    UdpEndpoint network{0, 0, port};
    if (host.getBroadcast(index, network.address) && host.getNetmask(index, network.mask))
      networks.push_back(network);
  }
  return networks;
}

std::vector<UdpEndpoint> getRemoteNetworks(const std::string& subnets, WORD port) {
  std::vector<UdpEndpoint> networks;
  for (const Subnet& subnet : parse(subnets))
    networks.push_back({parseIpAddress(subnet.address) | ~subnet.mask, subnet.mask, port});
  return networks;
}

void widenRemoteSubnets(std::string& subnets) {
  std::vector<Subnet> entries = parse(subnets);
  if (!entries.empty()) subnets.erase(subnets.rfind(';') + 1);
  for (const Subnet& subnet : entries)
    subnets += subnet.address + ":" + formatIpAddress(~(~subnet.mask << 1 | 1)) + ";";
}

}  // namespace kiv
