#pragma once
#include "platform/include/unknwn.h"

namespace platform {

/// The factories of netfw.h's classes, which no library has; 0x80040154 for other classes.
HRESULT findFirewallClass(REFCLSID clsid, REFIID iid, void** object);

}  // namespace platform
