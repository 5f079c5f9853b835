#include "core/printing/CpdPrinterAlertTask.h"

#include "core/printing/CpdPrinter.h"
#include "framework/log/Logger.h"
#include "protocols/npa/CpdPrinterAlert.h"
#include "protocols/npa/CpdPrinterCache.h"
#include "protocols/npa/NpaCommand.h"

namespace kiv {

CpdPrinterAlertTask::CpdPrinterAlertTask(CpdPrinter& printer)
    : PrinterAlertTask(printer), printer_(printer) {}

void CpdPrinterAlertTask::update(Data& block) {
  if (CpdPrinterAlert::isValid(block))
    take(block);
  else if (NpaCommand(block).isAlert())
    log(category::kServer, kLogDetail,
        [&] { return StringBuilder("The data is not a Cpd Printer Alert= ") << block; });
  PrinterAlertTask::update(block);
}

void CpdPrinterAlertTask::take(const Data& alert) {
  TraceScope trace(category::kServer, [&] {
    return StringBuilder("CpdPrinterAlertTask::doUpdate(handle=")
           << printer_.getHandle() << ", alert=" << alert << ")";
  });
  if (CpdPrinterAlert::isPorAlert(alert)) {
    trace.log(" POR alert");
    setRegistrationNeeded();
  }
  if (!CpdPrinterAlert::isStatusAlert(alert)) return;
  trace.log(" status alert");
  if (printer_.getCacheData().size() == 0) {
    trace.log(" There is no stored cache to update");
    return;
  }
  trace.log(" updating existing cache");
  CpdPrinterAlert fields(alert);
  for (WORD id : {CpdPrinterCache::kStatus, CpdPrinterCache::kStatusDetails}) {
    Data value;
    fields.getField(id, value);
    printer_.setCacheField(id, value);
  }
  trace.log([this] { return StringBuilder(" new cache=") << printer_.getCacheData(); });
}

}  // namespace kiv
