#pragma once
#include <cstdint>

namespace platform {

/// As numbers: 192.168.1.10 is 0xC0A8010A.
struct InternetPlace {
  uint32_t address = 0;
  uint16_t port = 0;

  auto operator<=>(const InternetPlace&) const = default;
};

}  // namespace platform
