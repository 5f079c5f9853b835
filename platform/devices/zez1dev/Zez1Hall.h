#pragma once
#include "platform/devices/zez1dev/Zez1Device.h"

namespace platform {

class Zez1Hall : public Hall {
public:
  /// Throws std::system_error when an address cannot be had, std::invalid_argument for what is no device.
  Zez1Hall(const std::vector<std::string>& devices, const std::string& folder);

private:
  void attendNetworks() override;

  std::vector<Zez1Device*> all_;
  std::map<uint32_t, std::shared_ptr<void>> networks_;  // by broadcast address
};

}  // namespace platform
