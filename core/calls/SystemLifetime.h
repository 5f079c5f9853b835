#pragma once
#include <windows.h>

namespace kiv {

/// The life of the library between its load and its unload: the first start builds what all calls share, the
/// last end tears it down, however many users start and end it. All devices are closed then.
class SystemLifetime {
public:
  // Both answer 0 or a Win32 code.

  /// The module tells the library's brand, and where the plug-ins lie. Nothing has begun when it fails.
  static int start(HMODULE module);
  /// From the last one on, this load of the library writes no log lines any more. Does nothing without a
  /// matching start.
  static int end();
};

}  // namespace kiv
