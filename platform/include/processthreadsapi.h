#pragma once
// Programs of other users. CreateProcessA and the like stand in winbase.h.

#include "winbase.h"

using STARTUPINFOW = StartupInfo<WCHAR>;
using LPSTARTUPINFOW = STARTUPINFOW*;

constexpr DWORD CREATE_UNICODE_ENVIRONMENT = 0x400;

/// Like CreateProcessA. A token is always of this process's own user, so that is who runs the program. An environment
/// has to be a UTF-16 one; it only adds to the process's own variables.
PLATFORM_API BOOL WINAPI CreateProcessAsUserW(HANDLE token, LPCWSTR application, LPWSTR commandLine,
                                              LPSECURITY_ATTRIBUTES processSecurity,
                                              LPSECURITY_ATTRIBUTES threadSecurity, BOOL inheritHandles,
                                              DWORD creationFlags, LPVOID environment, LPCWSTR directory,
                                              LPSTARTUPINFOW startup, LPPROCESS_INFORMATION information);
