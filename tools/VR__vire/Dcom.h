#pragma once

namespace kiv {

// The two switches without which Windows lets no other computer at its objects. The product's settings remember which
// of them were off. Neither function raises anything; what was written before a failure stays.

void enableDcom();
/// Switches off what enableDcom has switched on.
void restoreDcom();

}  // namespace kiv
