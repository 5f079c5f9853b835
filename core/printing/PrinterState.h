#pragma once
#include "framework/base/Data.h"
#include "protocols/bytes/PrintJobInfo.h"

namespace kiv {

/// What a family's printer does in one of its states. This is what holds for all families and states unless
/// one of them says otherwise: opens and closes are counted, and everything else is refused.
///
/// All operations run under the printer's state lock.
template <class Family>
class PrinterState {
public:
  virtual ~PrinterState() = default;
  virtual LONG stateCode() const { return 3; }
  virtual void doEnterState(Family&) const {}
  virtual int doOpen(Family& printer) const {
    ++printer.getUse().openCount;
    return ERROR_SUCCESS;
  }
  virtual int doClose(Family& printer) const {
    auto& openCount = printer.getUse().openCount;
    if (openCount == 0) return ERROR_SUCCESS;
    if (openCount > 1) return --openCount, ERROR_SUCCESS;
    // A job that began just when its client left. Nobody else can end it.
    doCancelPrint(printer);
    printer.currentState().doEndJob(printer);
    return printer.currentState().doClose(printer);
  }
  virtual int doStartJob(Family& printer, const PrintJobInfo&) const { return refuse("doStartJob", printer); }
  virtual int doPrint(Family& printer, Data&) const { return refuse("doPrint", printer); }
  virtual int doEndJob(Family& printer) const { return refuse("doEndJob", printer); }
  virtual int doCancelPrint(Family& printer) const { return refuse("doCancelPrint", printer); }
  virtual int doExchangeNpa(Family& printer, Data&, Data&) const { return refuse("doExchangeNpa", printer); }

protected:
  /// Logs the operation that the state does not allow, and answers 1.
  virtual int refuse(const char* operation, Family& printer) const = 0;
};

}  // namespace kiv
