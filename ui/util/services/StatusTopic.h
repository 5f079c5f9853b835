#pragma once

namespace kiv {

/// What others open in the printer's status program, as its command line has it: /T=304. ui/status/centre/Topics.cpp
/// has all that it knows.
struct StatusTopic {
  enum : int {
    kHome = 100,
    kTroubleshooting = 102,
    kSupplies = 203,
    kAlignment = 304,
    kCleaning = 305,
    kCalibration = 306,
    kPrintQuality = 308,
    kInkOrder = 700,
  };
};

}  // namespace kiv
