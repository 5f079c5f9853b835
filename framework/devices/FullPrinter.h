#pragma once
#include <windows.h>

namespace kiv {

// A printer that takes no more for now lets its data wait, for as long as its head moves or its tray is empty. Callers hear
// 122 then. Whoever stands on the way of a document waits where the printer can wake him, and nowhere else twice.

/// A call that ends with 122 has lasted so long at least: a document that stands costs one every two seconds.
inline constexpr DWORD kFullPause = 2000;

/// Some printers refuse data, and cannot say when they want it again: they are asked so often.
inline constexpr DWORD kRefusalPause = 25;

}  // namespace kiv
