#pragma once
// The network transport IPv4, which serves the print servers of laser products: here the printers that netdev plays. It
// is the transport VUD3 but for the search and for what can be written, so documents, alerts and the true end of jobs
// come from there.

#include "framework/devices/Discoverer.h"
#include "outside/ipv4/PrintServers.h"
#include "transports/ip/DeviceHandles.h"

namespace kiv {

/// Searches where a search's parameters say, and nowhere without:
///
///   Address             127.7.0.20;office       hosts, all asked at once
///   Subnets             127.7.0.0:255.255.255.0;...    one after the other, a second each; the first 1022 of each
///   UnverifiedAddress   127.7.0.40:Usb2         is believed without being asked; MacAddress comes along
///
/// A record bears the address as it was asked for. Any thread may search, also while others do.
class Ipv4Devices : public Discoverer {
public:
  static Ipv4Devices& getInstance();

  int doDiscover(const std::string& parameters) override;
  /// Looks for a record's Address.
  int doDiscoverSpecific(const std::string& properties) override;

private:
  void askHosts(const std::string& hosts);
  void askSubnets(const std::string& subnets);
  void believe(const std::string& device, const std::string& parameters);
  void report(const std::string& host, const PrintServer& server, bool hasAnswered);

  DeviceHandles handles_{"QN__IPV4HANDLES", "IPv4\\", 0x1800};
};

}  // namespace kiv
