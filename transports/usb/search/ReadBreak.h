#pragma once
#include <string_view>

namespace kiv {

/// Printers send this NPA packet back as it is. A read from the printer's pipe cannot be ended otherwise on
/// every Windows: who closes the connection writes it, and its echo ends the read.
inline constexpr std::string_view kReadBreak("\xA5\x00\x0C\x50\x03\x04ReadBreak", 15);

}  // namespace kiv
