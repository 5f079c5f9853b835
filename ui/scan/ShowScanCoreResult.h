#pragma once
#include "ui/scan/ScanResults.h"

namespace kiv {

/// Which of the two meanings a code has.
enum class ResultsOf { kScanning, kSending };

/// The name that people know a failure by; empty for a code without one.
const char* nameOfResult(int code, ResultsOf table);
/// In a message box.
void ShowScanCoreResult(int code, ResultsOf table);

}  // namespace kiv
