#pragma once
#include "core/printing/PrinterState.h"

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
class BpdPrinterState : public PrinterState<BpdPrinter> {
public:
  static const BpdPrinterState& closed();
  static const BpdPrinterState& open();

protected:
  int refuse(const char* operation, BpdPrinter& printer) const override;
};

}  // namespace kiv
