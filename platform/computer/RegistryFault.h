#pragma once
#include <string>

namespace platform {

/// From now on no program of this process's computer can add a value of that name to any key, not even an
/// administrator's: it gets 1016, as from a disk that fails.
void refuseRegistryValue(const std::string& name);

}  // namespace platform
