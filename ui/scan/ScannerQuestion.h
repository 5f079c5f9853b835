#pragma once
#include "ui/scan/ScanCore.h"

namespace kiv {

/// Asks the scan core how the scanner is. That may last as long as the scanner's system hangs, so a thread of its own
/// waits for it, and the windows live on. Whoever gets no answer in time is offline; the next question waits for the
/// same one.
ScannerStatus queryStatus();

/// Whether the scan core still works on one, and has to stay.
bool isStatusAsked();

}  // namespace kiv
