#pragma once

namespace platform {

/// What the computer has in a network that this process and its children have to themselves: 192.168.1.10, with real
/// broadcasts. Devices can be played on every other address of it.
constexpr char kLanInterface[] = "192.168.1.10/255.255.255.0 0200000000FE";

/// Moves the process there; it must not have any other thread yet. False when the machine does not let users do that.
bool enterLan();

}  // namespace platform
