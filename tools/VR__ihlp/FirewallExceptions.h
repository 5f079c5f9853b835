#pragma once

namespace kiv {

// Both answer 50, and change nothing, where there is no firewall that could be changed.

/// Lists the host and the printer status program in the firewall, and answers the code for the host. Raises when the
/// product has no model to name them after.
int AllowProgramThruFirewall();
/// Lets clients on other computers start the host and reach it. A computer that has a range of RPC ports keeps it, and
/// whoever has chosen that range decides about its ports in the firewall.
int AllowComThruFirewall();

}  // namespace kiv
