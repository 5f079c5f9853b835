#pragma once
#include <winddi.h>

#include <span>

namespace kiv {

/// All that the system may call, in the order in which it learns of them.
std::span<DRVFN> driverFunctions();

}  // namespace kiv
