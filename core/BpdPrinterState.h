#pragma once
#include "framework/Data.h"
#include "protocols/PrintJobInfo.h"

namespace kiv {

class BpdPrinter;

/// What a Bpd printer does with an operation depends on its state:
///
///                first open              start of job              write fails
///     +--------+ ----------> +------+ -------------------> +----------+ -------> +---------------+
///     | Closed |             | Open |                      | Printing |          | PrintingError |
///     +--------+ <---------- +------+ <------------------- +----------+ <------- +---------------+
///                last close    ^  ^         end of job               it succeeds    |    |
///                              |  |                                                 |    | cancel
///                              |  +-------------------------------------------------+    v
///                              |                    end of job                 +---------------+
///                              +---------------------------------------------- | PrintCanceled |
///                                                   end of job                 +---------------+
///
/// Opens and closes during a job are only counted. A job that prints without an error is not canceled: it
/// goes on. Clients get a notification when a write fails, and no others. Whatever a state does not allow
/// answers 1.
///
/// All operations run under the printer's state lock.
class BpdPrinterState {
public:
  static const BpdPrinterState& closed();

  virtual ~BpdPrinterState() = default;
  virtual LONG stateCode() const { return 3; }
  virtual void doEnterState(BpdPrinter&) const {}
  virtual int doOpen(BpdPrinter& printer) const;
  virtual int doClose(BpdPrinter& printer) const;
  virtual int doStartJob(BpdPrinter& printer, const PrintJobInfo& job) const;
  virtual int doPrint(BpdPrinter& printer, Data& data) const;
  virtual int doEndJob(BpdPrinter& printer) const;
  virtual int doCancelPrint(BpdPrinter& printer) const;
  virtual int doExchangeNpa(BpdPrinter& printer, Data& request, Data& reply) const;
};

}  // namespace kiv
