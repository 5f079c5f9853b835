#pragma once
#include "windef.h"

/// The variables that the user's programs begin with: UTF-16, a NUL behind each and one more at the end.
PLATFORM_API BOOL WINAPI CreateEnvironmentBlock(LPVOID* environment, HANDLE token, BOOL inherit);
PLATFORM_API BOOL WINAPI DestroyEnvironmentBlock(LPVOID environment);
