#pragma once
#include <string>

#include "platform/base/Inner.h"
#include "platform/include/setupapi.h"

namespace platform {

/// What a co-installer gets: a set of one device, plugged in or not, that is being installed with the driver of an INF
/// file, or removed. Null when it fails.
PLATFORM_INNER HDEVINFO selectDriver(const std::string& instanceId, const std::string& infPath,
                                     SP_DEVINFO_DATA& device);

}  // namespace platform
