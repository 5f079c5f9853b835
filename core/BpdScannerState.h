#pragma once
#include "core/ClientCallback.h"
#include "framework/Data.h"
#include "framework/StringBuilder.h"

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
/// Further opens and closes are only counted; the last close leads from every state to Closed. Whatever a
/// state does not allow answers 1. ScanCanceled is like Scanning, but its job has nothing to end on the
/// scanner; nothing leads there.
///
/// All operations run under the scanner's state lock, except the registrations. A scan starts on a worker
/// after the state has changed: see BpdScanner.
class BpdScannerState {
public:
  static const BpdScannerState& closed();
  static const BpdScannerState& open();

  virtual ~BpdScannerState() = default;
  virtual bool isInJob() const { return false; }
  virtual void doEnterState(BpdScanner& scanner) const;
  virtual int doOpen(BpdScanner& scanner) const;
  virtual int doClose(BpdScanner& scanner) const;
  virtual int doStartJob(BpdScanner& scanner, LONG clientId, const char* parameters) const;
  virtual int doEndJob(BpdScanner& scanner, LONG clientId) const;
  virtual int doExchangeData(BpdScanner& scanner, LONG clientId, Data& request, Data& reply) const;
  virtual int doExchangeData(BpdScanner& scanner, LONG clientId, Data& request) const;
  virtual int doRegisterForAsyncData(BpdScanner& scanner,
                                     const ClientCallback<AsyncDataCallback>& client) const;
  virtual int doUnregisterForAsyncData(BpdScanner& scanner, LONG clientId) const;

protected:
  explicit BpdScannerState(const char* name) : name_(name) {}

  int refuse(const char* operation, BpdScanner& scanner) const;
  /// How an operation is called in the log.
  StringBuilder describe(const char* operation, BpdScanner& scanner) const;
  StringBuilder describe(const char* operation, BpdScanner& scanner, LONG clientId) const;
  void logCall(const char* operation, BpdScanner& scanner, const char* more = "") const;

  const char* const name_;
};

}  // namespace kiv
