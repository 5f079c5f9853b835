#pragma once
#include "core/device/Task.h"
#include "core/device/Visit.h"
#include "core/printing/Printer.h"
#include "framework/devices/TransportNames.h"
#include "framework/log/Logger.h"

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
