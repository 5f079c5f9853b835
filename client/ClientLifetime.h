#pragma once
#include <windows.h>

namespace kiv {

/// The library's life between its first start and its last end. Both answer 0 or a code.
class ClientLifetime {
public:
  static int start();
  /// Must not run on a thread that delivers events, for it waits for these. Does nothing without a start.
  static int end();

  static void setModule(HMODULE module) { module_ = module; }
  static HMODULE getModule() { return module_; }

private:
  static inline HMODULE module_ = nullptr;
};

/// The program that has loaded the library.
const char* getProgramPath();

}  // namespace kiv
