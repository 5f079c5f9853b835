#pragma once
#include <windows.h>

namespace kiv {

/// The plug-in between its start and its end, which closes all connections that were not given back.
class Usb1Main {
public:
  // Both may be called by any thread, and twice. They answer 0 or a Win32 code.

  /// The module tells the product's settings. Nothing has begun when it fails.
  static int start(HMODULE module);
  static int end();
};

}  // namespace kiv
