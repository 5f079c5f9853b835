/*
 * Lets a report through once kPause milliseconds have passed and turns a cancel by callback or
 * flag into an exception.
 */
#include "outside/scw/Progress.h"

#include "framework/base/Exception.h"
#include "ui/scan/ScanResults.h"

namespace kiv {

void Progress::report(int percent) {
  if (GetTickCount() - last_ < kPause) return;
  const bool goesOn = !function_ || function_(percent, 0) != kCancelScan;
  if (!goesOn || isCancelled_) throw Exception("Progress::report()", SCANCORE_SCAN_STOPPED);
  last_ = GetTickCount();
}

}  // namespace kiv
