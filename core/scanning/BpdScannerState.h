#pragma once
#include "core/scanning/ScannerState.h"

namespace kiv {

class BpdScanner;

/// What a Bpd scanner does with an operation depends on its state:
///
///                first open            start of job
///     +--------+ ------------> +------+ ------------> +----------+
///     | Closed |               | Open |               | Scanning | --+ the end failed,
///     +--------+ <------------ +------+ <------------ +----------+ <-+ though there is a job
///                last close                end of job
///
/// Further opens and closes are only counted; the last close leads from every state to Closed. ScanCanceled is
/// like Scanning, but its job has nothing to end on the scanner; nothing leads there.
///
/// The registrations run without the state lock. A scan starts on a worker after the state has changed: see
/// BpdScanner.
class BpdScannerState : public ScannerState<BpdScanner> {
public:
  static const BpdScannerState& closed();
  static const BpdScannerState& open();

  int doOpen(BpdScanner& scanner) const override;
  int doClose(BpdScanner& scanner) const override;
  int doRegisterForAsyncData(BpdScanner& scanner, const Client& client) const override;
  int doUnregisterForAsyncData(BpdScanner& scanner, LONG clientId) const override;

protected:
  using ScannerState::ScannerState;
  int refuse(const char* operation, BpdScanner& scanner) const override;
};

}  // namespace kiv
