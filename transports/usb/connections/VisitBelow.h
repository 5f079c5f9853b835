#pragma once
#include "framework/devices/Connectable.h"

namespace kiv {

/// Sends data with the transport's own visitor of that name into the connection below a component. The data's
/// status tells what came of it: the visitor's result when that is not 0, and 1359 when the transport has no such
/// visitor.
void visitBelow(Connectable& component, const char* visitorName, Data& data);

}  // namespace kiv
