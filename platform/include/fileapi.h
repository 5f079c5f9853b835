#pragma once
// More about drives and files.

#include "winbase.h"

/// "C:\" and so on, each with its terminator, and one more behind the last. The length without that one; of a buffer that
/// is too short, the size needed.
PLATFORM_API DWORD WINAPI GetLogicalDriveStringsA(DWORD size, LPSTR buffer);
/// With its last backslash. The length, or the size needed. The folder need not be there.
PLATFORM_API DWORD WINAPI GetTempPathA(DWORD size, LPSTR buffer);
/// The copy is as new as it is; a file is none of itself (5). What could not be copied whole is not there afterwards.
PLATFORM_API BOOL WINAPI CopyFileA(LPCSTR from, LPCSTR to, BOOL onlyNew);
