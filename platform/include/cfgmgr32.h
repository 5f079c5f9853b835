#pragma once
// What the configuration manager knows about a device: whether it is there.

#include "windef.h"

using CONFIGRET = DWORD;
using DEVINST = DWORD;  // of SP_DEVINFO_DATA, the same in every set and process

constexpr CONFIGRET CR_SUCCESS = 0;
constexpr CONFIGRET CR_INVALID_POINTER = 3;
constexpr CONFIGRET CR_NO_SUCH_DEVNODE = 13;

/// Every device that is there works: its status says no more than that, and its problem is 0.
PLATFORM_API CONFIGRET WINAPI CM_Get_DevNode_Status(ULONG* status, ULONG* problem, DEVINST device,
                                                    ULONG flags);
