#pragma once
#include <optional>

#include "transports/common/RecoverableLink.h"

namespace kiv {

// Printers on the network leave some of what those on USB say to the host.

/// A printer's cache as the NPA packet that answers the same question on USB. Its first five bytes mean nothing; empty
/// when there are no others.
Data wrapPrinterCache(const Data& cache);

/// What a transport has to do in a recovery.
struct RecoverySteps {
  /// Looks where the printer of that property text is by now. It may take its time, and ends with the thread.
  std::function<std::optional<DWORD>(const std::string& printer)> locate;
  /// Where the next attempt goes.
  std::function<void(DWORD address)> setAddress;
  std::function<void(const Data& alert)> beforeAlert = [](const Data&) {};
};

/// Takes back the loss of a printer: connects again, one attempt a second at most, and then tells the device above that
/// the printer was switched on. 0, or why it was still lost when the thread had to end.
///
/// Meanwhile it looks whether the printer has another address. An open that fails has the system search for the
/// printer; but as long as one client has it open, nobody's open fails, and documents would wait for ever at an address
/// that it has left. The session's property text gets the new one, and the device above stores it.
int recoverPrinter(RecoverableLink& link, std::string& properties, ReaderRun& run,
                   const RecoverySteps& steps);

}  // namespace kiv
