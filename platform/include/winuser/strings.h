#pragma once
// Texts out of a module's resources.

#include "../winbase.h"

/// Cut when it does not fit; the answer is its length. Without such a string 0 and an empty text, never an error.
PLATFORM_API int WINAPI LoadStringA(HINSTANCE module, UINT id, LPSTR buffer, int size);
