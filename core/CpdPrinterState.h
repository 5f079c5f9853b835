#pragma once
#include "framework/Data.h"
#include "protocols/PrintJobInfo.h"

namespace kiv {

class CpdPrinter;

/// What a Cpd printer does with an operation depends on its state:
///
///                first open              start of job              write fails
///     +--------+ ----------> +------+ -------------------> +----------+ -------> +---------------+
///     | Closed |             | Open |                      | Printing |          | PrintingError |
///     +--------+ <---------- +------+ <------------------- +----------+ <------- +---------------+
///                last close   | ^ ^        end of job           |     it succeeds     |    |
///                             | | |                             | cancel              |    |
///           the printer       | | |                             v                     |    |
///           refuses the job   | | |     end of job      +---------------+    cancel   |    |
///                             | | +-------------------- | PrintCanceled | <-----------+    |
///                             | |                       +---------------+                  |
///                             | |                               ^                          |
///                             +-|-------------------------------+                          |
///                               +----------------------------------------------------------+
///                                                    end of job
///
/// Opens and closes during a job are only counted. Clients get a notification at each change but the one to
/// Closed. Whatever a state does not allow answers 1.
///
/// All operations run under the printer's state lock.
class CpdPrinterState {
public:
  static const CpdPrinterState& closed();
  static const CpdPrinterState& open();

  virtual ~CpdPrinterState() = default;
  virtual LONG stateCode() const { return 3; }
  virtual void doEnterState(CpdPrinter& printer) const;
  virtual int doOpen(CpdPrinter& printer) const;
  virtual int doClose(CpdPrinter& printer) const;
  virtual int doStartJob(CpdPrinter& printer, const PrintJobInfo& job) const;
  virtual int doPrint(CpdPrinter& printer, Data& data) const;
  virtual int doEndJob(CpdPrinter& printer) const;
  virtual int doCancelPrint(CpdPrinter& printer) const;
  virtual int doExchangeNpa(CpdPrinter& printer, Data& request, Data& reply) const;
};

}  // namespace kiv
