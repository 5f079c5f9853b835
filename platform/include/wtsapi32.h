#pragma once
// Who sits at the computer: the one session that it has, of the user whom this process works for. "console=nobody" in
// computer.conf says that the seat is empty.

#include "windef.h"

constexpr DWORD ERROR_NO_TOKEN = 1008;

PLATFORM_API DWORD WINAPI WTSGetActiveConsoleSessionId();
/// 1008 when nobody has logged on there.
PLATFORM_API BOOL WINAPI WTSQueryUserToken(ULONG session, PHANDLE token);
