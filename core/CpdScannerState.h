#pragma once
#include "core/ClientCallback.h"
#include "framework/Data.h"
#include "framework/StringBuilder.h"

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
/// Further opens and closes are only counted; the last close leads from every state to Closed. Whatever a
/// state does not allow answers 1.
///
/// All operations run under the scanner's state lock, except those of the transport's thread. That one may
/// only leave Scanning, and a cancel may do the same at that moment: see CpdScanner::replaceState.
class CpdScannerState {
public:
  static const CpdScannerState& closed();
  static const CpdScannerState& open();

  virtual ~CpdScannerState() = default;
  virtual LONG stateCode() const { return 0; }
  virtual bool isInJob() const { return false; }
  virtual void doEnterState(CpdScanner& scanner) const = 0;
  virtual int doOpen(CpdScanner& scanner) const;
  virtual int doClose(CpdScanner& scanner) const;
  virtual int doStartJob(CpdScanner& scanner) const;
  virtual int doEndJob(CpdScanner& scanner) const;
  virtual int doCancelJob(CpdScanner& scanner) const;
  virtual int doExchangeData(CpdScanner& scanner, Data& request, Data& reply) const;
  virtual int doExchangeData(CpdScanner& scanner, Data& request) const;
  virtual int doRegisterForAsyncData(CpdScanner& scanner,
                                     const ClientCallback<AsyncDataCallback>& client) const;
  virtual int doUnregisterForAsyncData(CpdScanner& scanner, LONG clientId) const;

  // On the transport's thread, without the lock.

  virtual void doAccept(CpdScanner& scanner, Data& data) const;
  virtual int doOnConnectionLost(CpdScanner& scanner) const;

protected:
  explicit CpdScannerState(const char* name) : name_(name) {}

  int refuse(const char* operation, CpdScanner& scanner, const char* result = "rc=") const;
  /// How an operation is called in the log.
  virtual StringBuilder describe(const char* operation, CpdScanner& scanner) const;
  void logCall(const char* operation, CpdScanner& scanner, const char* more = "") const;

  const char* const name_;
};

}  // namespace kiv
