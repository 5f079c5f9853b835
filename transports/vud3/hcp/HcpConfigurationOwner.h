#pragma once
#include "transports/common/SharedOwner.h"
#include "transports/vud3/hcp/HcpDeviceRecord.h"

namespace kiv {

/// Gives one device its new configuration.
class HcpConfigurationOwner : public SharedOwner {
public:
  /// Answers what HcpConfigurationSession::configure does, or 31 when there is no way to the device's
  /// network.
  int configure(const HcpDeviceRecord& device);
};

}  // namespace kiv
