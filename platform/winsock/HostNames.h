#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace platform {

/// This computer has those by which others know it. Other names are known where the machine's network is used.
std::vector<uint32_t> addressesOfHost(const std::string& name);
/// Empty when there is none.
std::string hostAt(uint32_t address);

}  // namespace platform
