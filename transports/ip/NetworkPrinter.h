#pragma once
#include "transports/common/RecoverableLink.h"

namespace kiv {

// Printers on the network leave some of what those on USB say to the host.

/// A printer's cache as the NPA packet that answers the same question on USB. Its first five bytes mean nothing; empty
/// when there are no others.
Data wrapPrinterCache(const Data& cache);

/// What a transport has to do in a recovery besides.
struct RecoverySteps {
  std::function<void()> afterFailure = [] {};
  std::function<void(const Data& alert)> beforeAlert = [](const Data&) {};
};

/// Takes back the loss of a printer: connects again, one attempt a second at most, and then tells the device above that
/// the printer was switched on. 0, or why it was still lost when the thread had to end.
int recoverPrinter(RecoverableLink& link, ReaderRun& run, const RecoverySteps& steps = {});

}  // namespace kiv
