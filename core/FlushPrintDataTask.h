#pragma once
#include "core/Printer.h"
#include "core/Task.h"
#include "core/Visit.h"
#include "framework/Logger.h"
#include "framework/TransportNames.h"

namespace kiv {

/// Has the transport throw away the print data that it still holds.
class FlushPrintDataTask : public Task {
public:
  FlushPrintDataTask(Printer& printer, Connectable& connection)
      : printer_(printer), connection_(connection) {}
  int doExecute() override {
    TraceScope trace(category::kServer, "FlushPrintDataTask::doExecute: ");
    return trace.result(visit(printer_, connection_, visitor::kFlushPrintBuffer));
  }

private:
  Printer& printer_;
  Connectable& connection_;
};

}  // namespace kiv
