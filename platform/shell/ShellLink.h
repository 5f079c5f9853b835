#pragma once
#include "platform/include/unknwn.h"

namespace platform {

/// The factory of shlobj.h's class, which no library has; 0x80040154 for other classes.
HRESULT findShellClass(REFCLSID clsid, REFIID iid, void** object);

}  // namespace platform
