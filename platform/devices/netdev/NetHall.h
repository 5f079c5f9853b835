#pragma once
#include "platform/devices/functions/Hall.h"
#include "platform/devices/netdev/NetDevice.h"

namespace platform {

class NetHall : public Hall {
public:
  /// Throws std::system_error when an address cannot be had, std::invalid_argument for what is no device.
  NetHall(const std::vector<std::string>& devices, const std::string& folder);

private:
  void attendNetworks() override;
  void hearQuery(InternetPlace host, uint32_t broadcast, const std::string& datagram);
  void hearRequest(InternetPlace host, const std::string& datagram);

  std::vector<NetDevice*> all_;
  std::map<uint32_t, std::vector<std::shared_ptr<void>>> networks_;  // by broadcast address
};

}  // namespace platform
