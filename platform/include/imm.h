#pragma once
#include "winbase.h"

/// There is no input method editor here, so none runs afterwards.
PLATFORM_API BOOL WINAPI ImmDisableIME(DWORD threadId);
