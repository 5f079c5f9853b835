#pragma once
// mscms.dll: which colours a device makes of the numbers that it gets.

#include "windef.h"

/// Of the profile's path only the file's name counts: it lies in the folder of all profiles, or is the system's own for
/// sRGB (2016 otherwise). The device is a printer; nothing changes when it has the profile already.
PLATFORM_API BOOL WINAPI AssociateColorProfileWithDeviceA(LPCSTR machine, LPCSTR profile, LPCSTR device);
