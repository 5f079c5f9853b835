#pragma once
#include "api/Calls.h"

namespace kiv {

/// What the library's exports do, an operation for each under the same name; api/Calls.h describes them. The
/// exports have looked at the arguments before: what has to be there is there, and no size is negative.
/// Any number of threads may call at once. What an operation raises becomes the export's code.
///
/// Its parts are in SystemPrinters.cpp, SystemScanners.cpp and so on.
class System {
public:
#define KIV_DECLARE(function, method, ...) static LONG function(KIV_PARAMETERS(__VA_ARGS__));
  KIV_ALL_CALLS(KIV_DECLARE)
#undef KIV_DECLARE

  /// The library itself: it tells the brand, and where its siblings lie. Set when it is loaded.
  static void setModule(HMODULE module) {
    module_ = module;
  }

private:
  static inline HMODULE module_ = nullptr;
};

}  // namespace kiv
