#pragma once
#include <windows.h>

namespace kiv {

// The host's life: it ends when nobody holds a reference any more. Every CoKiv and every lock of the class
// factory has one, and so has the service for as long as it is not stopped.

/// Answers the new count.
ULONG addRefServerProcess();
/// The last one ends the host.
ULONG releaseServerProcess();

/// The program as a server: offers the host's class, waits for the end, takes everything back. Answers 0.
DWORD serverMain();

}  // namespace kiv
