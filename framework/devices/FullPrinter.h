#pragma once
#include <windows.h>

namespace kiv {

// A printer lets its data wait while its head moves, or its tray is empty. Callers hear 122 then. Of all who pass a
// document on only one waits for the printer: the one that it can wake, in its queue (Mwo).

/// A call that ends with 122 lasts so long at least, so a document that stands costs one every two seconds.
inline constexpr DWORD kFullPause = 2000;

/// Or they hear 1227, for people have to know: the printer has gone in the middle of its document, and another one has
/// its address. It may come back, so whoever passes the document on waits as for a full one.
constexpr bool isFull(int code) {
  return code == ERROR_INSUFFICIENT_BUFFER || code == ERROR_ADDRESS_ALREADY_ASSOCIATED;
}

/// Some printers refuse data, and cannot say when they want it again: they are asked so often.
inline constexpr DWORD kRefusalPause = 25;

}  // namespace kiv
