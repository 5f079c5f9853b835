#pragma once
#include "core/scanning/ScannerState.h"

namespace kiv {

class CpdScanner;

/// What a Cpd scanner does with an operation depends on its state:
///
///                first open          start of job              it ends, or the
///                                                              connection is lost
///     +--------+ ---------> +------+ ------------> +----------+ ------------> +---------------+
///     | Closed |            | Open |               | Scanning |               | EndJobPending |
///     +--------+ <--------- +------+ <------------ +----------+               +---------------+
///                last close  ^    ^   write failed      | cancel                      |
///                            |    |                     v                             |
///                            |    |   end of job   +--------+                         |
///                            |    +--------------- | Cancel |                         |
///                            |                     +--------+                         |
///                            |                     end of job                         |
///                            +--------------------------------------------------------+
///
/// Further opens and closes are only counted; the last close leads from every state to Closed.
///
/// The transport's thread has operations of its own, which run without the state lock. It may only leave
/// Scanning, and a cancel may do the same at that moment: see CpdScanner::replaceState.
class CpdScannerState : public ScannerState<CpdScanner> {
public:
  static const CpdScannerState& closed();
  static const CpdScannerState& open();

  virtual LONG stateCode() const { return 0; }
  int doOpen(CpdScanner& scanner) const override;
  int doClose(CpdScanner& scanner) const override;
  virtual int doCancelJob(CpdScanner& scanner) const { return refuse("doCancelJob", scanner); }
  int doRegisterForAsyncData(CpdScanner& scanner, const Client& client) const override;
  int doUnregisterForAsyncData(CpdScanner& scanner, LONG clientId) const override;

  // On the transport's thread, without the lock.

  virtual void doAccept(CpdScanner& scanner, Data& data) const;
  virtual int doOnConnectionLost(CpdScanner& scanner) const { return refuse("doOnConnectionLost", scanner); }

protected:
  using ScannerState::ScannerState;
  int refuse(const char* operation, CpdScanner& scanner) const override;
};

}  // namespace kiv
