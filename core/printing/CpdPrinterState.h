#pragma once
#include "core/printing/PrinterState.h"

namespace kiv {

class CpdPrinter;

/// What a Cpd printer does with an operation depends on its state:
///
///                first open              start of job              write fails
///     +--------+ ----------> +------+ -------------------> +----------+ -------> +---------------+
///     | Closed |             | Open |                      | Printing |          | PrintingError |
///     +--------+ <---------- +------+ <------------------- +----------+ <------- +---------------+
///                last close     ^ ^        end of job           |     it succeeds     |    |
///                               | |                             | cancel              |    |
///                               | |                             v                     |    |
///                               | |     end of job      +---------------+    cancel   |    |
///                               | +-------------------- | PrintCanceled | <-----------+    |
///                               |                       +---------------+                  |
///                               +----------------------------------------------------------+
///                                                    end of job
///
/// A job that the printer refuses at its start has never begun. Opens and closes during a job are only counted. Clients
/// get a notification at each change but the one to Closed. Whatever a state does not allow answers 1.
class CpdPrinterState : public PrinterState<CpdPrinter> {
public:
  static const CpdPrinterState& closed();
  static const CpdPrinterState& open();

  void doEnterState(CpdPrinter& printer) const override;

protected:
  int refuse(const char* operation, CpdPrinter& printer) const override;
};

}  // namespace kiv
