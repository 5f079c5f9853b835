#pragma once
#include <windows.h>

namespace kiv {

// A printer lets its data wait while its head moves, or its tray is empty. Callers hear 122 then. Of all who pass a
// document on only one waits for the printer: the one that it can wake, in its queue (Mwo).

/// A call that ends with 122 lasts so long at least, so a document that stands costs one every two seconds.
inline constexpr DWORD kFullPause = 2000;

/// Some printers refuse data, and cannot say when they want it again: they are asked so often.
inline constexpr DWORD kRefusalPause = 25;

}  // namespace kiv
