#pragma once
#include <windows.h>

namespace kiv {

/// Waits, and handles what comes for this thread's windows meanwhile: until the time is over or the object, if there is
/// one, is signalled. False at once when the program is to end; the message that says so then comes again to who
/// called.
bool serveWindows(DWORD milliseconds, HANDLE until = nullptr);

}  // namespace kiv
