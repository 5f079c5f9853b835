#pragma once
#include <windows.h>

namespace kiv {

/// The plug-in between its start and its end. All its objects are made when they are first asked for, also before the
/// start; the end takes them down in an order in which nobody misses anybody. Both may be called by any thread, and
/// twice; they answer 0 or a Win32 code.
class Zez1Main {
public:
  /// The module tells the product's settings. Nothing has begun when it fails.
  static int start(HMODULE module);
  static int end();
};

}  // namespace kiv
