#pragma once
// More about time.

#include "winbase.h"

/// The time in Greenwich.
PLATFORM_API void WINAPI GetSystemTime(LPSYSTEMTIME time);
