#pragma once
#include "ui/scan/ScanCore.h"

namespace kiv {

/// Tells the program how far a function is, and hears whether it is to go on.
class Progress {
public:
  /// How long a function may work or wait between two reports, in milliseconds.
  static constexpr DWORD kPause = 20;

  /// The function may be null. Whoever sets the flag cancels, too.
  Progress(ScanProgressFunction function, const bool& isCancelled)
      : function_(function), isCancelled_(isCancelled) {}

  /// To be called as often as possible: it only reports after each pause. Throws an Exception with
  /// SCANCORE_SCAN_STOPPED.
  void report(int percent);
  /// The last one, when all went well.
  void complete() {
    if (function_) function_(100, 0);
  }

private:
  const ScanProgressFunction function_;
  const bool& isCancelled_;
  DWORD last_ = GetTickCount() - kPause;
};

}  // namespace kiv
